// The script player as its users run it: in a process of its own.
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

#include "ServerProgram.h"
#include "engine/content/Content.h"

using namespace engine;

namespace {

struct Played {
    bool passed = false;
    std::string said;  // with its errors
};

// `before`: what the shell runs it with.
Played RunPlayer(const std::string& options, const std::string& before = "") {
    const std::filesystem::path here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string command = before + " '" + (here / "player").string() + "' " + options + " 2>&1";
    Played played;
    FILE* output = popen(command.c_str(), "r");
    for (char part[256]; std::fgets(part, sizeof part, output);) played.said += part;
    played.passed = pclose(output) == 0;
    return played;
}

Played PlayScript(const std::string& lines, const std::string& options = "") {
    const std::string file = Files::DataFolder() + "/script.txt";
    Files::Write(file, lines);
    return RunPlayer("--seed 7 --clock 2026-03-01T12:00:00 --script '" + file + "' " + options);
}

TEST(Player, LeavesTheSaveToTheGameThatHasIt) {
    const std::string data = Files::DataFolder() + "/data";
    std::filesystem::create_directory(data);
    const Played second = RunPlayer("--data '" + data + "' --script /dev/null", "flock '" + data + "/lock'");
    EXPECT_FALSE(second.passed);
    EXPECT_EQ(second.said, "The game is running already.\n");
    EXPECT_TRUE(PlayScript("run 0.1\n", "--data '" + data + "'").passed);
}

TEST(Player, KeepsANamedSceneAwayFromThePlayersSave) {
    const std::string home = Files::DataFolder() + "/home";
    const std::string noDisplay = "env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER XDG_DATA_HOME='" + home + "'";  // ends it early
    RunPlayer("--scene TestScene", noDisplay);
    EXPECT_FALSE(Files::Exists(home));
    RunPlayer("", noDisplay);
    EXPECT_TRUE(Files::Exists(home));
}

TEST(ScriptPlayer, TellsTheSameStoryTwice) {
    const std::string lines = "press StartButton 10\nrun 10\ntree\n";
    const Played first = PlayScript(lines);
    ASSERT_TRUE(first.passed) << first.said;
    EXPECT_GT(first.said.size(), 100u);
    EXPECT_EQ(PlayScript(lines).said, first.said);
}

TEST(ScriptPlayer, BeginsFromAPreparedSaveAndGoesOnAfterARestart) {
    const std::string lines =
        "prepare saves/AfterActOne.json\nprepare {\"iap_gem\": 777}\ncall parts/ToTitle.txt\nmark\nrestart\n"
        "until TitleViewMenuManager 30\nsave iap_gem 777\nkept readable_id\n";
    const Played played = PlayScript(lines);
    EXPECT_TRUE(played.passed) << played.said;
    EXPECT_NE(PlayScript(lines + "gained iap_gem 1\n").said.find("script.txt:9: gained iap_gem 1: it has gained 0"), std::string::npos);
}

TEST(TwoPlayers, SeeEachOthersRaidScoreAndLineUp) {
    const auto play = [](const std::string& device, const std::string& lines) {
        const std::string folder = Files::DataFolder();
        const Played played = PlayScript(lines, "--data '" + folder + "/" + device + "' --server '" + folder + "/server'");
        EXPECT_TRUE(played.passed) << played.said;
    };
    const std::string raid = "call parts/ToTitle.txt\nhome\ncall parts/ToRaid.txt\ncall parts/ShortRaid.txt\n";
    const auto look = [](const std::string& row, const std::string& name, const std::string& heroLevel) {
        return "press RaidRankingButton 5\nrun 1\npress " + row + "/ShowBuildButtonObj\nuntil HeroRawImage 5\n" +
               "expect Who/window/PlayerNameText " + name + "\nexpect Wardrobe/HeroLevelText \"Level " + heroLevel + "\"\n";
    };
    play("ann", "prepare saves/MidGame.json\nprepare {\"pl_playerName\": \"Ann\", \"h_heroLevels\": {\"1\": 59}}\n" + raid);
    play("bo", "prepare saves/MidGame.json\nprepare {\"pl_playerName\": \"Bo\"}\n" + raid + "expect PlayerRankText 2\n" +
                   look("RankRowGold", "Ann", "60"));
    play("ann", "until TitleViewMenuManager 30\nrun 3\nhome\npress RaidBossEventButton\n" + look("RankRowSilver", "Bo", "13"));
}

// Whoever has played alone takes a copy of that game along, and finds both as they were left.
TEST(Player, GoesToAnotherServerAndBack) {
    const ServerProgram server("games");
    const auto play = [&](const std::string& data, const std::string& lines, bool isFar) {
        const std::string folder = "--data '" + Files::DataFolder() + "/" + data + "'";
        const Played played = PlayScript(lines, isFar ? folder + " --server '" + server.address + "'" : folder);
        EXPECT_TRUE(played.passed) << played.said;
        return played.said;
    };
    const std::string begin = "prepare saves/Rich.json\ncall parts/ToTitle.txt\nhome\n", link = "call parts/LinkAddress.txt\n";
    const std::string upgrade = "press HeroTab\npress UpgradeButton 2\nrun 2\n", toTitle = "until TitleViewMenuManager 30\n";
    Files::Write(Files::DataFolder() + "/data/preferences.json", R"({"lockEquip_2": 1})");
    play("data", begin + link, /*isFar=*/false);
    EXPECT_EQ(play("data", "press StartButton 20\n" + toTitle + "home\n" + link + upgrade + "prefs lockEquip_2\n", /*isFar=*/true), "1\n");
    play("data", toTitle + "save h_heroLevels/1 12\n", /*isFar=*/false);

    // On a computer where he has played another game, it stays there, so that he needn't be asked before the log-in.
    play("laptop", begin, /*isFar=*/false);
    play("laptop", "press LogInButton 20\ncall parts/SendAddress.txt\n" + toTitle + "save h_heroLevels/1 13\n", /*isFar=*/true);
    play("laptop", toTitle + "save h_heroLevels/1 12\n", /*isFar=*/false);
}

TEST(ServerProgram, BringsPlayersWhatItsOperatorSends) {
    const ServerProgram server("games");
    const std::string folder = Files::DataFolder(), options = "--data '" + folder + "/data' --server '" + folder + "/far'";
    EXPECT_TRUE(RunPlayer(options + " --make-operator anna@example.org", "OPERATOR_PASSWORD='a long secret'").passed);
    const Played played = PlayScript("call parts/GiftAndSale.txt\n", "--server '" + server.address + "'");
    EXPECT_TRUE(played.passed) << played.said;
}

class ByServerProgram : public testing::TestWithParam<const char*> {};

TEST_P(ByServerProgram, TwoDevicesDoWhatTheyDoByOneFolder) {
    const ServerProgram server("games");
    const Played played = PlayScript("call " + std::string(GetParam()) + ".txt\n", "--server '" + server.address + "'");
    EXPECT_TRUE(played.passed) << played.said;
}
INSTANTIATE_TEST_SUITE_P(Playthroughs, ByServerProgram,
                         testing::Values("KilledThenAnotherDevice", "OfflineThenAnotherDevice", "NewPasswordElsewhere", "PassOnEachDevice"),
                         [](const auto& info) { return std::string(info.param); });

TEST(ScriptPlayer, FailsByALoggedFaultUnlessItIsExpected) {
    const std::string content = Files::DataFolder() + "/content";
    Files::Write(content + "/scenes/Broken.json", R"({"children": {"thing": {"Nonsense": {}}}})");
    const std::string options = "--content '" + content + "' --scene Broken";

    const Played unexpected = PlayScript("run 1\n", options);
    EXPECT_FALSE(unexpected.passed);
    EXPECT_NE(unexpected.said.find("script.txt:1: run 1: a fault was logged"), std::string::npos) << unexpected.said;
    EXPECT_FALSE(PlayScript("run 1\nrestart\nexpect-log no component Nonsense\nrun 1\n", options).passed);
    EXPECT_TRUE(PlayScript("expect-log no component Nonsense\nrun 1\n", options).passed);
    EXPECT_FALSE(PlayScript("expect-log no component Nonsense\nexpect-log what never comes\nrun 1\n", options).passed);
}

}  // namespace
