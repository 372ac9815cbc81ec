// The party tab of a player who owns every minion, without drawing.
#include <benchmark/benchmark.h>

#include "engine/views/Views.h"
#include "game/Play.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

static void ToTitleWithEveryMinion() {
    Log::quietest = Log::Kind::Error;
    Play("prepare saves/Rich.json; call parts/ToTitle.txt; home");
    for (const auto& minion : PartyManager::instance->minionDatabase->datas)
        if (minion->rare != CharacterRarity::NotAvailable) PartyManager::instance->AddMinionCards(minion->ID, 5);
}

// From the tap to the end of its frame. Budget: 30 ms.
static void PartyTabOpens(benchmark::State& state) {
    ToTitleWithEveryMinion();
    for (auto _ : state) {
        TitleViewMenuManager::instance->DisplayMenuView(TitleViewMenuManager::PARTY_TAB);
        World::Frame();
        state.PauseTiming();
        TitleViewMenuManager::instance->DisplayMenuView(TitleViewMenuManager::WORLD_TAB);
        World::Run(0.5);
        state.ResumeTiming();
    }
    World::Shutdown();
    script::CurrentSession() = {};
}
BENCHMARK(PartyTabOpens)->Unit(benchmark::kMillisecond)->Iterations(30);

// Budget: 1 ms.
static void PartyTabScrolls(benchmark::State& state) {
    ToTitleWithEveryMinion();
    Play("press PartyTab; run 1");
    const Ref<ScrollView> list = PartyViewController::instance->MinionListContainer->GetComponentInParent<ScrollView>();
    int frame = 0;
    for (auto _ : state) {
        list->SetNormalizedPosition({0, static_cast<float>(++frame % 100) / 100});
        World::Frame();
    }
    World::Shutdown();
    script::CurrentSession() = {};
}
BENCHMARK(PartyTabScrolls)->Unit(benchmark::kMicrosecond)->Iterations(2000);
