#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/PropertyContainer.h"
#include "game/data/tables/IdTable.h"

namespace game {

// A row of the enemy table: "RefEnemy_" + name is the unit, "EnemyIcon_" + IconRefKey its icon.
class EnemyScriptData : public Asset {
public:
    // The run counts the kills of each.
    enum class Tag { Event, Spider, Undead, Orc, Boar, Amphibious, Plant, Animal, MagicCreature, Boss };
    static constexpr int TAG_COUNT = 10;
    enum class EnemyType { Normal, MiddleBoss, FinalBoss };

    std::string Name;
    std::string IconRefKey;
    std::vector<Tag> Tags;
    EnemyType EnemyDisplayType = EnemyType::Normal;
    int ID = 0;
    int sameNameID = 0;              // above 0: shows that enemy's boss name, "BossName_" + ID
    float AttackUpgradeRate = 0.1f;  // growth with the level, see UpgradeManager
    float HPUpgradeRate = 0.1f;      // 0: none
    float DefenseUpgradeRate = 0;    // added for each level
    float ArmourUpgradeRate = 0;
    PropertyContainer Stats;  // at level 0

    void Describe(Fields& f);
};

class EnemyDatabase : public Asset {
public:
    IdTable<EnemyScriptData> datas{"The enemy table"};
};

}  // namespace game
