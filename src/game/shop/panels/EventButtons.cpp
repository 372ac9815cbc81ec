#include "game/shop/panels/EventButtons.h"

#include "engine/views/Views.h"
#include "game/shell/screens/Open.h"
#include "game/shop/panels/EventButtonPanelController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/special/SpecialLevelDungeonCell.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(OpenPanelButton);
REGISTER(BossLoopButton);

bool ShowSpecialLevels() {
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    const bool isLocked = title.SpecialLevelButtonBlock->ActiveSelf();
    if (isLocked) title.SpecialLevelBlockOnClick();
    else title.DisplayMenuView(TitleViewMenuManager::SPECIAL_TAB);
    return !isLocked;
}

void OpenPanelButton::OpenPanel() {
    const float y = GetComponent<Rect>()->ScreenBox().min.y;
    OpenPopUp<EventButtonPanelController>(selfKey + "_Panel", this,
                                          [this, y](EventButtonPanelController& panel) { panel.Init(selfKey, y); });
}

void OpenPanelButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CountDownText);
    CALLS(OpenPanel);
}

void BossLoopButton::ShowBossLoop(const std::string& key) {
    if (!ShowSpecialLevels()) return;
    SpecialLevelViewController& levels = *SpecialLevelViewController::instance;
    if (const Ref<SpecialLevelDungeonCell> cell = levels.dungeonCells.Get(key)) levels.BossLoopParentCellOnClick(cell, key);
}

void BossLoopButton::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(BossLoopDungeonButtonOnClick);
}

}  // namespace game
