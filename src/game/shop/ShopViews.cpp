// The shop and the adverts, until they are built.
#include "game/NotBuilt.h"
#include "game/SingleInstance.h"
#include "game/shop/AdsManager.h"
#include "game/shop/ShopViewController.h"

namespace game {

static const ComponentType& shop = ComponentType::Register<ShopViewController>("ShopViewController");
static const ComponentType& adverts = ComponentType::Register<AdsManager>("AdsManager");

void ShopViewController::OnCreate() { instance = this; }
void ShopViewController::StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>&, int, bool) { NotBuilt("ShopViewController.StartDrawingSetUp"); }
void ShopViewController::RemoveHeroShopCell(int) { NotBuilt("ShopViewController.RemoveHeroShopCell"); }
void ShopViewController::UpdateMPCountText() { NotBuilt("ShopViewController.UpdateMPCountText"); }
void ShopViewController::UpdateShopCoinCellPriceText() { NotBuilt("ShopViewController.UpdateShopCoinCellPriceText"); }
void ShopViewController::UpdateShopCellPriceText() { NotBuilt("ShopViewController.UpdateShopCellPriceText"); }
void ShopViewController::UpdateDrawCellTimer() { NotBuilt("ShopViewController.UpdateDrawCellTimer"); }

void AdsManager::OnCreate() { BecomeOnlyInstance(*this); }

} // namespace game
