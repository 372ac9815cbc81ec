#include "game/shop/cells/ShopCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

void ShopCell::Init() {
    ShowPrice();
    object->SetActive(true);
}

void ShopCell::ShowPrice() {
    PriceText->text = Written(Price);
    if (PlayerSaveDataManager::data) UpdatePriceColor();
}

void ShopCell::UpdatePriceColor() { ColorPrice(PriceText, CheckEnoughCurrency(Price)); }

std::string ShopCell::Written(std::int64_t price) const { return ToText(price); }

std::int64_t ShopCell::Balance() const { return Save().iap_gem; }

void ShopCell::CellOnClick() {
    if (HasGemsFor(1)) ShopViewController::instance->ShowConfirmToBuy(Ref<ShopCell>(this));
}

bool ShopCell::HasGemsFor(int count) const {
    if (Save().iap_gem >= std::int64_t{count} * Price) return true;
    ShopViewController::instance->DisplayGemsNotEnoughPopUp();
    return false;
}

bool ShopCell::PayGems(int count) {
    if (!HasGemsFor(count)) return false;
    PlayerSaveDataManager::instance->UpdateGem(std::int64_t{count} * Price, /*add=*/false);
    ReferenceAssets::instance->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
    return true;
}

void ShopCell::Describe(Fields& f) {
    ShopCellBase::Describe(f);
    FIELDS(Price, NameText);
    CALLS(CellOnClick);
}

}  // namespace game
