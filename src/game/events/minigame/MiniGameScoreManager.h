#pragma once

#include "game/NotBuilt.h"
#include "game/events/leaderboards/RankingEventManager.h"

namespace game {

// The best score and the pass on the mini-game's title. It exists only in that scene.
class MiniGameScoreManager : public Component {
public:
    static inline Ref<MiniGameScoreManager> instance;

    void UpdateProgressBar(const RankingEventManager::Record&) { NotBuilt("MiniGameScoreManager.UpdateProgressBar"); }
    void UpdateRewardNotiCount(int) { NotBuilt("MiniGameScoreManager.UpdateRewardNotiCount"); }
    void ReduceRewardNotiCount() { NotBuilt("MiniGameScoreManager.ReduceRewardNotiCount"); }
};

}  // namespace game
