// The shop and the adverts, until they are built.
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(ShopViewController);
REGISTER(AdsManager);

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

}  // namespace game
