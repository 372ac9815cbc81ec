#pragma once

#include <string>

namespace game {

// The file of the preferences store, with the one before it: whatever happens while it is written, one of the two
// is whole. For any thread, but for one call at a time.
struct PreferencesFile {
    std::string path;

    // Enciphers and writes. Throws when it can't; the files are then as before, or gone where they aren't kept.
    void Write(const std::string& text, const std::string& passphrase, bool keepsPrevious) const;

    std::string Previous() const { return path + ".old"; }
};

}  // namespace game
