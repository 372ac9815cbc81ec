#include "game/shop/confirm/ConfirmShopButton.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/cells/ShopDrawCell.h"
#include "game/shop/cells/ShopItemCell.h"

namespace game {

REGISTER(ConfirmShopButton);

using Caption = ShopCellBase::Caption;

void ConfirmShopButton::Init(const Ref<ShopCell>& cell, const std::string& buttonAddtionText) {
    pricedCell = cell;
    const int icon = cell->CurrencyIcon();
    ShowOnly(CurrencyObjs, icon);
    if (const auto picture = cell->CurrencyPicture()) CurrencyObjs.at(icon)->GetComponent<Image>()->picture = picture;
    const bool isTen = buttonAddtionText == "x10";
    SetCount(isTen ? ShopDrawCell::PAID_OF_TEN : 1);
    ShowStruckPrice(isTen ? ToText(10 * cell->Price) : "");
    ShowCaption(cell->BuyCaption(), buttonAddtionText);
}

void ConfirmShopButton::Init(const Ref<ShopItemCell>& cell) {
    ShowOnly(CurrencyObjs, -1);
    if (cell->BuyCaption() != Caption::Bundle) {
        BottomText->text = cell->PriceText->text;
        return ShowCaption(cell->BuyCaption());
    }
    ShowOnly(TopObject, static_cast<int>(Caption::Bundle));
    BottomPriceObj->SetActive(false);
    MiddleText->text = cell->PriceText->text;
    MiddleText->size = 68;
    ShowStruckPrice(cell->StruckPriceText());
}

void ConfirmShopButton::DrawAgainInit(int originPrice, int discountPrice) {
    ShowStruckPrice(originPrice == discountPrice ? "" : ToText(originPrice));
    BottomText->text = ToText(discountPrice);
    ShopCellBase::ColorPrice(BottomText, Save().iap_gem >= discountPrice);
}

void ConfirmShopButton::SetCount(int count) {
    const std::int64_t price = std::int64_t{count} * pricedCell->Price;
    BottomText->text = pricedCell->Written(price);
    ShopCellBase::ColorPrice(BottomText, pricedCell->CheckEnoughCurrency(price));
}

void ConfirmShopButton::ShowCaption(Caption caption, const std::string& addition) {
    ShowOnly(TopObject, static_cast<int>(caption));
    MiddleText->SetTerm(NameOf(caption) + addition);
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
