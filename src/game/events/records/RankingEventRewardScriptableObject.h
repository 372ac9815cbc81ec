#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

struct BundleContent;

// Like rewards added up, in the order in which they first come. A minion's count is its `secondValue`.
std::vector<BundleContent> TotalsOf(const std::vector<std::shared_ptr<BundleContent>>& rewards);

// The table of a reward pass, in content/passes: a row for each level, and in it a reward for each track.
class RankingEventRewardScriptableObject : public Asset {
public:
    virtual int GetLevelCount() const { return 0; }
    virtual std::shared_ptr<BundleContent> RewardAt(int /*row*/, int /*track*/) const { return nullptr; }  // none: the track has a gap
};

// One track of a raid's pass.
struct RaidBossBattlePassScriptableObject {
    int PassRowCount = 0;                                 // no rule reads it
    std::vector<std::shared_ptr<BundleContent>> Rewards;  // by row

    std::vector<BundleContent> GetSortedTotalReward() const;  // the choicest first
    void Describe(Fields& f);
};

class RaidBossRewardScriptableObject : public RankingEventRewardScriptableObject {
public:
    std::vector<RaidBossBattlePassScriptableObject> Passes;  // free, Premium, Deluxe

    int GetLevelCount() const override { return Passes.empty() ? 0 : static_cast<int>(Passes.front().Rewards.size()); }
    std::shared_ptr<BundleContent> RewardAt(int row, int track) const override;
    void Describe(Fields& f);
};

struct MiniGameReward {
    int RequireScore = 0;
    std::shared_ptr<BundleContent> Reward;

    void Describe(Fields& f);
};

class MiniGameRewardScriptableObject : public RankingEventRewardScriptableObject {
public:
    std::vector<MiniGameReward> Rewards;  // by rising score

    int GetLevelCount() const override { return static_cast<int>(Rewards.size()); }
    std::shared_ptr<BundleContent> RewardAt(int row, int track) const override;
    void Describe(Fields& f);
};

}  // namespace game
