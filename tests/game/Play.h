#pragma once

#include <sstream>
#include <stdexcept>
#include <string>

#include "engine/content/Content.h"
#include "player/script/Script.h"

// Gives the script player's commands from a test, one a line or parted by ";". Files are those of tests/playthroughs:
//     Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt; press ShopTab");
// What can't be done throws, and so ends the test with the command that failed.
inline void Play(std::string commands) {
    script::CurrentSession().folder = engine::Content::BuiltFolder() + "/../tests/playthroughs";
    std::replace(commands.begin(), commands.end(), ';', '\n');
    std::vector<script::Line> lines;
    std::istringstream all(commands);
    for (std::string line; std::getline(all, line);)
        if (!script::Words(line).Empty()) lines.push_back({"test:" + std::to_string(lines.size() + 1), line});
    script::Obey(lines);
}
