#pragma once

#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// A pass that gives something every day while it runs.
struct PeriodPass {
    enum class PassKind { DailyResource, TrophyRoad };

    std::string PassKey;                          // the name of its product key
    PassKind PassType = PassKind::DailyResource;  // no rule reads it
    bool SkipAds = false;
    bool IsEventMPBonus = false;
    int DayLong = 0;  // days for each purchase
    int GetGems = 0;  // at each purchase
    int DailyDungeonCountBonus = 0;
    int GemPerDay = 0;

    // --- The player's own, not in the record ---
    DateTime EndDate;
    bool isActivated = false;

    // The day after the last one that a purchase gives, in days since 1970 as all of these. It began on `first`, this copy's own purchases
    // on `others`, and it gives what is left when they have ended: another copy of the save has had its days so far, but for those on which
    // one of `others` ran.
    int EndOf(int first, const std::vector<int>& others, int today) const;
    static void DayGiven(const std::string& gift);  // the server has that gift, or the player: its day is owed no more

    void Describe(Fields& f);
};

}  // namespace game
