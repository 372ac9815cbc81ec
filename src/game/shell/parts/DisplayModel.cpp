#include "game/shell/parts/DisplayModel.h"

namespace game {

REGISTER(DisplayModel);

void DisplayModel::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(Cast, SetMoveEnable, ForceStopDashing);
}

}  // namespace game
