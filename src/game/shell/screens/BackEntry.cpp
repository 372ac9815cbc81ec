#include "game/shell/screens/BackEntry.h"

#include "game/shell/scenes/SceneController.h"

namespace game {

void BackEntry::Push(const Ref<Entity>& owner, std::function<void()> close) {
    Pop();
    token = SceneController::instance->AddBackAction(owner, std::move(close));
}

void BackEntry::Pop() {
    const int popped = std::exchange(token, 0);  // first: what opens next may push this one again
    if (popped != 0 && SceneController::instance) SceneController::instance->BackActionStackRemove(popped);
}

}  // namespace game
