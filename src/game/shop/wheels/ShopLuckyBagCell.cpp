/*
 * Offers a wheel in the shop for coins. A click passes the bag and its price on to the shop's
 * controller if the player can pay, and shows a failure message if not.
 */
#include "game/shop/wheels/ShopLuckyBagCell.h"

#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/wheels/LuckyDrawBag.h"

namespace game {

REGISTER(ShopLuckyBagCell);

std::int64_t ShopLuckyBagCell::Balance() const { return Save().iap_coin; }

std::string ShopLuckyBagCell::Written(std::int64_t price) const { return PlayerSaveDataManager::LongToShortString(price); }

void ShopLuckyBagCell::CellOnClick() {
    // The cell itself takes no coins; the same price goes along for the wheel.
    if (CheckEnoughCurrency(Price)) ShopViewController::instance->LuckyDrawBagSetUp(bag, Price);
    else ReferenceAssets::instance->DisplayFailureMessage("Msg_CoinNotEnough", /*isSuccess=*/false);
}

void ShopLuckyBagCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(bag);
}

}  // namespace game
