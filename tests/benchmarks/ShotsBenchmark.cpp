#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/range/RangeAttack.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"

using namespace game;

namespace {

constexpr int FOES = 60, SHOTS = 200;

glm::vec3 AnywhereOnTheField(float reach) { return {Random::Range(-reach, reach), 0, Random::Range(-reach, reach)}; }

// The hero and two minions of the test scene, an archer, and foes of all ordinary kinds. Nobody falls. Answers the archer's bow.
Ref<RangeAttack> GatherForAFight() {
    constexpr int BURR = 2;
    constexpr std::array KINDS = {"Sprout",    "Wolf",   "Bat",     "Thornling", "Goblin",
                                  "Mudhopper", "Webber", "Slinger", "Gloomcap",  "Bristleback"};
    Content::allDelivered = true;
    const std::shared_ptr<Operation> loading = Scene::Load("TestScene");
    World::RunUntil([&] { return loading->done; }, 10);
    World::Run(0.1);
    Ref<RangeAttack> bow;
    PartyManager::instance->AddMinion(BURR, {1, 0, -1},
                                      [&](const Ref<Minion>& archer) { bow = archer->GetComponentInChildren<RangeAttack>(); });
    for (std::size_t i = 0; EnemyGenerateManager::GroupCount() < FOES; ++i) {
        const Ref<Object> kind = Content::GetTemplate(std::string("RefEnemy_") + KINDS[i % KINDS.size()]);
        EnemyGenerateManager::instance->SummonNewEnemy(AnywhereOnTheField(10), kind, /*elite=*/false);
    }
    World::RunUntil([&] { return bool(bow); }, 1);
    for (const Ref<Character>& unit : FindAll<Character>()) {
        unit->InitProperty(BuffType::MaxHP, 1e7f);
        unit->HP = 5e6f;
        unit->unFallable = true;
    }
    return bow;
}

// A frame of the real thing without drawing: 4 of the party, 60 foes with their trees, bars and models, and 200 shots that cross the
// field, hit, and are replaced from the pool. Budget: 1 ms.
void FightFrame(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    const Ref<RangeAttack> bow = GatherForAFight();
    const Ref<Object> muzzle = Object::Create("muzzle");
    std::vector<Ref<Projectile>> flying;
    const auto frame = [&] {
        std::erase_if(flying, [](const Ref<Projectile>& shot) { return !shot->object->Active(); });
        for (int i = 0; i < 10 && flying.size() < SHOTS; ++i) {
            muzzle->SetPosition(AnywhereOnTheField(18));
            flying.push_back(bow->SpawnProjectile(AnywhereOnTheField(18) + glm::vec3(0, 0.6f, 0), muzzle));
        }
        World::Frame();
    };
    for (int i = 0; i < 300; ++i) frame();  // until the pool is filled and the foes have closed in
    for (auto _ : state) frame();
    state.counters["party"] = static_cast<double>(InputController::instance->players->characters.size());
    state.counters["foes"] = EnemyGenerateManager::GroupCount();
    state.counters["shots"] = static_cast<double>(FindAll<Projectile>().size());
    World::Shutdown();
}
BENCHMARK(FightFrame)->Unit(benchmark::kMillisecond)->Iterations(2000);

}  // namespace
