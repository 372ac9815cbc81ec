#pragma once

#include <string>
#include <string_view>

namespace engine {

// Files of the running game, by paths in UTF-8.
class Files {
public:
    // Where everything is kept that outlives the game's process. A new temporary folder unless the player
    // program set one, so that tests begin with nothing and leave nothing.
    static const std::string& DataFolder();
    static void SetDataFolder(std::string path);  // made when it is missing
    static std::string ProgramFolder();           // where the running program lies, and what was built with it

    static bool Exists(const std::string& path);
    static std::string Read(const std::string& path);  // throws when it can't be read
    // The file holds the old bytes or the new ones, whatever happens; folders are made. Throws when it can't be written.
    static void Write(const std::string& path, std::string_view bytes);
    static void Remove(const std::string& path);  // a file, or a folder with all in it; nothing when it is missing
    // Moves a file that can't be read out of the way, as "….unread1", so that nothing writes over it.
    static void SetAside(const std::string& path);
};

}  // namespace engine
