#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/events/records/LimitEventBase.h"

namespace game {

class RaidBossRewardScriptableObject;
class RankingEventRewardScriptableObject;
struct BundleContent;
struct MiniGameReward;

// What a range of ranks wins; 0 is the leader. The game only shows it: the server sends it as a gift.
struct RankingRewardData {
    int RankUpperBound = 0;
    int RankLowerBound = 0;  // negative: all further ones
    std::vector<std::shared_ptr<BundleContent>> RewardContents;

    void Describe(Fields& f);
};

// An event with an online leaderboard and a reward pass. The scores of all results add up to a total that climbs the pass.
// Until its table is loaded, the pass has no rows.
class RankingEvent : public LimitEventBase, public std::enable_shared_from_this<RankingEvent> {
public:
    enum class EventType { RaidBoss, MiniGame };

    DateTime ViewResultEndDate;
    std::string PersonalRewardAddressableKey;
    std::vector<RankingRewardData> RankingRewardDatas;
    std::shared_ptr<RankingEventRewardScriptableObject> PersonalReward;  // no part of the record

    // Of one result. A raid's difficulty limits it, unless that is negative.
    static int ScoreCalculate(float rawData, EventType eventType, int levelDifficulty);
    bool IsEventStopParticipating() const;
    DateTime GetEventEndDate() const override { return std::max(EndDate, ViewResultEndDate); }
    virtual EventType GetRankingEventType() const { return EventType::MiniGame; }

    // --- The pass ---
    // Loads the table unless it is there. `done` comes when that has ended, well or badly; the next call tries again.
    void InitPersonalReward(std::function<void()> done = {});
    std::shared_ptr<RankingEventRewardScriptableObject> GetReward() const { return PersonalReward; }
    int RowCount() const;
    void ShowPersonalRewardView(bool toLeaderBoard);

    virtual int GetPassLevel(int score) const { return score; }
    virtual int GetProgressBarBaseValue() const { return 1; }
    virtual int GetProgressBarCurrValue(int /*totalScore*/) const { return 1; }
    virtual int UnlockPassLevelUpdatedScore(int /*currScore*/, int /*unlockCount*/) const { return 1; }
    virtual int GetStartingLevel() const { return 0; }  // rows that are open before any score

    // --- What the player has of it ---
    bool IsTrackOpen(int track) const;  // track 0 is free, the others are bought
    bool IsClaimed(int row, int track) const;
    void MarkClaimed(int row, int track);
    // Rewards that wait in the rows reached. A raid answers at once, for the first `level` rows; others ask for the player's record.
    virtual void GetPersonalRedeemableRewardCount(std::function<void(int count)> cb, int level);
    virtual int GetPersonalRedeemableRewardCountForRow(int index) const;

    void Describe(Fields& f) override;

protected:
    int RedeemableRewardCount(int rows) const;
};

// A race for damage against a boss that doesn't fall. Its scores are shown as stars.
class RaidBossEvent : public RankingEvent {
public:
    static constexpr std::array<float, 3> DifficultyBonuses{20, 40, 80};  // by difficulty: what a point of damage counts
    static constexpr std::array<int, 3> ScoreLimit{30, 60, 120};          // of one run
    static constexpr int STAR_PER_LEVEL = 100;
    static constexpr float SCORE_CALCULATE_POWER_INDEX = 4;  // the score is this root of the damage

    std::string LevelInfoKey;
    int BossID = 0;

    static float GetRequiredDamage(int score);
    static bool IsAtScoreLimit(int score, int difficulty);
    std::shared_ptr<RaidBossRewardScriptableObject> GetRewardData() const;
    void GenerateTestEventData();

    EventType GetRankingEventType() const override { return EventType::RaidBoss; }
    int GetPassLevel(int score) const override { return score / STAR_PER_LEVEL; }
    int GetProgressBarBaseValue() const override { return STAR_PER_LEVEL; }
    int GetProgressBarCurrValue(int totalScore) const override { return totalScore % STAR_PER_LEVEL; }
    int UnlockPassLevelUpdatedScore(int currScore, int unlockCount) const override { return currScore + STAR_PER_LEVEL * unlockCount; }
    int GetStartingLevel() const override { return 1; }
    void GetPersonalRedeemableRewardCount(std::function<void(int count)> cb, int level) override;
    int GetPersonalRedeemableRewardCountForRow(int index) const override;
    void Describe(Fields& f) override;
};

// The mini-game's ranking. Each row of its pass names the total that opens it.
class MiniGameRankingEvent : public RankingEvent {
public:
    void GenerateTestEventData();

    int GetPassLevel(int score) const override;
    int GetProgressBarBaseValue() const override;
    int GetProgressBarCurrValue(int totalScore) const override { return totalScore; }
    int UnlockPassLevelUpdatedScore(int currScore, int unlockCount) const override;

private:
    const std::vector<MiniGameReward>& Rows() const;
};

}  // namespace game
