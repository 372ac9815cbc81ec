#include "game/data/rewards/RewardNews.h"

#include "game/Prelude.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

void RewardNews::RunPopUpActions() {
    std::vector<std::function<void()>> actions = std::exchange(popUpActions, {});
    if (actions.empty()) return;
    World::Try("A new reward", actions.front());
    actions.erase(actions.begin());
    SceneController::instance->AddQueueAction(std::move(actions));
}

}  // namespace game
