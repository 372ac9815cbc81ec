#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/data/save/PlayerSaveData.h"

namespace game {

class ExpeditionScriptableObject;
struct BundleContent;
struct ExpeditionRequirement;

// An expedition on the day's board, as the save keeps it. It waits, runs, is completed, and leaves the board when it is claimed.
struct Expedition {
    static constexpr int MINION_COUNT = 4;
    static constexpr int EMPTY_SLOT = PlayerSaveData::EMPTY_MINION;
    using Rewards = std::vector<std::shared_ptr<BundleContent>>;

    int ExpeditionID = 0;
    std::int64_t EndTime = 0;  // seconds since 1970; 0 or less: over
    std::array<int, MINION_COUNT> AssignedMinions{EMPTY_SLOT, EMPTY_SLOT, EMPTY_SLOT, EMPTY_SLOT};
    bool Started = false;

    std::shared_ptr<ExpeditionScriptableObject> Definition() const;
    bool Holds(int minionID) const;

    void StartExpedition();
    int GetRemainSecond() const;                                 // never below 0; the largest whole number while the clock isn't set
    bool IsCompleted() const { return GetRemainSecond() <= 0; }  // also before it has started
    bool IsRunning() const { return Started && !IsCompleted(); }
    bool IsClaimable() const { return Started && IsCompleted(); }
    static int FastDonePrice(int secondsLeft);  // gems

    // `fullfilledCounts` becomes, for each requirement, the number of members who have its tag.
    bool IsFullfilledTags(const std::vector<ExpeditionRequirement>& requirement, std::vector<int>& fullfilledCounts) const;

    static Rewards GetCurrencyReward(const ExpeditionScriptableObject& data, int expedLevel);  // before bonus and chance
    Rewards GetReward(int expedLevel) const;                                                   // rolls anew at each call

    void Describe(Fields& f);
};

}  // namespace game
