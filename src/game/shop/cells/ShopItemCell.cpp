#include "game/shop/cells/ShopItemCell.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/bundles/PeriodPassConfirmViewController.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(ShopItemCell);

void ShopItemCell::Init() {
    const int pack = IAPManager::GemPackIndex(productKey);
    if (pack >= 0 && ProductValueText) ProductValueText->text = ToText(IAPManager::GEMS_PACK_AMOUNT.at(pack));
    if (ShowPrice() && FirstChargeDoubleObj) FirstChargeDoubleObj->SetActive(IAPManager::instance->IsGemsDouble(productKey));
}

void ShopItemCell::Init(const std::string& eventKey) {
    EventKey = eventKey;
    Init();
}

// The shop calls Init again when the store is ready.
const ShopItemCell::Product* ShopItemCell::ShowPrice() {
    const IAPManager& shop = *IAPManager::instance;
    const Product* product = shop.IsInitialized() ? shop.GetProductLocalizedData(productKey) : nullptr;
    if (shop.IsBeingChecked(productKey)) PriceText->SetTerm("Shop_BeingChecked");
    else if (product) PriceText->text = product->priceText;
    else Log::Info("Fail to get metadata: " + NameOf(productKey));
    if (const Ref<Button> button = GetComponent<Button>()) button->interactable = product != nullptr;
    return product;
}

void ShopItemCell::Purchase() {
    if (IAPManager::instance->IsBeingChecked(productKey))
        return ReferenceAssets::instance->DisplayFailureMessage("PurchaseBeingChecked", /*isSuccess=*/true);
    if (!ShopViewController::instance) return StartApplyPurchase();
    if (!UseInfoDetailView) return ShopViewController::instance->ShowConfirmToBuy(Ref<ShopItemCell>(this));
    OpenPopUp<PeriodPassConfirmViewController>("PopUp_BuyMonthlyPassA", this,
                                               [this](PeriodPassConfirmViewController& view) { view.Init(this); });
}

// The cell may go before the answer comes: with its event, which a hero's bundle ends.
void ShopItemCell::StartApplyPurchase() {
    const auto answered = [self = Ref<ShopItemCell>(this), key = productKey](const Product* product) {
        if (self) self->PurchaseSuccess(product);
        else EndPurchase(key, product != nullptr);
    };
    IAPManager::instance->PurchaseItem(productKey, answered, EventKey);
}

void ShopItemCell::PurchaseSuccess(const Product* product) { EndPurchase(productKey, product != nullptr); }

void ShopItemCell::EndPurchase(ProductKey key, bool isBought) {
    const Ref<ReferenceAssets> assets = ReferenceAssets::instance;
    if (!assets) return;  // between two scenes
    if (const std::string& failure = IAPManager::instance->failure; !isBought)
        return failure.empty() ? void() : assets->DisplayFailureMessage(failure, /*isSuccess=*/false);
    assets->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
    ShowBought(key);
    if (const Ref<QuestManager> run = QuestManager::instance; run && RunState::Is(RunState::State::GameOver)) {
        if (run->playerReliveView) run->playerReliveView->CloseGemPopup();
        run->PlayerRelive();
    }
    if (key == ProductKey::MonthlyPassA && ExpeditionViewController::instance) ExpeditionViewController::instance->OnPassBought();
}

// Also of the one that sells the same at another price.
static std::vector<Ref<ShopItemCell>> CellsOf(ProductKey key) {
    std::vector<Ref<ShopItemCell>> cells = FindAll<ShopItemCell>(/*inactiveToo=*/true);
    const ProductKey other = IAPManager::OtherPriceOf(key);
    std::erase_if(cells, [&](const Ref<ShopItemCell>& cell) { return cell->productKey != key && cell->productKey != other; });
    return cells;
}

void ShopItemCell::ShowBought(ProductKey key) {
    for (const Ref<ShopItemCell>& cell : CellsOf(key)) cell->AfterPurchase();
}

void ShopItemCell::ShowPriceOf(ProductKey key) {
    for (const Ref<ShopItemCell>& cell : CellsOf(key)) cell->ShowPrice();
}

void ShopItemCell::Explain(ConfirmToBuyController& box) {
    const bool isDouble = IAPManager::GemPackIndex(productKey) >= 0 && IAPManager::instance->IsGemsDouble(productKey);
    box.ShowAmount(ProductImage->picture, Format(isDouble ? "{0} <color=#FFAA00>(+{0})</color>" : "{0}", ProductValueText->text));
}

void ShopItemCell::Describe(Fields& f) {
    ShopCellBase::Describe(f);
    FIELDS(productKey, EventKey, ProductValueText, NameText, ProductImage, FirstChargeDoubleObj, UseInfoDetailView);
    CALLS(Purchase, StartApplyPurchase);
}

}  // namespace game
