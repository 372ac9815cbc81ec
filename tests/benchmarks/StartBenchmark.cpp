// How long the game takes to begin, and a frame of its title scene.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/records/Files.h"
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

// Budget: 1 s.
static void StartToTitle(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    KeepAPlayer();
    for (auto _ : state) {
        Scene::Load("StartLoadingScene");
        if (!World::RunUntil(&IsTitleShown, 60)) {
            state.SkipWithError("the title didn't come");
            break;
        }
        state.PauseTiming();
        World::Shutdown();
        state.ResumeTiming();
    }
}
BENCHMARK(StartToTitle)->Unit(benchmark::kMillisecond)->Iterations(5);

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
