#include "game/shop/confirm/ConfirmShopButton.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/bundles/WelcomeBundleCell.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/cells/ShopHeroCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/tokens/MPStoreCell.h"

namespace game {

REGISTER(ConfirmShopButton);

void ConfirmShopButton::Init(const Ref<ShopCell>& cell, const std::string& buttonAddtionText) {
    mpCell = dynamic_cast<MPStoreCell*>(cell.Get());
    if (mpCell) return ShowTokens();
    ShowGems(std::int64_t{cell->Price} * (buttonAddtionText == "x10" ? ShopDrawCell::PAID_OF_TEN : 1));
    if (const auto chest = dynamic_cast<ShopDrawCell*>(cell.Get()))
        ShowCaption(chest->luckyDrawData->PoolType == LuckyDrawPool::Type::Minion ? Caption::Recruit : Caption::Forge, buttonAddtionText);
    else ShowCaption(dynamic_cast<ShopHeroCell*>(cell.Get()) ? Caption::Recruit : Caption::Buy);
}

void ConfirmShopButton::Init(const Ref<ShopItemCell>& cell) {
    ShowOnly(CurrencyObjs, -1);
    const auto bundle = dynamic_cast<WelcomeBundleCell*>(cell.Get());
    if (!bundle) {
        BottomText->text = cell->PriceText->text;
        return ShowCaption(Caption::Buy);
    }
    ShowOnly(TopObject, static_cast<int>(Caption::Bundle));
    BottomPriceObj->SetActive(false);
    MiddleText->text = cell->PriceText->text;
    MiddleText->size = 68;
    ShowStruckPrice(bundle->FakePriceText ? bundle->FakePriceText->text : "");
}

void ConfirmShopButton::DrawAgainInit(int originPrice, int discountPrice) {
    ShowStruckPrice(originPrice == discountPrice ? "" : ToText(originPrice));
    ShowGems(discountPrice);
}

void ConfirmShopButton::SetCount(int count) {
    const std::int64_t price = std::int64_t{count} * mpCell->Price;
    BottomText->text = ToText(price);
    ShopCellBase::ColorPrice(BottomText, mpCell->CheckEnoughCurrency(price));
}

void ConfirmShopButton::ShowCaption(Caption caption, const std::string& addition) {
    ShowOnly(TopObject, static_cast<int>(caption));
    MiddleText->SetTerm(NameOf(caption) + addition);
}

void ConfirmShopButton::ShowGems(std::int64_t price) {
    BottomText->text = ToText(price);
    ShopCellBase::ColorPrice(BottomText, Save().iap_gem >= price);
}

void ConfirmShopButton::ShowTokens() {
    const MPStoreProduct& product = *mpCell->mpProduct;
    const int icon = 1 + static_cast<int>(product.mpType);
    ShowOnly(CurrencyObjs, icon);
    if (product.mpType == MPStoreProduct::MPType::Event)
        CurrencyObjs.at(icon)->GetComponent<Image>()->picture = IAPManager::instance->currDropEventMPSprites.Get(mpCell->eventKey);
    SetCount(1);
    switch (product.Type) {
        case MPStoreProduct::ProductType::Message: return ShowCaption(Caption::Repair);
        case MPStoreProduct::ProductType::Equipment: return ShowCaption(Caption::Forge);
        case MPStoreProduct::ProductType::Minion: return ShowCaption(Caption::Recruit);
        default: return ShowCaption(Caption::Buy);
    }
}

void ConfirmShopButton::ShowStruckPrice(const std::string& price) {
    FakePriceText->text = price;
    FakePriceText->object->Parent()->SetActive(!price.empty());
}

void ConfirmShopButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TopObject, MiddleText, BottomPriceObj, CurrencyObjs, BottomText, FakePriceText);
}

}  // namespace game
