// The five pages and the bar that chooses between them.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/motion/Ease.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/map/WorldMapViewController.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

bool TitleViewMenuManager::IsExpeditionViewOpen() {
    return ExpeditionViewController::instance && ExpeditionViewController::instance->View->Active();
}

void TitleViewMenuManager::DisplayMenuView(int index) {
    if (index < 0 || index >= TAB_COUNT) return;
    Log::Info("DisplayMenuView index: " + ToText(index));
    Log::Info("DisplayMenuView lastViewIndex: " + ToText(lastViewIndex));
    if (index == lastViewIndex) {
        if (index == WORLD_TAB && IsExpeditionViewOpen()) ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/true);
        return;
    }
    StopRoutine(heroViewHide);
    HeroViewCanvas->GetComponent<Group>()->input = true;
    ShowOnlyPage(index);
    ShowBackdrop(index);
    AudioManager::instance->PlayMusic(index == SHOP_TAB ? "Shop" : "Music");

    // Whatever a page does, the bar and the back key follow the page that is seen.
    World::Try(object, [&] { EnterTab(index); });
    World::Try(object, [&] { LeaveTab(lastViewIndex, index); });
    ShowPlayerIconPanel(index == WORLD_TAB && !heroViewHide);  // which LeaveTab may have started
    if (IsExpeditionViewOpen()) ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/false);
    SetUpBottomBar(index);
    if (landmarkViewController) landmarkViewController->SetUpTitleViewHero();
    if (!templateLoad && !AreTemplatesLoaded()) templateLoad = StartRoutine(LoadTemplatesAgain());
    if (index == HERO_TAB && EquipmentViewController::instance->currPageIndex == EquipmentViewController::FUSE_PAGE)
        EquipmentViewController::instance->fusePageBack.Push(EquipmentViewController::instance, [] {
            EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::EQUIP_PAGE);
        });
}

void TitleViewMenuManager::ShowBackdrop(int tab) {
    if (landmarkViewController) landmarkViewController->SetShown(tab == HERO_TAB || tab == WORLD_TAB || RaidBossViewController::instance);
}

void TitleViewMenuManager::ShowOnlyPage(int index) {
    const std::array pages{HeroViewCanvas, PartyViewCanvas, WorldViewCanvas, ShopViewCanvas, SpecialLevelViewCanvas};
    for (int tab = 0; tab < TAB_COUNT; ++tab) pages[tab]->SetEnabled(tab == index);
}

void TitleViewMenuManager::EnterTab(int index) {
    if (index == PARTY_TAB) return PartyViewController::instance->Reload(/*showDetail=*/false);
    if (index == HERO_TAB) {
        HeroViewController::instance->Reload(/*currPage=*/false);
        HeroViewController::instance->ZoomToHero(true);
        HeroViewController::instance->HeroViewMoveOut(false);
    }
    if (index == WORLD_TAB) SetUpRequiredStamina();
    if (index == SPECIAL_TAB) {
        MapLevelSetting::instance->LoadMissingDungeons();
        SpecialLevelViewController::instance->ShowDescendedLevels();
    }
    if (index == WORLD_TAB || index == SHOP_TAB) ShopViewController::instance->LoadMissingPieces();
    PartyViewController::instance->UnloadDetailView();
    if (index == HERO_TAB) EquipmentViewController::instance->Init(/*init=*/false);
}

void TitleViewMenuManager::LeaveTab(int index, int next) {
    switch (index) {
        case HERO_TAB:
            HeroViewController::instance->ZoomToHero(false);
            HeroViewController::instance->CloseCameraBooth();
            EquipmentViewController::instance->fusePageBack.Pop();
            if (next == WORLD_TAB) heroViewHide = StartRoutine(HideHeroViewLater());
            if (const Ref<Hero> hero = PartyManager::instance->SpawnedHero) Tween::TurnLocal(hero->object, glm::vec3(0), 0.5f);
            break;
        case PARTY_TAB:
            PartyViewController::instance->HideSortingOptions();
            PartyViewController::instance->OnClickMinionUpgradeItemInfo(/*show=*/false);
            PartyViewController::instance->OnClickEpicMinionUpgradeItemInfo(/*show=*/false);
            break;
        case WORLD_TAB: WorldMapViewController::instance->HideView(/*topPanelExpand=*/false); break;
        case SPECIAL_TAB: SpecialLevelViewController::instance->BackToDungeonView(/*forceImmediately=*/true); break;
        default: break;
    }
}

// The hero's page stays while its panels move out. A quick tap is meant for the world, and must not choose another hero.
Routine TitleViewMenuManager::HideHeroViewLater() {
    ShowOnlyPage(HERO_TAB);
    HeroViewCanvas->GetComponent<Group>()->input = false;
    HeroViewController::instance->isCamMode = false;
    HeroViewController::instance->HeroViewMoveOut(true);
    co_await Seconds(0.43);
    ShowOnlyPage(WORLD_TAB);
    ShowPlayerIconPanel(true);  // not before: it would lie over them
}

// --- The bar ---

void TitleViewMenuManager::SetUpBottomBar(int index) {
    constexpr glm::vec2 TAB_SIZE{190, 190}, SELECTED_TAB_SIZE{290, 190};
    constexpr float RESIZE = 0.2f;  // seconds
    for (int tab = 0; tab < TAB_COUNT; ++tab) {
        const bool selected = tab == index;
        const Ref<Object> button = BottomButtonImages.at(tab)->object;
        const Ref<Object> icon = button->Child("icon");
        TintTab(tab, selected);
        if (selected) button->SetSiblingIndex(TAB_COUNT - 1);
        Tween::KillAll(button);
        Tween::KillAll(icon);
        Tween::Size(button, selected ? SELECTED_TAB_SIZE : TAB_SIZE, RESIZE);
        Tween::Scale(icon, selected ? 1.4f : 1, RESIZE).Ease(Ease::OutBack);
    }
    if (index == WORLD_TAB) tabBack.Pop();
    else if (lastViewIndex == WORLD_TAB) tabBack.Push(this, [this] { DisplayMenuView(WORLD_TAB); });
    lastViewIndex = index;
}

void TitleViewMenuManager::TintTab(int index, bool selected) {
    const int variant = index == SPECIAL_TAB ? MapLevelSetting::instance->specialDungeonButtonIndex : 0;
    BottomButtonImages.at(index)->color = (selected ? SelectedBottomIconColors : BottomIconColors).at(variant);
}

void TitleViewMenuManager::UpdateSpecialDungeonButtonIcon() {
    ShowOnly(SpecialLevelButtonIconObjs, MapLevelSetting::instance->specialDungeonButtonIndex);
    TintTab(SPECIAL_TAB, lastViewIndex == SPECIAL_TAB);
}

void TitleViewMenuManager::SpecialLevelBlockOnClick() {
    ReferenceAssets::instance->DisplayFailureMessage("Msg_SpecialLevelBlock", /*isSuccess=*/false);
}

}  // namespace game
