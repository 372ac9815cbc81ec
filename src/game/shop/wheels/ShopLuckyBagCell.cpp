#include "game/shop/wheels/ShopLuckyBagCell.h"

#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/wheels/LuckyDrawBag.h"

namespace game {

REGISTER(ShopLuckyBagCell);

void ShopLuckyBagCell::Init() {
    PriceText->text = PlayerSaveDataManager::LongToShortString(Price);
    UpdatePriceColor();
}

void ShopLuckyBagCell::UpdatePriceColor() { ColorPrice(PriceText, Save().iap_coin >= Price); }

void ShopLuckyBagCell::CellOnClick() {
    if (Save().iap_coin >= Price) ShopViewController::instance->LuckyDrawBagSetUp(bag, Price);
    else ReferenceAssets::instance->DisplayFailureMessage("Msg_CoinNotEnough", /*isSuccess=*/false);
}

void ShopLuckyBagCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(bag);
}

}  // namespace game
