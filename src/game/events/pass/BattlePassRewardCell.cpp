#include "game/events/pass/BattlePassRewardCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"

namespace game {

REGISTER(BattlePassRewardCell);

void BattlePassRewardCell::Init(const RankingEventRewardScriptableObject& rewardData, int index, bool isScoreReached) {
    for (const Ref<BattlePassRewardIcon>& icon : PassRewardIcons)
        icon->Init(rewardData.RewardAt(index, icon->passIndex), index, isScoreReached);
    const auto* byScore = dynamic_cast<const MiniGameRewardScriptableObject*>(&rewardData);
    RequireText->text = ToText(byScore ? byScore->Rewards.at(index).RequireScore : index + 1, "N0");
    CurrColumnImage->color = isScoreReached ? glm::vec4(1) : glm::vec4(0.4f, 0.4f, 0.4f, 1);
}

std::vector<std::shared_ptr<BundleContent>> BattlePassRewardCell::Claimable() const {
    std::vector<std::shared_ptr<BundleContent>> waiting;
    for (const Ref<BattlePassRewardIcon>& icon : PassRewardIcons)
        if (icon->IsClaimable()) waiting.push_back(icon->cachedContent);
    return waiting;
}

void BattlePassRewardCell::UnlockRowCell() {
    CurrColumnImage->color = glm::vec4(1);
    for (const Ref<BattlePassRewardIcon>& icon : PassRewardIcons) icon->UpdateCellState(/*isScoreReached=*/true);
}

void BattlePassRewardCell::UnlockPass(int index) { PassRewardIcons.at(index)->ShowUnlockAnim(); }

void BattlePassRewardCell::UpdateState(int index) {
    for (const Ref<BattlePassRewardIcon>& icon : PassRewardIcons)
        if (index < 0 || index == icon->passIndex) icon->UpdateCellState(/*isScoreReached=*/false);
}

void BattlePassRewardCell::RedeemAll() {
    for (const Ref<BattlePassRewardIcon>& icon : PassRewardIcons) icon->RedeemContent();
}

void BattlePassRewardCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PassRewardIcons, RequireText, CurrColumnImage);
}

}  // namespace game
