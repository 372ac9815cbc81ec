#include "game/shop/confirm/ConfirmToBuyController.h"

#include <set>

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/odds/ChestProbViewController.h"
#include "game/progression/draws/odds/PatioRedeemPopUpView.h"
#include "game/shell/parts/LastDay.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/bundles/WelcomeBundleCell.h"
#include "game/shop/cells/ShopCoinCell.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/cells/ShopHeroCell.h"
#include "game/shop/confirm/BundleItemCard.h"
#include "game/shop/confirm/ConfirmShopButton.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreCell.h"

namespace game {

REGISTER(ConfirmToBuyController);

namespace {
// Empty: the product's own name tells what it is.
const char* TermOfCurrency(MPStoreProduct::ProductType type) {
    switch (type) {
        case MPStoreProduct::ProductType::Gem: return "Gems";
        case MPStoreProduct::ProductType::EnhancementStone: return "EnhancementStone";
        case MPStoreProduct::ProductType::Coin: return "Coins";
        case MPStoreProduct::ProductType::Ruby: return "RubyStore";
        case MPStoreProduct::ProductType::Amethyst: return "AmeStore";
        case MPStoreProduct::ProductType::Emerald: return "EmeraldItem";
        case MPStoreProduct::ProductType::MinionUpgradeItem: return "MinionUpgradeItem";
        case MPStoreProduct::ProductType::EpicMinionUpgradeItem: return "EpicMinionUpgradeItem";
        default: return "";
    }
}

std::string PoolPromotion(const LuckyDrawData& pool) {
    const char* kind = pool.PoolType == LuckyDrawPool::Type::Equipment ? "Eq" : "Minion";
    for (const char* grade : {"Low", "High"})
        if (!pool.isServerData && pool.Name.find(grade) != std::string::npos)
            return Translations::Get(Format("Draw{0}Promo_{1}", kind, grade));
    return Format(Translations::Get(Format("Draw{0}Promo_PickUp", kind)), Translations::Get(ShopDrawCell::PickUpTerm(pool)));
}
}  // namespace

void ConfirmToBuyController::Init() {
    ShopViewController::instance->confirmToBuyPopUp = this;
    PopUpViewBase::Init();
}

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

// --- For a currency of the game ---

void ConfirmToBuyController::Init(const Ref<ShopCell>& cell) {
    Init();
    cellCalledBy = cell;
    drawCell = dynamic_cast<ShopDrawCell*>(cell.Get());
    tokenCell = dynamic_cast<MPStoreCell*>(cell.Get());
    if (cell->NameText) ItemNameText->text = cell->NameText->text;
    buyButtons.at(0)->Init(cell, drawCell ? "x10" : "");
    if (drawCell) ShowDraw();
    else if (tokenCell) ShowTokenProduct();
    else if (const auto hero = dynamic_cast<ShopHeroCell*>(cell.Get())) ShowHero(*hero);
    else if (const auto coins = dynamic_cast<ShopCoinCell*>(cell.Get())) ShowAmount(coins->CellImage->picture, coins->ValueText->text);
}

void ConfirmToBuyController::ShowHero(const ShopHeroCell& cell) {
    const std::string& name = PartyManager::instance->heroDatabase->datas[cell.heroID]->Name;
    ItemImage->SetPicture("shopPop_Hero_" + name);
    ItemNameText->text = Translations::Get("Hero") + " - " + Translations::Get("C_" + name);
    ItemValueText->SetTerm(Format("C_{0}_PROMO", name));
}

void ConfirmToBuyController::ShowDraw() {
    const LuckyDrawData& pool = *drawCell->luckyDrawData;
    if (!pool.subIDs.empty()) ItemImage->picture = ShopViewController::instance->DrawPickUpDateSprite;
    else ItemImage->picture = drawCell->CellItemImage->picture;
    ItemValueText->text = PoolPromotion(pool);
    ProbButtonObj->SetActive(true);
    buyButtons.at(1)->object->SetActive(true);
    buyButtons.at(1)->Init(cellCalledBy, "x1");
    DetailButtonObj->SetActive(!pool.pickUpData.empty());
    if (!pool.NoPatio) ShowPatioCount(pool);
}

// Only pick-ups above Rare can be redeemed.
void ConfirmToBuyController::ShowPatioCount(const LuckyDrawData& pool) {
    std::set<int> rarities;
    for (const PickUpContent& pickUp : pool.pickUpData)
        if (pickUp.rareInt > static_cast<int>(Equipment::Rare::Rare)) rarities.insert(pickUp.rareInt);
    if (rarities.empty()) return;
    const int lowest = *rarities.begin(), needed = ShopViewController::PICK_UP_PATIO_COUNTS.at(lowest), draws = Save().GetDrawCount(pool);
    PatioObj->SetActive(true);
    PatioCountText->SetTerm(rarities.size() > 1 ? "Patio_RedeemCountMsg" : "Patio_RedeemCountMsg_withBase",
                            {ToText(draws), ToText(needed), LastDayBefore(pool.EndDate)});
    PatioCountText->color = draws < needed ? glm::vec4(1) : ReferenceAssets::instance->EquipmentRareColors.at(lowest);
}

void ConfirmToBuyController::ShowTokenProduct() {
    const MPStoreProduct& product = *tokenCell->mpProduct;
    if (const std::string term = TermOfCurrency(product.Type); !term.empty()) ItemNameText->SetTerm(term);
    ItemValueText->object->SetActive(false);
    AddCard(product.ToBundleContent());
    DetailButtonObj->SetActive(product.HasDetail());
    ProductCountObject->SetActive(product.BuyLimit != 1);
}

void ConfirmToBuyController::AddBuyProductCount(int add) { ChooseCount(std::int64_t{productCount} + add); }

void ConfirmToBuyController::SetBuyProductCount(bool toMax) {
    ChooseCount(toMax && tokenCell->Price > 0 ? tokenCell->Balance() / tokenCell->Price : 1);
}

void ConfirmToBuyController::ChooseCount(std::int64_t count) {
    productCount = static_cast<int>(std::clamp<std::int64_t>(count, 1, std::max(tokenCell->RemainingCount(), 1)));
    ProductCountText->text = ToText(productCount);
    buyButtons.at(0)->SetCount(productCount);
}

// --- For real money ---

void ConfirmToBuyController::Init(const Ref<ShopItemCell>& cell) {
    Init();
    cacheCell = cell;
    ItemNameText->text = cell->NameText->text;
    buyButtons.at(0)->Init(cell);
    if (const auto bundle = dynamic_cast<WelcomeBundleCell*>(cell.Get())) return ShowBundle(*bundle);
    const bool isDouble = IAPManager::GemPackIndex(cell->productKey) >= 0 && IAPManager::instance->IsGemsDouble(cell->productKey);
    ShowAmount(cell->ProductImage->picture, Format(isDouble ? "{0} <color=#FFAA00>(+{0})</color>" : "{0}", cell->ProductValueText->text));
}

void ConfirmToBuyController::ShowBundle(const WelcomeBundleCell& cell) {
    const ProductKey key = cell.productKey;
    ItemValueText->text = Translations::Get(cell.PromoTerm());
    if (const int limit = IAPManager::instance->PurchaseLimit.Get(key); limit > 0) {
        const int bought = PlayerSaveDataManager::instance->GetBundleBoughtCount(key, cell.EventKey);
        ItemValueText->text += "\n" + Format(Translations::Get("Bundle_BuyLimitCount"), bought, limit);
    }
    ItemImage->picture = cell.ProductImage->picture;
    if (key == ProductKey::MinionCollectionDraw || key == ProductKey::EquipmentCollectionDraw) return;

    for (const std::shared_ptr<BundleContent>& content : IAPManager::BundleContents.Get(key)) {
        AddCard(*content);
        if (content->contentType == BundleContent::ContentType::SpecificPoolDraw)
            bundleDrawData = ShopViewController::instance->DrawPool(content->firstValue);
    }
    ProbButtonObj->SetActive(bundleDrawData != nullptr);
}

// --- Its buttons ---

void ConfirmToBuyController::PurchaseItem(int draws) {
    ClosePopUp();
    if (cacheCell) cacheCell->StartApplyPurchase();
    else if (cellCalledBy) cellCalledBy->Buy(drawCell ? draws : productCount);
}

void ConfirmToBuyController::ProbButtonOnClick() {
    if (drawCell) return drawCell->ShowProbPopUp();
    OpenPopUp<ChestProbViewController>("ChestProbView", this, [this](ChestProbViewController& view) {
        view.Init(bundleDrawData, ItemNameText->text, /*skipRarityProb=*/true);
    });
}

void ConfirmToBuyController::ShowPickUpDetail() {
    if (drawCell) ShopViewController::instance->ShowPickUpItemDetail(*drawCell->luckyDrawData);
    else if (tokenCell) tokenCell->mpProduct->ShowDetail();
}

void ConfirmToBuyController::ShowPatioPopView() {
    Open<PatioRedeemPopUpView>("PickUpPatioPopUp", object, this,
                               [this](PatioRedeemPopUpView& view) { view.Init(drawCell->luckyDrawData); });
}

void ConfirmToBuyController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(ItemNameText, ItemValueText, ItemImage, cards, card, RepeatHeroTextObj, ProbButtonObj, DetailButtonObj, PatioObj, PatioCountText,
           ProductCountObject, ProductCountText, buyButtons);
    CALLS(PurchaseItem, AddBuyProductCount, SetBuyProductCount, ProbButtonOnClick, ShowPickUpDetail, ShowPatioPopView);
}

}  // namespace game
