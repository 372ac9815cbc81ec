// The shop with the season's events and all its countdowns, without drawing.
#include <benchmark/benchmark.h>

#include "engine/views/Views.h"
#include "game/Play.h"
#include "game/shop/screen/ShopViewController.h"

using namespace game;

// Budget: 1 ms.
static void ShopScrolls(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    Play("prepare saves/MidGame.json; call parts/ToTitle.txt; home; press ShopTab; press MainPageButton 1; run 1");
    const Ref<Rect> content = ShopViewController::instance->PanelScrollRectContents.at(ShopViewController::MAIN_PAGE);
    const Ref<ScrollView> page = content->GetComponentInParent<ScrollView>();
    int frame = 0;
    // The position climbs by 0.01 a frame and wraps at 100: 0.01 up to 0.99, then 0. So the page
    // moves in every measured frame, and 2000 iterations sweep over it twenty times, each with one
    // jump back to the start.
    for (auto _ : state) {
        page->SetNormalizedPosition({0, static_cast<float>(++frame % 100) / 100});
        World::Frame();
    }
    World::Shutdown();
}
BENCHMARK(ShopScrolls)->Unit(benchmark::kMicrosecond)->Iterations(2000);
