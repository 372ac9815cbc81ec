#include "game/events/records/LimitEventBase.h"

#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"

namespace game {

void ShopCellGenerateData::Describe(Fields& f) { FIELDS(keyString, targetParent, hideWhenBought); }

void LimitEventBase::Describe(Fields& f) {
    FIELDS(EventKey, StartDate, EndDate, UnlockDungeonKey, UnlockDungeonDifficulties, MissionListKey, SpecialTreasureEnemy,
           OpenAllDailyDungeon, ShopUIs, ShowEventPopUp);
}

std::string LimitEventBase::TermOf(const std::string& eventKey, const std::string& what) {
    if (Translations::Has(eventKey + what)) return eventKey + what;
    const std::size_t season = eventKey.rfind('_');
    return season != eventKey.npos && ParseInt(eventKey.substr(season + 1)) ? TermOf(eventKey.substr(0, season), what) : "";
}

}  // namespace game
