#pragma once

#include "game/Prelude.h"

namespace game {

struct BundleContent;

// What the end of an act gives, on the displayed difficulty.
class LevelRewardDisplayController : public Component {
public:
    std::vector<Ref<Object>> BossRewards;  // a plain chest, a fine one, a LootCard, gems with a Text

    void Init(int currLandmarksIndex);

    // Into one of such objects, by what it carries.
    static void ShowCardOrAmount(const Ref<Object>& slot, const BundleContent& reward);
    static bool IsPlainChest(const BundleContent& draw);

    void Describe(Fields& f) override;
};

}  // namespace game
