#pragma once

#include "game/Prelude.h"

namespace game {

// Takes the action events of a model that is only on show, and does nothing.
class DisplayModel : public Component {
public:
    void Cast(int) {}
    void SetMoveEnable(int) {}
    void ForceStopDashing() {}

    void Describe(Fields& f) override;
};

}  // namespace game
