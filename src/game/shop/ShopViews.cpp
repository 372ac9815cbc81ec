// The shop and the adverts, until they are built.
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/screen/GetStaminaView.h"
#include "game/shop/screen/LevelBundleUnlockPopUpView.h"
#include "game/shop/screen/ShopItemCell.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/wheels/TreasureMonsterLuckyDrawWheelView.h"

namespace game {

REGISTER(ShopViewController);
REGISTER(AdsManager);
REGISTER(AdsCell);
REGISTER(ShopItemCell);
REGISTER(TreasureMonsterLuckyDrawWheelView);

void ShopViewController::OnCreate() { instance = this; }
void ShopViewController::StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>&, int, bool) {
    NotBuilt("ShopViewController.StartDrawingSetUp");
}
void ShopViewController::RemoveHeroShopCell(int) { NotBuilt("ShopViewController.RemoveHeroShopCell"); }
void ShopViewController::UpdateMPCountText() { NotBuilt("ShopViewController.UpdateMPCountText"); }
void ShopViewController::UpdateShopCoinCellPriceText() { NotBuilt("ShopViewController.UpdateShopCoinCellPriceText"); }
void ShopViewController::UpdateShopCellPriceText() { NotBuilt("ShopViewController.UpdateShopCellPriceText"); }
void ShopViewController::UpdateDrawCellTimer() { NotBuilt("ShopViewController.UpdateDrawCellTimer"); }

void AdsManager::OnCreate() { BecomeOnlyInstance(*this); }

// No video is ever ready, so the button stays disabled.
void AdsCell::OnClickHandle(int) { NotBuilt("AdsCell.OnClickHandle"); }
void AdsCell::SceneAllowToClick(bool) { NotBuilt("AdsCell.SceneAllowToClick"); }
void AdsCell::AbilityCellInit() { NotBuilt("AdsCell.AbilityCellInit"); }
void AdsCell::UpdateStaminaText() { NotBuilt("AdsCell.UpdateStaminaText"); }
void AdsCell::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(OnClickHandle);
}

void ShopItemCell::Init() { NotBuilt("ShopItemCell.Init"); }
void TreasureMonsterLuckyDrawWheelView::Init(bool) { NotBuilt("TreasureMonsterLuckyDrawWheelView.Init"); }

void ShopViewController::Init() { NotBuilt("ShopViewController.Init"); }
void ShopViewController::ShopSC(int) { NotBuilt("ShopViewController.ShopSC"); }
void ShopViewController::DisplayGetStaminaView() { NotBuilt("ShopViewController.DisplayGetStaminaView"); }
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

void GetStaminaView::UpdateUI() { NotBuilt("GetStaminaView.UpdateUI"); }

void ShopViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TopGemsPanelCanvas, WorldButtonPanels);
}

}  // namespace game
