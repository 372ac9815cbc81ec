#include "game/data/tables/HeroScriptData.h"

#include "engine/drawing/pictures/Picture.h"

namespace game {

void HeroScriptData::Describe(Fields& f) {
    FIELDS(Name, rare, PickUpOnly, hideWhenNotOwn, CellBGSprite, CellBGColor, characterType, characterActionSpeed, characterRepelRate,
           unlockRequirement, unlockRequireAmount, actionRange, ID, AttackUpgradeRate, HPUpgradeRate, DefenseUpgradeRate, ArmourUpgradeRate,
           Stats);
}

}  // namespace game
