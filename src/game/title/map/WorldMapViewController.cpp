#include "game/title/map/WorldMapViewController.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/map/WorldMapActCell.h"
#include "game/title/map/WorldMapInfoViewController.h"
#include "game/title/map/WorldMapLootCardCell.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(WorldMapViewController);

void WorldMapViewController::OnCreate() { instance = this; }

void WorldMapViewController::Init() {
    for (const Ref<WorldMapActCell>& cell : std::exchange(cells, {})) Destroy(cell->object);
    for (const std::shared_ptr<LevelInfoData>& act : MapLevelSetting::instance->levelInfos)
        cells.emplace_back(Instantiate(actCell, WorldMapActCellContainer->object))->Init(act);

    const PlayerSaveData& save = Save();
    GameModeBtnLockObjects.at(MainDifficulty::NIGHTMARE)->SetActive(save.normal_level < MapLevelSetting::NIGHTMARE_UNLOCK_LEVEL);
    GameModeBtnLockObjects.at(MainDifficulty::HELL)->SetActive(save.nightmare_level < MapLevelSetting::HELL_UNLOCK_LEVEL);
    GameModeBtnLockObjects.at(MainDifficulty::WORLD_END)->SetActive(save.hell_level < MapLevelSetting::WORLDEND_UNLOCK_LEVEL);
    currDisplayingGameMode = MapLevelSetting::instance->displayingModeIndex;
    ShowDifficulty();
}

// The buttons' motions run only while the map is open.
void WorldMapViewController::ShowDifficulty() {
    const int before = std::exchange(currDisplayingGameMode, MapLevelSetting::instance->displayingModeIndex);
    for (int difficulty = 0; difficulty < static_cast<int>(GameModeBtnAnims.size()); ++difficulty) {
        ClipPlayer& button = *GameModeBtnAnims[difficulty];
        const bool isChosen = difficulty == currDisplayingGameMode;
        if (isChosen != (difficulty == before) && button.IsActive()) button.Play(GAME_MODE_BTN_ANIM_NAME, isChosen ? 1 : -1);
        else button.Freeze(GAME_MODE_BTN_ANIM_NAME, isChosen ? button.Length(GAME_MODE_BTN_ANIM_NAME) : 0);
        if (isChosen) ViewBGImage->picture = ViewBGSprites.at(difficulty);
    }
    PlayButtonStaminaText->text = TitleViewMenuManager::instance->PlayButtonText->text;
    UpdateMaxLevelCell();
}

void WorldMapViewController::UpdateMaxLevelCell() {
    bool isOpen = true;
    for (const Ref<WorldMapActCell>& cell : cells) {
        isOpen = isOpen && static_cast<int>(cell->data->MainActMaxLevel) >= currDisplayingGameMode;
        cell->object->SetActive(isOpen);
    }
}

void WorldMapViewController::ChangeGameModeExtraHandle() {
    for (const Ref<WorldMapActCell>& cell : cells) {
        cell->UpdateLockState();
        cell->UpdateCurrSelectedObject();
    }
    ShowDifficulty();
    if (WorldMapViewObject->ActiveSelf()) ScrollToShownAct();
}

void WorldMapViewController::ScrollToShownAct() {
    constexpr float CELL_PITCH = 330, FIRST_SHIFT = 230;  // units; they bring an act to the middle
    const int act = MapLevelSetting::instance->landmarkIndex;
    WorldMapViewObject->GetComponent<Rect>()->LayOut();  // a strip that has no length yet springs back
    WorldMapActCellContainer->SetPosition({std::min(FIRST_SHIFT - CELL_PITCH * static_cast<float>(act), 0.f), 0});
}

void WorldMapViewController::DisplayView() {
    WorldMapViewObject->SetActive(true);
    back.Push(this, [this] { HideView(/*topPanelExpand=*/true); });
    TitleViewMenuManager::instance->ShowPlayerIconPanel(false);
    ShowDifficulty();
    ScrollToShownAct();
    UpdateCurrAct(MapLevelSetting::instance->landmarkIndex, /*closeView=*/false);
}

void WorldMapViewController::HideView(bool topPanelExpand) {
    if (!WorldMapViewObject->ActiveSelf() || isClosingView) return;
    WorldMapViewObject->SetActive(false);
    if (topPanelExpand) TitleViewMenuManager::instance->ShowPlayerIconPanel(true);
    back.Pop();
}

void WorldMapViewController::UpdateCurrAct(int index, bool closeView) {
    for (const Ref<WorldMapActCell>& cell : cells) cell->CurrSelectedObject->SetActive(cell->data->levelno == index);
    if (closeView && !isClosingView) StartRoutine(CloseLater());
}

Routine WorldMapViewController::CloseLater() {
    const std::shared_ptr<UIHold> hold = ReferenceAssets::instance->HoldUI(this);
    isClosingView = true;
    co_await Seconds(0.3);
    isClosingView = false;
    HideView(/*topPanelExpand=*/true);
    hold->Release();
}

void WorldMapViewController::ShowGameModeUnlockRequirement(int index) {
    constexpr std::array TERMS{"Msg_NightmareUnlockRequirement", "Msg_HellUnlockRequirement", "Msg_WorldEndUnlockRequirement"};
    if (index >= MainDifficulty::NIGHTMARE && index <= MainDifficulty::WORLD_END)
        ReferenceAssets::instance->DisplayFailureMessage(TERMS[index - 1], /*isSuccess=*/false);
}

void WorldMapViewController::UpdateLanguage() {
    for (const Ref<WorldMapActCell>& cell : cells) cell->UpdateCellText();
}

void WorldMapViewController::DisplayLevelDetailView(int level, bool isDisplayingLoot) {
    OpenPopUp<WorldMapInfoViewController>("WorldMapInfoPopUp", this,
                                          [=](WorldMapInfoViewController& view) { view.Init(level, isDisplayingLoot); });
}

void WorldMapViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(WorldMapViewObject, ViewBGImage, ViewBGSprites, CellBGSprites, WorldMapActCellContainer, actCell, lootCard, GameModeBtnAnims,
           GameModeBtnLockObjects, PlayButtonStaminaText);
    CALLS(DisplayView, HideView, ShowGameModeUnlockRequirement);
}

}  // namespace game
