// Plays the whole game by scripts, as a player does, in processes of their own.
#include <cstdio>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/records/Files.h"

using namespace engine;

namespace {

struct Played {
    int result = 0;
    std::string said;  // lines that the script printed
};

Played Play(const std::string& script, const std::string& dataFolder) {
    const std::filesystem::path here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string scripts = Content::BuiltFolder() + "/../tests/game/playthroughs/";
    const std::string command = "'" + (here / "player").string() + "' --headless --clock 2026-03-01T12:00:00 --data '" + dataFolder +
                                "' --script '" + scripts + script + ".txt' 2>'" + dataFolder + "/log'";
    Played played;
    FILE* output = popen(command.c_str(), "r");
    char part[256];
    while (std::fgets(part, sizeof part, output)) played.said += part;
    played.result = pclose(output);
    if (played.result != 0) ADD_FAILURE() << script << "\n" << Files::Read(dataFolder + "/log");
    return played;
}

TEST(Playthrough, ANewPlayerComesToTheTitleAndBackWithTheSave) {
    const std::string folder = Files::DataFolder() + "/player";
    std::filesystem::create_directories(folder);
    const Played first = Play("FirstStart", folder);
    EXPECT_EQ(first.said.size(), 10u) << first.said;  // the nine digits of the player's id
    const Played next = Play("NextStart", folder);
    EXPECT_EQ(next.said, first.said);
}

}  // namespace
