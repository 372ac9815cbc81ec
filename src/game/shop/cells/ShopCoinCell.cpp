#include "game/shop/cells/ShopCoinCell.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/confirm/ConfirmToBuyController.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(ShopCoinCell);

void ShopCoinCell::Init() {
    ShopCell::Init();
    UpdateBoughtCount(/*updateRemainTime=*/true);
    inited = true;
}

void ShopCoinCell::UpdatePriceColor() {
    ShopCell::UpdatePriceColor();
    SetUpCoinValue();
}

void ShopCoinCell::SetUpCoinValue() {
    constexpr std::array BAND_ENDS{48, 78, 93};  // player levels, from 0
    Value = Values.at(std::ranges::count_if(BAND_ENDS, [](int end) { return Save().pl_playerLevel > end; }));
    ValueText->text = PlayerSaveDataManager::LongToShortString(Value);
}

std::string ShopCoinCell::GetCoinPurchaseKey() const { return RecordKey + "@" + FirebaseUtility::GetDateTime().Format("yyyy-MM-dd"); }

void ShopCoinCell::UpdateBoughtCount(bool updateRemainTime) {
    if (LimitCount <= 0) return;
    boughtCount = static_cast<int>(std::ranges::count(Save().iap_boughtLimitSale_byGems, GetCoinPurchaseKey()));
    ShowSoldOut(boughtCount >= LimitCount);
    if (updateRemainTime) remainSecond = SecondsToRefresh(refreshType);
}

void ShopCoinCell::UpdateRefreshTimer(double deltatime) {
    if (!inited || !TimerText || LimitCount <= 0) return;
    if (remainSecond > 0) ShopViewController::ShowTimeLeft(TimerText, remainSecond);
    else UpdateBoughtCount(/*updateRemainTime=*/true);
    remainSecond -= deltatime;
}

void ShopCoinCell::CellOnClick() {
    if (!HasGemsFor(1)) return;
    UpdateBoughtCount(/*updateRemainTime=*/false);
    if (LimitCount <= 0 || boughtCount < LimitCount) ShopCell::CellOnClick();
    else ReferenceAssets::instance->DisplayFailureMessage("Shop_BundleBought", /*isSuccess=*/false);
}

void ShopCoinCell::Buy(int) {
    if (!PayGems(1)) return;
    Save().iap_boughtLimitSale_byGems.push_back(GetCoinPurchaseKey());
    SaveChanged(Save().iap_boughtLimitSale_byGems);
    PlayerSaveDataManager::instance->UpdateCoin(Value);
    const std::string item = ReplaceAll(ValueText->text, ".", "．");  // analytics refuses the plain full stop
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::SpendCurrency, {"Coin", Value, "Shop", item});
    UpdateBoughtCount(/*updateRemainTime=*/false);
}

void ShopCoinCell::Explain(ConfirmToBuyController& box) { box.ShowAmount(CellImage->picture, ValueText->text); }

void ShopCoinCell::Describe(Fields& f) {
    ShopCell::Describe(f);
    FIELDS(CellImage, ValueText, TimerText, LimitCount, RecordKey, Values, refreshType);
}

}  // namespace game
