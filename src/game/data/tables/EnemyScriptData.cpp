#include "game/data/tables/EnemyScriptData.h"

namespace game {

void EnemyScriptData::Describe(Fields& f) {
    FIELDS(Name, IconRefKey, Tags, EnemyDisplayType, ID, sameNameID, AttackUpgradeRate, HPUpgradeRate, DefenseUpgradeRate,
           ArmourUpgradeRate, Stats);
}

}  // namespace game
