// The shop and the adverts, until they are built.
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/screen/LevelBundleUnlockPopUpView.h"
#include "game/shop/screen/ShopDrawCell.h"
#include "game/shop/screen/ShopItemCell.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/EventMPStoreView.h"
#include "game/shop/wheels/TreasureMonsterLuckyDrawWheelView.h"

namespace game {

REGISTER(ShopViewController);
REGISTER(ShopItemCell);
REGISTER(TreasureMonsterLuckyDrawWheelView);

void ShopViewController::OnCreate() { instance = this; }
void ShopViewController::StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFreeDraw) {
    NewLuckyDrawUIController::Open(pool, count, isFreeDraw);
}
bool ShopViewController::CheckRedeemPickUpByDrawCount(const std::string&, int) {
    NotBuilt("ShopViewController.CheckRedeemPickUpByDrawCount");
    return false;
}
void ShopViewController::RemoveHeroShopCell(int) { NotBuilt("ShopViewController.RemoveHeroShopCell"); }
void ShopViewController::UpdateMPCountText() { NotBuilt("ShopViewController.UpdateMPCountText"); }
void ShopViewController::UpdateShopCoinCellPriceText() { NotBuilt("ShopViewController.UpdateShopCoinCellPriceText"); }
void ShopViewController::UpdateShopCellPriceText() { NotBuilt("ShopViewController.UpdateShopCellPriceText"); }
void ShopViewController::UpdateDrawCellTimer() { NotBuilt("ShopViewController.UpdateDrawCellTimer"); }

void ShopItemCell::Init() { NotBuilt("ShopItemCell.Init"); }
void TreasureMonsterLuckyDrawWheelView::Init(bool) { NotBuilt("TreasureMonsterLuckyDrawWheelView.Init"); }

void ShopViewController::Init() { NotBuilt("ShopViewController.Init"); }
void ShopViewController::ShopSC(int) { NotBuilt("ShopViewController.ShopSC"); }
void ShopViewController::DisplayGetStaminaView() { GetStaminaView::Show(); }
void ShopViewController::DisplayGemsNotEnoughPopUp() { NotBuilt("ShopViewController.DisplayGemsNotEnoughPopUp"); }
void ShopViewController::UpdatePeriodPassCellRemainDay() { NotBuilt("ShopViewController.UpdatePeriodPassCellRemainDay"); }
void ShopViewController::UpdateCellLanguage() { NotBuilt("ShopViewController.UpdateCellLanguage"); }
void ShopViewController::UpdateSkipAdsText() { NotBuilt("ShopViewController.UpdateSkipAdsText"); }

std::string ShopViewController::SecondToDateString(int s, bool shortForm) {
    constexpr std::pair<int, const char*> UNITS[] = {{86400, "Time_D"}, {3600, "Time_H"}, {60, "Time_M"}, {1, "Time_S"}};
    const auto in = [&](int seconds, std::size_t unit) {
        return ToText(seconds / UNITS[unit].first) + Translations::Get(UNITS[unit].second);
    };
    for (std::size_t unit = 0; unit + 1 < std::size(UNITS); ++unit)
        if (s >= UNITS[unit].first) return in(s, unit) + (shortForm ? "" : in(s % UNITS[unit].first, unit + 1));
    return in(s, std::size(UNITS) - 1);
}

REGISTER(LevelBundleUnlockPopUpView);

void LevelBundleUnlockPopUpView::Init() {
    NotBuilt("LevelBundleUnlockPopUpView.Init");
    isTitlePopUpEvent = true;
    PopUpViewBase::Init();
}

void ShopViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BundleDrawPools, TopGemsPanelCanvas, WorldButtonPanels);
}
void ShopViewController::SetUpEventUI(bool, const std::shared_ptr<LimitEventBase>&, int) { NotBuilt("ShopViewController.SetUpEventUI"); }
void ShopViewController::SetMPStore(const std::shared_ptr<MPStoreData>&) { NotBuilt("ShopViewController.SetMPStore"); }
void ShopViewController::SetUpPickUp(bool) { NotBuilt("ShopViewController.SetUpPickUp"); }
void ShopDrawCell::FreeChestDraw() { NotBuilt("ShopDrawCell.FreeChestDraw"); }
void EventMPStoreView::SetEventEnded(const LimitEvent&, bool) { NotBuilt("EventMPStoreView.SetEventEnded"); }
void TreasureMonsterLuckyDrawWheelView::SpinSubWheel() { NotBuilt("TreasureMonsterLuckyDrawWheelView.SpinSubWheel"); }

}  // namespace game
