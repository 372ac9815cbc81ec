#include "game/events/pass/UnlockBattlePassLevelPopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/pass/PlayerScoreRewardViewController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(UnlockBattlePassLevelPopUpView);

static int PriceOfLevels(int levels) { return levels * BattlePassRewardViewController::PAID_FOR_UNLOCK_PRICE; }

void UnlockBattlePassLevelPopUpView::ShowPrice(const Ref<Text>& text, int levels) {
    text->text = ToText(PriceOfLevels(levels));
    text->color = Save().iap_gem >= PriceOfLevels(levels) ? glm::vec4(1) : glm::vec4(1, 0, 0, 1);
}

bool UnlockBattlePassLevelPopUpView::CheckGems(int levels) {
    if (Save().iap_gem >= PriceOfLevels(levels)) return true;
    ReferenceAssets::instance->DisplayFailureMessage("Msg_GemNotEnough", /*isSuccess=*/false);
    return false;
}

void UnlockBattlePassLevelPopUpView::Init() {
    PopUpViewBase::Init();
    CurrGemText->text = ToText(Save().iap_gem);
    AddGemButton->SetActive(static_cast<bool>(ShopViewController::instance));
    maxUnlockCount = RankingEventManager::battlePassView->RowsToReach();
    SetCount(1);
}

void UnlockBattlePassLevelPopUpView::SetCount(int count) {
    productCount = std::max(std::min(count, maxUnlockCount), 1);
    ProductCountText->text = ToText(productCount);
    ShowPrice(PriceText, productCount);
}

void UnlockBattlePassLevelPopUpView::AddBuyProductCount(int add) { SetCount(productCount + add); }

void UnlockBattlePassLevelPopUpView::SetBuyProductCount(bool toMax) { SetCount(toMax ? maxUnlockCount : 1); }

// A result may have brought some of the levels since this box was opened.
void UnlockBattlePassLevelPopUpView::PurchaseButtonOnClick() {
    const Ref<BattlePassRewardViewController> pass = RankingEventManager::battlePassView;
    maxUnlockCount = pass ? pass->RowsToReach() : 0;
    if (maxUnlockCount == 0) return ClosePopUp();
    if (productCount > maxUnlockCount) return SetCount(maxUnlockCount);
    if (!CheckGems(productCount)) return;
    pass->PaidForUnlockLevelApply(productCount);
    ClosePopUp();
}

void UnlockBattlePassLevelPopUpView::AddGemButtonOnClick() {
    ClosePopUp();
    if (PlayerScoreRewardViewController::instance) PlayerScoreRewardViewController::instance->ClosePopUp();
    ShopViewController::instance->ShopSC(ShopViewController::GEM_PACKS);
}

void UnlockBattlePassLevelPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(CurrGemText, ProductCountText, PriceText, AddGemButton);
    CALLS(AddBuyProductCount, SetBuyProductCount, PurchaseButtonOnClick, AddGemButtonOnClick);
}

}  // namespace game
