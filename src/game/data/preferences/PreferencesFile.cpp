#include "game/data/preferences/PreferencesFile.h"

#include <filesystem>

#include "engine/records/Files.h"
#include "game/data/preferences/PreferencesCipher.h"

namespace game {

void PreferencesFile::Write(const std::string& text, const std::string& passphrase, bool keepsPrevious) const {
    const std::string fresh = path + ".fresh";
    engine::Files::Write(fresh, PreferencesCipher::Encrypt(text, passphrase) + "\n");
    if (!keepsPrevious) engine::Files::Remove(Previous());
    else if (engine::Files::Exists(path)) std::filesystem::rename(path, Previous());
    std::filesystem::rename(fresh, path);
}

void PreferencesFile::SetAside() const {
    constexpr int MOST = 9;  // then the newest takes the place of the one before
    int number = 1;
    const auto name = [&] { return path + ".unread" + std::to_string(number); };
    while (number < MOST && engine::Files::Exists(name())) ++number;
    if (engine::Files::Exists(path)) std::filesystem::rename(path, name());
}

}  // namespace game
