#include "game/run/levels/LevelReward.h"

#include "game/data/rewards/BundleContent.h"

namespace game {

const LevelReward& GameModeReward::GetReward(int index) const {
    static const LevelReward none;
    if (index < 0 || index >= static_cast<int>(rewards.size())) index = defaultRewardIndex;
    return index >= 0 && index < static_cast<int>(rewards.size()) ? rewards[static_cast<std::size_t>(index)] : none;
}

void LevelReward::Describe(Fields& f) { FIELDS(reward, actualDrawPool); }

void GameModeReward::Describe(Fields& f) { FIELDS(rewards, defaultRewardIndex); }

}  // namespace game
