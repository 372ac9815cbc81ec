#include "game/shop/confirm/ConfirmToBuyController.h"

#include <set>

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/odds/PatioRedeemPopUpView.h"
#include "game/shell/parts/LastDay.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/cells/ShopCell.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/confirm/BundleItemCard.h"
#include "game/shop/confirm/ConfirmShopButton.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(ConfirmToBuyController);

void ConfirmToBuyController::Init() {
    ShopViewController::instance->confirmToBuyPopUp = this;
    PopUpViewBase::Init();
}

void ConfirmToBuyController::Init(const Ref<ShopCell>& cell) {
    Init();
    cellCalledBy = cell;
    if (cell->NameText) ItemNameText->text = cell->NameText->text;
    buyButtons.at(0)->Init(cell, "");
    cell->Explain(*this);
}

void ConfirmToBuyController::Init(const Ref<ShopItemCell>& cell) {
    Init();
    cacheCell = cell;
    ItemNameText->text = cell->NameText->text;
    buyButtons.at(0)->Init(cell);
    cell->Explain(*this);
}

// --- For the cell ---

void ConfirmToBuyController::ShowAmount(const std::shared_ptr<Picture>& picture, const std::string& amount) {
    ItemImage->picture = picture;
    ItemValueText->text = amount;
    ItemValueText->style = "big number";
    ItemValueText->size = 80;
}

// The grid is as wide as its cards, so that a few stand in the middle.
void ConfirmToBuyController::AddCard(const BundleContent& content) {
    ItemImage->object->SetActive(false);
    cards->SetActive(true);
    Instantiate(card, cards)->Init(content, this);
    const Grid& grid = *cards->GetComponent<Grid>();
    const auto columns = static_cast<float>(std::min(cards->ChildCount(), grid.columns));
    cards->GetComponent<Rect>()->SetWidth(columns * (grid.cell.x + grid.gap) - grid.gap);
}

void ConfirmToBuyController::ShowRefundNote(const std::string& term) {
    RepeatHeroTextObj->SetTerm(term);
    RepeatHeroTextObj->object->SetActive(true);
}

void ConfirmToBuyController::OfferOdds(std::function<void()> show) {
    showOdds = std::move(show);
    ProbButtonObj->SetActive(true);
}

void ConfirmToBuyController::OfferDetail(std::function<void()> show) {
    showDetail = std::move(show);
    DetailButtonObj->SetActive(true);
}

// Nothing is offered where no pick-up is above Rare.
void ConfirmToBuyController::ShowPatioCount(const std::shared_ptr<LuckyDrawData>& pool) {
    std::set<int> rarities;
    for (const PickUpContent& pickUp : pool->pickUpData)
        if (pickUp.rareInt > static_cast<int>(Equipment::Rare::Rare)) rarities.insert(pickUp.rareInt);
    if (rarities.empty()) return;
    patioPool = pool;
    const int lowest = *rarities.begin(), needed = ShopViewController::PICK_UP_PATIO_COUNTS.at(lowest), draws = Save().GetDrawCount(*pool);
    PatioObj->SetActive(true);
    PatioCountText->SetTerm(rarities.size() > 1 ? "Patio_RedeemCountMsg" : "Patio_RedeemCountMsg_withBase",
                            {ToText(draws), ToText(needed), LastDayBefore(pool->EndDate)});
    PatioObj->GetComponentInChildren<Button>()->style = draws < needed ? "small plain" : "small action";
    PatioCountText->color = draws < needed ? glm::vec4(1) : ReferenceAssets::instance->EquipmentRareColors.at(lowest);
}

void ConfirmToBuyController::ShowPatioPopView() {
    Open<PatioRedeemPopUpView>("PickUpPatioPopUp", object, this, [this](PatioRedeemPopUpView& view) { view.Init(patioPool); });
}

// --- How many ---

void ConfirmToBuyController::OfferCount(bool isChosen) {
    productCount = 1;
    ProductCountObject->SetActive(isChosen);
}

void ConfirmToBuyController::AddBuyProductCount(int add) { ChooseCount(std::int64_t{productCount} + add); }

void ConfirmToBuyController::SetBuyProductCount(bool toMax) {
    ChooseCount(toMax && cellCalledBy->Price > 0 ? cellCalledBy->Balance() / cellCalledBy->Price : 1);
}

void ConfirmToBuyController::ChooseCount(std::int64_t count) {
    productCount = static_cast<int>(std::clamp<std::int64_t>(count, 1, std::max(cellCalledBy->RemainingCount(), 1)));
    ProductCountText->text = ToText(productCount);
    buyButtons.at(0)->SetCount(productCount);
}

void ConfirmToBuyController::PurchaseItem(int draws) {
    ClosePopUp();
    if (cacheCell) cacheCell->StartApplyPurchase();
    else if (cellCalledBy) cellCalledBy->Buy(productCount > 0 ? productCount : draws);
}

void ConfirmToBuyController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(ItemNameText, ItemValueText, ItemImage, cards, card, RepeatHeroTextObj, ProbButtonObj, DetailButtonObj, PatioObj, PatioCountText,
           ProductCountObject, ProductCountText, buyButtons);
    CALLS(PurchaseItem, AddBuyProductCount, SetBuyProductCount, ProbButtonOnClick, ShowPickUpDetail, ShowPatioPopView);
}

}  // namespace game
