#include "game/events/records/LimitEventBase.h"

namespace game {

void ShopCellGenerateData::Describe(Fields& f) { FIELDS(keyString, targetParent, hideWhenBought); }

void LimitEventBase::Describe(Fields& f) {
    FIELDS(EventKey, StartDate, EndDate, UnlockDungeonKey, UnlockDungeonDifficulties, MissionListKey, SpecialTreasureEnemy,
           OpenAllDailyDungeon, ShopUIs, ShowEventPopUp);
}

}  // namespace game
