// Until the units' actions are built.
#include "game/NotBuilt.h"
#include "game/actions/ActionSituation.h"

namespace game {

__attribute__((weak)) bool ActionSituation::CheckFulfillCondition(float) const {
    NotBuilt("ActionSituation.CheckFulfillCondition");
    return false;
}
__attribute__((weak)) void ActionSituation::Describe(Fields&) { NotBuilt("ActionSituation.Describe"); }

} // namespace game
