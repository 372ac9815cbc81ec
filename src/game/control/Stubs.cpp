// What is still to come. These log their name when called.
#include "game/NotBuilt.h"
#include "game/control/groups/HeroGroup.h"

namespace game {

void HeroGroup::ResetFollowingPoints() { NotBuilt("HeroGroup::ResetFollowingPoints"); }
void HeroGroup::GameEndMovingAll(const glm::vec3&) { NotBuilt("HeroGroup::GameEndMovingAll"); }

}  // namespace game
