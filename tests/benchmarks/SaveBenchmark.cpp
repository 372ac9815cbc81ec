#include <benchmark/benchmark.h>

#include "game/data/equipment/Equipment.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"

using namespace game;

namespace {

PlayerSaveData FullSave() {
    PlayerSaveData save;
    for (int id = 1; id <= 200; ++id) {
        auto item = std::make_shared<Equipment>();
        item->ID = id;
        item->dataTreeID = id % 16;
        item->rare = static_cast<Equipment::Rare>(id % 5);
        item->level = id % 10;
        item->upgrade = {{5, 1}, {0, 3}};
        save.eq_equipments[id] = item;
    }
    for (int id = 1; id <= 90; ++id) {
        save.p_minionLevels[id] = id % 12;
        save.p_minionCards[id] = id;
    }
    for (int level = 0; level < 200; ++level) save.clearedLevelNames.push_back("Meadow_" + std::to_string(level) + " (Nightmare)");
    return save;
}

// What the frame pays for a write of the save; the budget is 5 ms. 0: the file is written within the call.
void WriteSave(benchmark::State& state) {
    Log::quietest = Log::Kind::Warning;
    NewPlayerPrefs::writesBeside = state.range(0) != 0;
    PlayerSaveData save = FullSave();
    std::size_t bytes = 0;
    for (auto _ : state) {
        ++save.iap_coin;
        std::string json = ToJson(save);
        bytes = json.size();
        NewPlayerPrefs::SetString("data", std::move(json));
        NewPlayerPrefs::Flush();
        state.PauseTiming();
        NewPlayerPrefs::Finish();
        state.ResumeTiming();
    }
    state.counters["bytes"] = static_cast<double>(bytes);
    NewPlayerPrefs::writesBeside = false;
}
BENCHMARK(WriteSave)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(200);

}  // namespace
