// The frames of a whole act, played by script and without drawing.
#include <benchmark/benchmark.h>
#include <ctime>

#include "game/Play.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"

using namespace game;

namespace {

// Milliseconds of processor time, of this thread: with a window another one writes the save.
struct FrameTimes {
    bool isOn = false;
    double began = 0;
    double sum = 0;
    int frames = 0;
    double longestFrame = 0;  // but for those of a portal
    double portal = 0;        // of the one that the party is in
    double longestPortal = 0;

    static double Now() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }

    void EndFrame() {
        const double spent = Now() - began;
        const bool changesMap = LevelManager::instance->isGoingToNextLevel && !QuestManager::instance->gameEndViewController;
        portal = changesMap ? portal + spent : 0;
        longestPortal = std::max(longestPortal, portal);
        if (!changesMap) longestFrame = std::max(longestFrame, spent);
        sum += spent;
        ++frames;
    }
};

FrameTimes times;
const FrameHook frameBegins(Stage::Answers, -1000, [] {
    if (times.isOn) times.began = FrameTimes::Now();
});
const FrameHook frameEnds(Stage::FrameEnd, 1000, [] {
    if (times.isOn) times.EndFrame();
});

// Budgets: 100 ms from a portal to the next map, 8 ms for any other frame.
void FramesOfActOne(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    NewPlayerPrefs::writesBeside = true;
    Play("prepare saves/BeforeActOne.json; call parts/ToTitle.txt; level 1; until SelectAbilityView 20");
    times = {.isOn = true};
    for (auto _ : state) Play("fight 900; run 5");
    times.isOn = false;
    if (!Object::FindAnywhere("WinBanner")) state.SkipWithError("the act wasn't won");
    state.counters["frame_ms"] = times.sum / times.frames;
    state.counters["longest_frame_ms"] = times.longestFrame;
    state.counters["longest_portal_ms"] = times.longestPortal;
    World::Shutdown();
    NewPlayerPrefs::writesBeside = false;
}
BENCHMARK(FramesOfActOne)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
