// How long the game takes to begin, and a frame of its title scene.
#include <benchmark/benchmark.h>
#include <filesystem>

#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Services.h"

using namespace game;

static bool IsTitleShown() { return static_cast<bool>(TitleViewMenuManager::instance); }

// A player who has won the first run and comes back.
static void KeepAPlayer() {
    services::SetServerFolder(Files::DataFolder() + "/server");
    bool isSignedIn = false;
    services::Get().accounts->SignInAnonymously([&](const services::Answer&, const services::Account&) { isSignedIn = true; });
    World::RunUntil([&] { return isSignedIn; }, 10);
    PlayerSaveData save;
    save.t_tutorialPhase = 1;
    save.readable_id = "123456789";
    NewPlayerPrefs::SetString("data", ToJson(save));
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
}

// Plays in a process of its own, as a player's start does: nothing is loaded or prepared yet.
static bool PlayInNewProcess(const std::string& lines) {
    const std::filesystem::path player = std::filesystem::read_symlink("/proc/self/exe").replace_filename("player");
    const std::string folder = Files::DataFolder();
    Files::Write(folder + "/start.txt", lines);
    return std::system(Format("'{0}' --data '{1}/start' --script '{1}/start.txt' > /dev/null 2>&1", player.string(), folder).c_str()) == 0;
}

// Without a window. Budget: 1 s.
static void StartToTitle(benchmark::State& state) {
    bool isShown = PlayInNewProcess("prepare saves/AfterActOne.json\ncall parts/ToTitle.txt\n");
    for (auto _ : state) isShown = isShown && PlayInNewProcess("until TitleViewMenuManager 60\n");
    if (!isShown) state.SkipWithError("the title didn't come");
}
BENCHMARK(StartToTitle)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// Budget: 0.3 ms.
static void TitleFrame(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    KeepAPlayer();
    Scene::Load("StartLoadingScene");
    World::RunUntil(&IsTitleShown, 60);
    World::Run(2);
    for (auto _ : state) World::Frame();
    World::Shutdown();
}
BENCHMARK(TitleFrame)->Unit(benchmark::kMicrosecond);
