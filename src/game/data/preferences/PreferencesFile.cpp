/*
 * Writes the new file under a third name and only then renames, the current one to the previous
 * and the new one to the current, so a failed write hasn't touched either.
 */
#include "game/data/preferences/PreferencesFile.h"

#include <filesystem>

#include "engine/records/Files.h"
#include "game/data/preferences/PreferencesCipher.h"

namespace game {

void PreferencesFile::Write(const std::string& text, const std::string& passphrase, bool keepsPrevious) const {
    const std::string fresh = path + ".fresh";
    try {
        engine::Files::Write(fresh, PreferencesCipher::Encrypt(text, passphrase) + "\n");
    } catch (const std::exception&) {
        // Deleted values must not survive in the old files just because the new one failed.
        if (!keepsPrevious)
            for (const std::string& deleted : {path, Previous()}) engine::Files::Remove(deleted);
        throw;
    }
    if (!keepsPrevious) engine::Files::Remove(Previous());
    else if (engine::Files::Exists(path)) std::filesystem::rename(path, Previous());
    std::filesystem::rename(fresh, path);
}

}  // namespace game
