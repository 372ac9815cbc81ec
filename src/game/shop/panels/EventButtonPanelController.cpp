#include "game/shop/panels/EventButtonPanelController.h"

#include "engine/drawing/Screen.h"
#include "engine/views/Views.h"
#include "game/shop/panels/EventButtons.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelDungeonCell.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(EventButtonPanelController);

void EventButtonPanelController::Init(const std::string& eventKey, float buttonsY) {
    Init();
    cachedEventKey = eventKey;
    DungeonButton->interactable = !TitleViewMenuManager::instance->SpecialLevelButtonBlock->ActiveSelf();
    if (ButtonContainer) {
        ButtonContainer->SetPivot({0, buttonsY / Screen::Height()});  // beside a low button it reaches up, not off the screen
        ButtonContainer->object->SetPosition({ButtonContainer->object->Position().x, buttonsY, 0});
    }
    for (const Ref<Group>& group : buttonCanvasGroups) group->alpha = 0;
}

void EventButtonPanelController::DungeonButtonOnClick() {
    if (!ShowSpecialLevels()) return;
    SpecialLevelViewController& levels = *SpecialLevelViewController::instance;
    if (const Ref<SpecialLevelDungeonCell> cell = levels.dungeonCells.Get(cachedEventKey)) levels.DungeonCellOnClick(cell);
    HidePanel();
}

void EventButtonPanelController::BossLoopDungeonButtonOnClick() {
    BossLoopButton::ShowBossLoop(cachedEventKey);
    HidePanel();
}

void EventButtonPanelController::ShopButtonOnClick() {
    ShopViewController::instance->ShopSC(ShopViewController::BUNDLES);
    HidePanel();
}

void EventButtonPanelController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(ButtonContainer, DungeonButton, buttonCanvasGroups);
    CALLS(DungeonButtonOnClick, BossLoopDungeonButtonOnClick, ShopButtonOnClick, HidePanel);
}

}  // namespace game
