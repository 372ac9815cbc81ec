#pragma once

#include <string>
#include <string_view>

namespace game {

// The text of the preferences file: Base64 of salt, initialisation vector and cipher text. The key comes from the
// passphrase and the salt, which is a new one at every write. For any thread.
struct PreferencesCipher {
    static std::string Encrypt(std::string_view text, std::string_view passphrase);
    static std::string Decrypt(std::string_view file, std::string_view passphrase);  // throws when it can't be read
};

}  // namespace game
