#include "game/events/leaderboards/Waiting.h"

#include "game/shell/screens/ReferenceAssets.h"

namespace game {

Waiting::Waiting(const Ref<Entity>& owner) : hold(ReferenceAssets::instance->HoldUI(owner, ReferenceAssets::Cover::Waiting)) {}

}  // namespace game
