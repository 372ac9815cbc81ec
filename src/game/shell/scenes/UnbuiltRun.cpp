#include "game/shell/scenes/UnbuiltRun.h"

#include "game/NotBuilt.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(UnbuiltRun);

void UnbuiltRun::OnStart() {
    NotBuilt("InGameScene");
    SceneController::instance->HideLoadingScreen();
}

void UnbuiltRun::GoOn() {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (save.t_tutorialPhase == 0) {
        save.t_tutorialPhase = 1;
        SaveChanged(save.t_tutorialPhase);
    }
    GameManager::instance->BackToTitle(false);
}

void UnbuiltRun::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(GoOn);
}

}  // namespace game
