#include "game/events/leaderboards/Waiting.h"

#include "game/shell/screens/ReferenceAssets.h"

namespace game {

Waiting::Waiting(const Ref<Entity>& owner) : hold(ReferenceAssets::instance->HoldUI(owner)), block(ReferenceAssets::instance->IAPUIBlock) {
    block->SetActive(true);
}

Waiting::~Waiting() {
    if (block) block->SetActive(false);
}

}  // namespace game
