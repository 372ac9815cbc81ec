#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/events/records/LimitEventBase.h"

namespace game {

struct BundleContent;

// What a range of ranks wins; 0 is the leader.
struct RankingRewardData {
    int RankUpperBound = 0;
    int RankLowerBound = 0;  // negative: all further ones
    std::vector<std::shared_ptr<BundleContent>> RewardContents;

    void Describe(Fields& f);
};

// An event with an online leaderboard and a reward pass.
class RankingEvent : public LimitEventBase {
public:
    enum class EventType { RaidBoss, MiniGame };

    DateTime ViewResultEndDate;
    std::string PersonalRewardAddressableKey;
    std::vector<RankingRewardData> RankingRewardDatas;

    void InitPersonalReward();
    DateTime GetEventEndDate() const override { return ViewResultEndDate; }
    void Describe(Fields& f) override;
};

class RaidBossEvent : public RankingEvent {
public:
    static constexpr int DifficultyBonuses[3] = {20, 40, 80};  // score for each point of damage

    std::string LevelInfoKey;
    int BossID = 0;

    void Describe(Fields& f) override;
};

class MiniGameRankingEvent : public RankingEvent {};

}  // namespace game
