/*
 * Runs a prize wheel on which each spin costs coins. Init stores price and bag before the base
 * class fills the wheel; a draw then checks the coins, takes the price and hands over to the base
 * class's drawing. When the spin is over, the buttons return and the price is coloured anew.
 */
#include "game/shop/wheels/ShopLuckyBagDrawViewController.h"

#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/cells/ShopCellBase.h"

namespace game {

REGISTER(ShopLuckyBagDrawViewController);

void ShopLuckyBagDrawViewController::Init(int _price, const std::shared_ptr<LuckyDrawBag>& _bag) {
    price = _price;
    bag = _bag;
    PriceText->text = PlayerSaveDataManager::LongToShortString(price);
    UpdatePriceColor();
    // The base Init reads bag, so this can't move above the assignment.
    Init();
    // Only a bag with "Epic" in its key gets the colours below; anything needed by all wheels
    // belongs above this line.
    if (bag->key.find("Epic") == std::string::npos) return;
    WheelBaseImage->color = glm::vec4(1);
    WheelGlowImage->color = {0.94f, 0.53f, 1, 1};
}

void ShopLuckyBagDrawViewController::UpdatePriceColor() { ShopCellBase::ColorPrice(PriceText, Save().iap_coin >= price); }

void ShopLuckyBagDrawViewController::DrawButtonOnClick() {
    if (Save().iap_coin >= price) StartDrawing();
    else ReferenceAssets::instance->DisplayFailureMessage("Msg_CoinNotEnough", /*isSuccess=*/false);
}

// The balance is shown before the prize is in it.
bool ShopLuckyBagDrawViewController::StartDrawing() {
    PlayerSaveDataManager::instance->UpdateCoin(price, /*add=*/false);
    ShowBalance(LuckyDrawBagContent::RewardType::Coin);
    if (LuckyBagDrawWheelView::StartDrawing()) return true;
    // Nothing was drawn, so the price goes back and the text follows.
    PlayerSaveDataManager::instance->UpdateCoin(price);
    ShowBalance(LuckyDrawBagContent::RewardType::Coin);
    return false;
}

void ShopLuckyBagDrawViewController::OnRotateAnimationComplete() {
    LuckyBagDrawWheelView::OnRotateAnimationComplete();
    // Both the price paid and a coin prize may have changed what the player can afford.
    UpdatePriceColor();
}

void ShopLuckyBagDrawViewController::Describe(Fields& f) {
    LuckyBagDrawWheelView::Describe(f);
    FIELDS(WheelBaseImage, WheelGlowImage, PriceText);
}

}  // namespace game
