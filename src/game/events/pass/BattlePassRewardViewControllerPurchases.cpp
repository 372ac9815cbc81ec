// Tracks are bought for money, levels for gems.
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/pass/BattlePassPurchasePopUpView.h"
#include "game/events/pass/BattlePassRewardCell.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/pass/UnlockBattlePassLevelPopUpView.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

void BattlePassRewardViewController::ClosePurchasePopUp() {
    if (purchasePopUp) purchasePopUp->ClosePopUp();
}

// --- Tracks ---

void BattlePassRewardViewController::SetPassPurchaseButtonActive(int index, bool isActive) {
    if (index >= std::ssize(UnlockPassButtonObjs)) return;
    const Ref<Object> button = UnlockPassButtonObjs[index];
    button->SetActive(isActive);
    button->Parent()->GetComponentInChildren<Text>()->size = isActive ? 46 : 54;
}

void BattlePassRewardViewController::PurchasePassButtonOnClick(int index) {
    const auto table = std::dynamic_pointer_cast<RaidBossRewardScriptableObject>(cachedEvent->PersonalReward);
    if ((index != 1 && index != 2) || !table || index >= std::ssize(table->Passes)) return;
    const auto fill = [this, table, index](BattlePassPurchasePopUpView& view) {
        purchasePopUp = &view;
        view.Init(cachedEvent->EventKey, table->Passes[index]);
    };
    OpenPopUp<BattlePassPurchasePopUpView>(index == 1 ? "BattlePassPurchasePopUp_Premium" : "BattlePassPurchasePopUp_Deluxe", this, fill);
}

void BattlePassRewardViewController::UnlockPass(int index) {
    PurchasedPass.at(index) = true;
    SetPassPurchaseButtonActive(index, false);
    for (const Ref<BattlePassRewardCell>& cell : cells) cell->UnlockPass(index);
    ClosePurchasePopUp();
    CallLater(BattlePassRewardIcon::UNLOCK_SECONDS, [this] {
        for (const Ref<BattlePassRewardCell>& cell : cells) cell->UpdateState(-1);
        UpdateRedeemAllButton();
    });
}

// --- Levels ---

void BattlePassRewardViewController::PlaceLevelOffer() {
    PaidForUnlockRowTrans->object->SetActive(RowsToReach() > 0);
    if (RowsToReach() == 0) return;
    PaidForUnlockRowTrans->object->SetParent(cells.at(ReachedRows())->object, Attach::KeepLocal);
    PaidForUnlockRowTrans->SetPosition({0, -5});
    UnlockBattlePassLevelPopUpView::ShowPrice(PaidForUnlockPriceText, 1);
}

void BattlePassRewardViewController::PaidForUnlockLevel() {
    if (RowsToReach() == 0 || !UnlockBattlePassLevelPopUpView::CheckGems(1)) return;
    OpenPopUp<UnlockBattlePassLevelPopUpView>("ConfirmUnlockBattlePassLevel_PopUp", this, [this](UnlockBattlePassLevelPopUpView& view) {
        purchasePopUp = &view;
        view.Init();
    });
}

void BattlePassRewardViewController::PaidForUnlockLevelApply(int count) {
    const auto settle = [](const std::string& error) {
        if (!error.empty()) Log::Error("Pass levels were not bought: " + error);
        if (ReferenceAssets::instance)
            ReferenceAssets::instance->DisplayFailureMessage(error.empty() ? "PurchaseSuccess" : "Pass_LevelsFailed", error.empty());
    };
    RankingEventManager::UnlockBattlePassLevel(cachedEvent, count, count * PAID_FOR_UNLOCK_PRICE, settle);
}

}  // namespace game
