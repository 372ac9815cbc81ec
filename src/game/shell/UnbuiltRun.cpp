#include "game/shell/UnbuiltRun.h"

#include "game/NotBuilt.h"
#include "game/cloud/FirebaseLoginManager.h"
#include "game/data/PlayerSaveData.h"
#include "game/data/PlayerSaveDataManager.h"
#include "game/shell/GameManager.h"
#include "game/shell/SceneController.h"

namespace game {

static const ComponentType& type = ComponentType::Register<UnbuiltRun>("UnbuiltRun");

void UnbuiltRun::OnStart() {
    NotBuilt("InGameScene");
    SceneController::instance->HideLoadingScreen();
}

void UnbuiltRun::GoOn() {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (save.t_tutorialPhase == 0) {
        save.t_tutorialPhase = 1;
        FirebaseLoginManager::SaveData("/t_tutorialPhase", save.t_tutorialPhase);
        PlayerSaveDataManager::instance->SaveData();
    }
    GameManager::instance->BackToTitle(false);
}

void UnbuiltRun::Describe(Fields& f) {
    Component::Describe(f);
    f.Call("GoOn", &UnbuiltRun::GoOn);
}

} // namespace game
