#include "game/cloud/BackEntry.h"

#include "game/shell/SceneController.h"

namespace game {

void BackEntry::Push(const Ref<Entity>& owner, std::function<void()> close) {
    if (SceneController::instance) token = SceneController::instance->AddBackAction(owner, std::move(close));
}

void BackEntry::Pop() {
    if (token != 0 && SceneController::instance) SceneController::instance->BackActionStackRemove(token);
    token = 0;
}

} // namespace game
