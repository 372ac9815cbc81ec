// The shop and the adverts, until they are built.
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/adverts/AdsManager.h"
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

}  // namespace game
