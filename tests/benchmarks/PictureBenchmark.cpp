// Pictures of fights and menus, as a window without a graphics card shows them. Wants a desktop, and a machine that does nothing else.
#include <benchmark/benchmark.h>
#include <ctime>

#include <SDL2/SDL.h>

#include "engine/Engine.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "game/Play.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "player/script/fight/Fight.h"

using namespace engine;

namespace {

double Now(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

SDL_Window* OpenWindow() {
    static SDL_Window* window = nullptr;
    if (window) return window;
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return nullptr;
    gl::Context::PrepareWindow();
    window = SDL_CreateWindow("", 0, 0, 546, 972, SDL_WINDOW_OPENGL);
    if (window && !gl::Context::Open(window)) SDL_DestroyWindow(std::exchange(window, nullptr));
    return window;
}

// Milliseconds of each picture, while the game goes on between them.
void Measure(benchmark::State& state) {
    constexpr int PICTURES = 150, WARM_UP = 10;
    SDL_Window* window = OpenWindow();
    if (!window) return state.SkipWithError("no window can be opened here");
    Quality::relief = Quality::leastRelief = Quality::PLAIN_RELIEF;
    Screen::Resize(546, 972);
    std::vector<double> wall;
    double processor = 0;
    for (auto _ : state)
        for (int picture = -WARM_UP; picture < PICTURES; ++picture) {
            script::FightFor(0.04, 0.4f);
            const double began = Now(CLOCK_MONOTONIC), spent = Now(CLOCK_PROCESS_CPUTIME_ID);
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            Screen::Draw();
            SDL_GL_SwapWindow(window);
            glFinish();
            if (picture < 0) continue;
            wall.push_back(Now(CLOCK_MONOTONIC) - began);
            processor += Now(CLOCK_PROCESS_CPUTIME_ID) - spent;
        }
    std::sort(wall.begin(), wall.end());
    state.counters["median_ms"] = wall[wall.size() / 2];
    state.counters["most_ms"] = wall[wall.size() * 95 / 100];  // 95 of 100 are quicker
    state.counters["processor_ms"] = processor / PICTURES;
    Quality::relief = Quality::leastRelief = 0;
}

void PicturesOfAct(benchmark::State& state) {
    const std::string act = std::to_string(state.range(0));
    const std::string save = act == "1" ? "BeforeActOne" : "Act" + act;
    Play("prepare saves/" + save + ".json; call parts/ToTitle.txt; level " + act + "; until SelectAbilityView 20; fight 12");
    Measure(state);
    World::Shutdown();
    game::NewPlayerPrefs::DeleteAll();  // the run is stored, and the next game would go on with it
}
BENCHMARK(PicturesOfAct)->Arg(1)->Arg(5)->Arg(9)->Arg(13)->Unit(benchmark::kMillisecond)->Iterations(1);

// Nothing is drawn, but the game goes on and is looked at: a second of it is the share of a core that it takes.
void AStillShop(benchmark::State& state) {
    constexpr int FRAMES = 50;
    Play("prepare saves/MidGame.json; call parts/ToTitle.txt; home; press ShopTab; run 3");
    if (!gl::Context::OpenOffscreen()) return state.SkipWithError("nothing can be drawn here");
    Screen::Resize(546, 972);
    Screen::Capture();
    int changes = 0;
    for (auto _ : state)
        for (int frame = 0; frame < FRAMES; ++frame) {
            World::Frame();
            changes += Screen::HasChanged();
        }
    state.counters["changes"] = changes;
    World::Shutdown();
}
BENCHMARK(AStillShop)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
