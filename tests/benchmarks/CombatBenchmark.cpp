#include <benchmark/benchmark.h>

#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Enemy.h"
#include "game/control/groups/EnemyGroup.h"

using namespace game;

namespace {

// 64 units with 10 buffs each: half of them timed, a tenth periodic. Budget: 0.5 ms a frame.
void UpdateBuffedUnits(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    std::vector<Ref<EnemyGroup>> groups;
    for (int i = 0; i < 64; ++i) {
        const Ref<Enemy> unit = Object::Create("unit")->AddComponent<Enemy>();
        unit->Init();
        unit->InitProperty(BuffType::MaxHP, 1e9f);
        unit->HP = 5e8f;
        groups.push_back(Object::Create("group")->AddComponent<EnemyGroup>());
        groups.back()->AddNewMember(unit);
        for (int k = 0; k < 10; ++k) {
            auto buff = std::make_shared<Buff>(std::initializer_list<BuffProperty>{{BuffType::Attack, 0.1f}, {BuffType::Defense, 0.1f}});
            buff->buffName = "buff" + std::to_string(k);
            if (k == 0) {
                buff->SetTypeValue(BuffType::PeriodHeal, 0.0001f);
                buff->healHPPeriod = 1;
            }
            unit->SetUpBuff(buff, nullptr, k % 2 ? 1e6f : 0, false, false);
        }
    }
    for (auto _ : state) {
        for (const Ref<EnemyGroup>& group : groups) group->BasicUpdate();
        state.PauseTiming();
        World::Frame();
        state.ResumeTiming();
    }
    int buffs = 0;
    for (const Ref<EnemyGroup>& group : groups)
        for (const Ref<Character>& unit : group->characters) buffs += unit->isDying ? 0 : int(unit->buffs.size());
    state.counters["buffs"] = buffs;  // 640 while every unit lives
    World::Shutdown();
}
BENCHMARK(UpdateBuffedUnits)->Unit(benchmark::kMillisecond)->Iterations(2000);

}  // namespace
