#include "game/cloud/screens/LoadingScreenController.h"

#include "engine/views/widgets/Text.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(LoadingScreenController);

void LoadingScreenController::OnCreate() {
    instance = this;
    if (messageText) messageText->text = GameManager::instance->GetLoadingMessage();
    StartRoutine(UploadTraceWhenSlow());
}

Routine LoadingScreenController::UploadTraceWhenSlow() {
    co_await RealSeconds(10);
    DebugLogDisplayer::instance->UpdateLog("LoadingScene/", /*hide=*/true, /*completePath=*/false);
}

void LoadingScreenController::UnloadLoadingScreen() {
    StopAllRoutines();
    GameManager::instance->currTips = GameManager::DRAW_TIP;
    instance = nullptr;  // once is enough
    if (const Scene* scene = object->GetScene()) Scene::Unload(scene->name);
}

void LoadingScreenController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(messageText);
}

}  // namespace game
