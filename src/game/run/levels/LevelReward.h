#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

struct BundleContent;

// What the end of an act gives.
struct LevelReward {
    std::shared_ptr<BundleContent> reward;
    int actualDrawPool = 0;  // of the shop's BundleDrawPools, for minions and equipment

    void Describe(Fields& f);
};

// The rewards of one difficulty, by act.
struct GameModeReward {
    std::vector<LevelReward> rewards;
    int defaultRewardIndex = 0;  // for acts past the end

    const LevelReward& GetReward(int index) const;
    void Describe(Fields& f);
};

}  // namespace game
