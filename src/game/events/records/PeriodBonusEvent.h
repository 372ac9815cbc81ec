#pragma once

#include "game/events/records/LimitEventBase.h"

namespace game {

// More experience and drops in some game modes.
class PeriodBonusEvent : public LimitEventBase {
public:
    float PlayerExpBonus = 0;  // a fraction
    float DropRateBonus = 0;
    int GameModeBitField = 0;  // bit 1 << MapLevelSetting::GameMode

    void Describe(Fields& f) override;
};

}  // namespace game
