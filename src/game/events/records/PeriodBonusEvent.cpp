#include "game/events/records/PeriodBonusEvent.h"

namespace game {

void PeriodBonusEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(PlayerExpBonus, DropRateBonus, GameModeBitField);
    constexpr float MOST = 10;
    // An operator's slip takes no experience away, and lifts nobody to the last level.
    if (f.Reading())
        for (float* bonus : {&PlayerExpBonus, &DropRateBonus}) *bonus = std::clamp(*bonus, 0.f, MOST);
}

}  // namespace game
