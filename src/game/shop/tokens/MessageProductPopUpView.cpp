/*
 * Shows one page of a bought story at a time and pays its gems. DisplayView sets the product, the
 * event and the page; the other methods rely on these, so it has to come first. Each change of
 * page or reward ends in Refresh, which works out the text and the button again from the save.
 * Purchases and collected rewards lie in the same event record, under different keys.
 */
#include "game/shop/tokens/MessageProductPopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

REGISTER(MessageProductPopUpView);

void MessageProductPopUpView::DisplayView(const std::shared_ptr<MPStoreProduct>& _mpProduct, const std::string& _eventKey, int index) {
    mpProduct = _mpProduct;
    eventKey = _eventKey;
    currPageIndex = index;
    Show();
    Refresh();
}

void MessageProductPopUpView::SwitchPage(int dir) {
    // BuyLimit is added because the remainder of a negative number is negative in C++: of 5 pages,
    // page 0 with dir -1 gives (0 - 1 + 5) % 5 = 4. It needs at least one page, and dir no lower
    // than -BuyLimit.
    currPageIndex = (currPageIndex + dir + mpProduct->BuyLimit) % mpProduct->BuyLimit;
    Refresh();
}

void MessageProductPopUpView::Refresh() {
    CurrPageIndexText->text = ToText(currPageIndex + 1);
    MessageText->SetTerm(IsUnlocked() ? Format("MessageContent_{0}_{1}", MPStoreProduct::MessageKey(mpProduct->ID), currPageIndex)
                                      : "Locked");
    RewardText->text = ToText(mpProduct->MessageReward);
    GetUnlockRewardButton->interactable = IsRewardDue();
}

// Pages open in order: a bought count of 2 unlocks indexes 0 and 1.
bool MessageProductPopUpView::IsUnlocked() const { return currPageIndex < mpProduct->GetBoughtCount(eventKey); }

bool MessageProductPopUpView::IsRewardDue() const {
    return IsUnlocked() && !Save().mp_eventPurchaseRecords.Get(eventKey).contains(RewardMark());
}

std::string MessageProductPopUpView::RewardMark() const { return Format("UnlockMessage_{0}", currPageIndex); }

void MessageProductPopUpView::GetUnlockRecord() {
    if (!IsRewardDue()) return;
    // The mark is set before the gems are given, so another call for this page stops at
    // IsRewardDue.
    Save().mp_eventPurchaseRecords[eventKey][RewardMark()] = 1;
    SaveEntryChanged(Save().mp_eventPurchaseRecords, eventKey);
    MissionViewController::instance->RedeemGetDiamond(mpProduct->MessageReward);
    ReferenceAssets::instance->SetUpRewardView({{RedeemItemCell::Type::Gem, mpProduct->MessageReward, 0, 0}}, /*isTimeLimit=*/false, "");
    Refresh();
}

void MessageProductPopUpView::Describe(Fields& f) {
    SubBox::Describe(f);
    FIELDS(MessageText, CurrPageIndexText, GetUnlockRewardButton, RewardText);
    CALLS(SwitchPage, GetUnlockRecord);
}

}  // namespace game
