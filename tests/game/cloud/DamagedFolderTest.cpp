// Any one file of a player's folder may be cut, emptied or overwritten: the others bring the game back.
#include <filesystem>

#include "game/cloud/Account.h"

using namespace game;
namespace fs = std::filesystem;

namespace {

struct Damage {
    const char* name;
    std::string (*of)(const std::string& bytes);
};
const Damage DAMAGES[] = {
    {"cut", [](const std::string& bytes) { return bytes.substr(0, bytes.size() / 2); }},
    {"emptied", [](const std::string&) { return std::string(); }},
    {"overwritten", [](const std::string& bytes) { return std::string(bytes.size(), '?'); }},
};

void UseFolder(const std::string& folder) {
    Files::SetDataFolder(folder);
    services::SetServerFolder(folder + "/server");
}

TEST(DamagedFolder, CostsNothingThatAnotherFileHolds) {
    const std::string all = Files::DataFolder(), whole = all + "/whole", damaged = all + "/damaged";
    UseFolder(whole);
    {
        StartedGame game;
        game.StartNewPlayer();
        services::Get().notifications->Schedule({.title = "Come back", .when = DateTime::UtcNow().AddDays(1)}, "channel");
        Save().iap_gem = 42;
        SaveChanged(Save().iap_gem);
        World::Run(1);
    }
    World::Shutdown();
    services::SetServerFolder({});
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(whole))
        if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), whole));
    EXPECT_GE(files.size(), 4u);
    for (const fs::path& file : files)
        for (const Damage& damage : DAMAGES) {
            SCOPED_TRACE(file.string() + " " + damage.name);
            fs::remove_all(damaged);
            fs::copy(whole, damaged, fs::copy_options::recursive);
            const std::string path = damaged + "/" + file.string();
            Files::Write(path, damage.of(Files::Read(path)));
            UseFolder(damaged);
            {
                StartedGame game;
                if (game.settled == 0) game.StartNewPlayer();  // the session is gone: the player presses Start
                EXPECT_EQ(game.settled, 1);
                EXPECT_EQ(Save().iap_gem, 42);
            }
            World::Shutdown();
            services::SetServerFolder({});
        }
}

}  // namespace
