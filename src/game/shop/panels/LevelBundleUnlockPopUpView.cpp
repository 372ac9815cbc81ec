#include "game/shop/panels/LevelBundleUnlockPopUpView.h"

#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(LevelBundleUnlockPopUpView);

void LevelBundleUnlockPopUpView::Init() {
    isTitlePopUpEvent = true;
    PopUpViewBase::Init();
    const auto key = static_cast<ProductKey>(PlayerSaveDataManager::instance->showLevelBundlePopUp);
    const Ref<ShopItemCell> cell = ShopViewController::instance->shopIAPCells.Get(key);
    if (!cell) return;
    const Ref<Rect> picture = Instantiate(cell->ProductImage, imageContainer)->rect;
    picture->SetAnchor("fill");
    picture->SetMargin(glm::vec4(0));
}

void LevelBundleUnlockPopUpView::GoToShop() {
    ShopViewController::instance->ShopSC(ShopViewController::LEVEL_BUNDLES);
    ClosePopUp();
}

void LevelBundleUnlockPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(imageContainer);
    CALLS(GoToShop);
}

}  // namespace game
