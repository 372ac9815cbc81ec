// The three pages, and jumps to their sections.
#include "game/shop/screen/ShopViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/bundles/BundleSaleContainer.h"
#include "game/shop/bundles/PeriodPassCell.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void ShopViewController::ShopSC(int index) { OpenAt(index < 0 ? BUNDLE_PAGE : MAIN_PAGE, sections.Get(index)); }

void ShopViewController::ShowHeroSale(int id) {
    for (const Ref<BundleSaleContainer>& container : bundleSaleContainers)
        if (container && container->TurnToHero(id)) return OpenAt(BUNDLE_PAGE, container->object);
    ShopSC(HERO_BUNDLES);
}

void ShopViewController::OpenAt(Page page, const Ref<Object>& place) {
    constexpr float GLIDE = 0.5f;  // seconds
    HideGemsNotEnoughPopUp();
    SwitchPage(page);

    // Sections move as bundles and pools come and go, so their places are measured.
    const Ref<Rect> content = PanelScrollRectContents.at(page);
    const Ref<ScrollView> view = content->GetComponentInParent<ScrollView>();
    view->rect->LayOut();
    const float depth = place && place->Active() ? content->ScreenBox().max.y - place->GetComponent<Rect>()->ScreenBox().max.y : 0;
    const glm::vec2 target(0, std::clamp(depth, 0.f, std::max(content->Size().y - view->rect->Size().y, 0.f)));

    view->Stop();
    scrolling.Kill();
    if (TitleViewMenuManager::instance->ShopViewCanvas->Enabled()) {
        scrolling = Tween::MoveAnchored(content, target, GLIDE);
    } else {
        TitleViewMenuManager::instance->DisplayMenuView(TitleViewMenuManager::SHOP_TAB);
        content->SetPosition(target);
    }
}

void ShopViewController::SwitchPage(int nextPageIndex) {
    if (!pageSwitch && nextPageIndex != currentShopPage) pageSwitch = StartRoutine(SwitchPageIEnumerator(nextPageIndex));
}

Routine ShopViewController::SwitchPageIEnumerator(int next) {
    constexpr const char *LEFT = "ShopTitle_SwitchPageLeft", *RIGHT = "ShopTitle_SwitchPageRight";
    const auto hold = ReferenceAssets::instance->HoldUI(this);
    ShopTopTitleButtonsContainer->Child(currentShopPage)->GetComponent<ClipPlayer>()->PlayBackwards("ShopTitle_SwitchButton");
    ShopTopTitleButtonsContainer->Child(next)->GetComponent<ClipPlayer>()->Play("ShopTitle_SwitchButton");

    if (next == BUNDLE_PAGE) ShowFilms(true);
    const Ref<Object> leaving = PanelScrollRectContents.at(currentShopPage)->object->Parent();
    const Ref<Object> coming = PanelScrollRectContents.at(next)->object->Parent();
    leaving->GetComponent<Group>()->input = false;
    leaving->GetComponent<ClipPlayer>()->PlayBackwards(next < currentShopPage ? RIGHT : LEFT);
    coming->GetComponent<ClipPlayer>()->Play(next < currentShopPage ? LEFT : RIGHT);
    co_await Seconds(0.35);
    currentShopPage = next;
    if (next != BUNDLE_PAGE) ShowFilms(false);
    coming->GetComponent<Group>()->input = true;
    pageSwitch = {};
}

void ShopViewController::ShowFilms(bool isDisplay) {
    for (const Ref<BundleSaleContainer>& container : bundleSaleContainers)
        if (container) container->UpdateCellsVideoDisplay(isDisplay);
}

void ShopViewController::OfferFirstPass() {
    ShopSC(PASSES);
    StartRoutine(PressFirstPass());
}

Routine ShopViewController::PressFirstPass() {
    co_await Seconds(0.15);
    const Ref<PeriodPassCell> pass = periodPassCells.at(0);
    if (!pass->isDisplaying) co_return;  // the store isn't ready, as the page says
    periodPassCellsContainer->Refill();
    pass->GetComponent<ClipPlayer>()->Play("ShopCellOnRelease");
    pass->Purchase();
}

}  // namespace game
