#include <benchmark/benchmark.h>

#include "game/Play.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/party/PartyManager.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

// The game itself: 60 enemies that chase the hero and attack, in the first run. Nobody dies. Budget: 1 ms a frame.
void FightOfSixty(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    Play("press StartButton 10; until PauseButton 30; run 3");
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    std::vector<Ref<Character>> units{hero};
    for (int i = 0; i < 60; ++i) {
        const glm::vec3 place = hero->object->Position() + glm::vec3(Random::Range(-3.f, 3.f), 0, Random::Range(2.f, 8.f));
        units.push_back(EnemyGenerateManager::instance->SummonNewEnemy(place, Content::GetTemplate("RefEnemy_Thornling"), /*elite=*/false));
    }
    for (const Ref<Character>& unit : units) {
        unit->InitProperty(BuffType::MaxHP, 1e6f);
        unit->HP = 1e6f;
    }
    World::Run(5);
    for (auto _ : state) World::Frame();
    if (GameManager::instance->currGameState != GameManager::GameState::Playing) state.SkipWithError("the run stood still");
    state.counters["hurt"] = static_cast<double>(std::ranges::count_if(units, [](const auto& unit) { return unit->HP < 1e6f; }));
    World::Shutdown();
}
BENCHMARK(FightOfSixty)->Unit(benchmark::kMillisecond)->Iterations(1000);

}  // namespace
