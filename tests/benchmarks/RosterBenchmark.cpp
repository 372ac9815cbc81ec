// The hero and party tabs of a player with 500 items and every minion, without drawing.
#include <benchmark/benchmark.h>
#include <chrono>

#include "FullSave.h"
#include "engine/views/Views.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/lists/EquipScrollViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

template <class Work> static double MillisecondsOf(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The press and the frame that lays it out, the first time.
static double OpeningTime(const std::function<void()>& open) {
    const double time = MillisecondsOf([&] {
        open();
        World::Frame();
    });
    World::Run(1);
    return time;
}

static double ScrollingTime(const Ref<ScrollView>& view) {
    constexpr int FRAMES = 200;
    return MillisecondsOf([&] {
               for (int frame = 1; frame <= FRAMES; ++frame) {
                   view->SetNormalizedPosition({0, 1 - static_cast<float>(frame) / FRAMES});
                   World::Frame();
               }
           }) /
           FRAMES;
}

// In milliseconds. Budgets: 30 to open, 1 for a frame of scrolling.
static void RosterTabs(benchmark::State& state) {
    ToTitleWithEverything();
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    const Ref<EquipmentViewController> pages = EquipmentViewController::instance;
    for (auto _ : state) {
        state.counters["openHero"] = OpeningTime([&] { title->DisplayMenuView(TitleViewMenuManager::HERO_TAB); });
        state.counters["openEquip"] = OpeningTime([&] { pages->SwitchSubPage(EquipmentViewController::EQUIP_PAGE); });
        state.counters["scrollEquip"] = ScrollingTime(pages->scrollView->list);
        state.counters["openSkin"] = OpeningTime([&] { pages->SwitchSubPage(EquipmentViewController::SKIN_PAGE); });
        state.counters["openFuse"] = OpeningTime([&] { pages->SwitchSubPage(EquipmentViewController::FUSE_PAGE); });
        state.counters["scrollFuse"] = ScrollingTime(pages->fuseScrollView.front()->list);
        state.counters["openParty"] = OpeningTime([&] { title->DisplayMenuView(TitleViewMenuManager::PARTY_TAB); });
        state.counters["scrollParty"] =
            ScrollingTime(PartyViewController::instance->MinionListContainer->GetComponentInParent<ScrollView>());
    }
    World::Shutdown();
}
BENCHMARK(RosterTabs)->Unit(benchmark::kMillisecond)->Iterations(1);
