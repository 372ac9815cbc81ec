#include "game/events/records/PeriodBonusEvent.h"

namespace game {

void PeriodBonusEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(PlayerExpBonus, DropRateBonus, GameModeBitField);
}

}  // namespace game
