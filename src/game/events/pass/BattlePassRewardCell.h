#pragma once

#include "game/events/pass/BattlePassRewardIcon.h"

namespace game {

class RankingEventRewardScriptableObject;

// One level of a pass.
class BattlePassRewardCell : public Component {
public:
    std::vector<Ref<BattlePassRewardIcon>> PassRewardIcons;  // by track
    Ref<Text> RequireText;
    Ref<Image> CurrColumnImage;

    void Init(const RankingEventRewardScriptableObject& rewardData, int index, bool isScoreReached);
    std::vector<std::shared_ptr<BundleContent>> Claimable() const;
    void UnlockRowCell();
    void UnlockPass(int index);
    void UpdateState(int index);  // of that track; negative: of all
    void RedeemAll();

    void Describe(Fields& f) override;
};

}  // namespace game
