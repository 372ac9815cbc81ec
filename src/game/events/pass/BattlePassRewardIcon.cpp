#include "game/events/pass/BattlePassRewardIcon.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/pass/BattlePassRewardInfo.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(BattlePassRewardIcon);

void BattlePassRewardIcon::Init(const std::shared_ptr<BundleContent>& content, int index, bool isScoreReached) {
    CellObject->SetActive(content != nullptr);
    if (!content) return;
    cachedContent = content;
    cachedVerticalIndex = index;
    Init(*content);
    AmountText->text = LookOf(*content).caption;
    UpdateCellState(isScoreReached);
}

void BattlePassRewardIcon::UpdateCellState(bool isScoreReached) {
    if (!cachedContent) return;
    const BattlePassRewardViewController& pass = *RankingEventManager::battlePassView;
    cachedIsScoreReached = cachedIsScoreReached || isScoreReached;
    const bool isClaimed = pass.cachedEvent->IsClaimed(cachedVerticalIndex, passIndex), isOpen = pass.PurchasedPass.at(passIndex);
    ClaimedObject->SetActive(isClaimed);
    BackgroundGlow->SetActive(!isClaimed);
    LevelUpGlow->object->SetActive(!isClaimed && cachedIsScoreReached);
    LevelBehindObject->SetActive(!isClaimed && !cachedIsScoreReached);
    LockedObject->SetActive(!isClaimed && !isOpen);
    ClaimRemindObject->SetActive(!isClaimed && isOpen && cachedIsScoreReached);
    if (IsClaimable()) LevelUpGlow->Play("PassGlow");
    else LevelUpGlow->Stop();
}

void BattlePassRewardIcon::RedeemContent() {
    if (!IsClaimable()) return;
    const Ref<BattlePassRewardViewController> pass = RankingEventManager::battlePassView;
    pass->cachedEvent->MarkClaimed(cachedVerticalIndex, passIndex);
    UpdateCellState(/*isScoreReached=*/false);
    cachedContent->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true);
    pass->UpdateRedeemAllButton();
    if (MiniGameScoreManager::instance) MiniGameScoreManager::instance->ReduceRewardNotiCount();
    if (RaidBossViewController::instance) RaidBossViewController::instance->RefreshRewardNoti();
}

void BattlePassRewardIcon::ShowUnlockAnim() {
    if (!LockedObject->Active()) return;
    LockedObject->GetComponent<ClipPlayer>()->Play("PassUnlock");
    CallLater(UNLOCK_SECONDS, [this] { LockedObject->SetActive(false); });
}

void BattlePassRewardIcon::OnClickHandle() {
    const Ref<BattlePassRewardViewController> pass = RankingEventManager::battlePassView;
    if (!cachedIsScoreReached || !pass->PurchasedPass.at(passIndex)) {
        const std::string info = BattlePassRewardInfo::TextFor(*cachedContent);
        if (!info.empty()) pass->rewardInfo->ShowInfo(Input::PointerPosition(), passIndex, info);
    } else if (IsClaimable()) {
        ReferenceAssets::instance->SetUpRewardView({cachedContent}, /*apply=*/false);  // first, so that a new card lies above it
        RedeemContent();
    } else {
        CellOnClick();
    }
}

void BattlePassRewardIcon::Describe(Fields& f) {
    ProductIcon::Describe(f);
    FIELDS(passIndex, AmountText, CellObject, LockedObject, LevelBehindObject, ClaimRemindObject, ClaimedObject, BackgroundGlow,
           LevelUpGlow);
    CALLS(OnClickHandle);
}

}  // namespace game
