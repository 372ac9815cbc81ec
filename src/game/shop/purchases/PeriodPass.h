#pragma once

#include <string>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// A pass that gives something every day while it runs.
struct PeriodPass {
    enum class PassKind { DailyResource, TrophyRoad };

    std::string PassKey;  // the name of its product key
    PassKind PassType = PassKind::DailyResource;
    bool SkipAds = false;
    bool IsEventMPBonus = false;
    int DayLong = 0;  // days for each purchase
    int GetGems = 0;  // at each purchase
    int DailyDungeonCountBonus = 0;
    int GemPerDay = 0;

    // --- The player's own, not in the record ---
    DateTime EndDate;
    bool isActivated = false;

    void Describe(Fields& f);
};

}  // namespace game
