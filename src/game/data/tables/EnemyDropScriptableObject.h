#pragma once

#include <optional>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

struct EnemyDrop {
    LootData lootData;
    float dropPercentage = 0;  // 0 to 1

    void Describe(Fields& f);
};

struct EnemyDropWithDifficulties {
    std::vector<EnemyDrop> enemyDrops;

    void Describe(Fields& f);
};

// What an enemy always may drop, by difficulty.
class EnemyDropScriptableObject : public Asset {
public:
    std::vector<EnemyDropWithDifficulties> datas;

    std::optional<LootData> RandomDropLoot() const;
    void Describe(Fields& f);
};

}  // namespace game
