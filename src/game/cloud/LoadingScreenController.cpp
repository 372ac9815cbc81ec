#include "game/cloud/LoadingScreenController.h"

#include "engine/views/Text.h"
#include "game/shell/DebugLogDisplayer.h"
#include "game/shell/GameManager.h"
#include "game/shell/SceneController.h"

namespace game {

static const ComponentType& type = ComponentType::Register<LoadingScreenController>("LoadingScreenController");

void LoadingScreenController::OnCreate() {
    instance = this;
    if (GameManager::instance && messageText) messageText->text = GameManager::instance->GetLoadingMessage();
    StartRoutine(UploadTraceWhenSlow());
}

Routine LoadingScreenController::UploadTraceWhenSlow() {
    co_await RealSeconds(10);
    if (DebugLogDisplayer::instance) DebugLogDisplayer::instance->UpdateLog("LoadingScene/", true, false);
}

void LoadingScreenController::UnloadLoadingScreen() {
    StopAllRoutines();
    if (GameManager::instance) GameManager::instance->currTips = GameManager::DRAW_TIP;
    instance = nullptr;         // once is enough
    if (const Scene* scene = object->GetScene()) Scene::Unload(scene->name);
}

void LoadingScreenController::Describe(Fields& f) {
    Component::Describe(f);
    f("messageText", messageText);
}

} // namespace game
