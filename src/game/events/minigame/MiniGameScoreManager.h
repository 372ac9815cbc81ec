#pragma once

#include "game/events/leaderboards/RankingEventManager.h"

namespace game {

class BattlePassPlayerProgressBar;

// The best score and the pass on the mini-game's title. It exists only in that scene.
class MiniGameScoreManager : public Component {
public:
    static inline Ref<MiniGameScoreManager> instance;

    Ref<BattlePassPlayerProgressBar> ProgressBar;
    Ref<Object> RewardNotiObj;
    Ref<Text> RewardCountNotiText;
    Ref<Object> BestRecordObj;
    Ref<Text> BestRecordText;

    std::shared_ptr<RankingEvent> cachedEvent;  // all of the scene's results and lists are its

    void Init();  // takes the loading screen away once the player's record has come, or failed to
    void UpdateProgressBar(const RankingEventManager::Record& myRecord);
    void UpdateRewardNotiCount(int count);
    void ReduceRewardNotiCount() { UpdateRewardNotiCount(rewardCount - 1); }

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void ReadRecord();

    int rewardCount = 0;  // that wait to be claimed
};

}  // namespace game
