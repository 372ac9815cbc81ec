#pragma once

#include "game/Prelude.h"

namespace game {

// Lies along its parent's lower edge, and makes all in it smaller where the screen is too short for it.
class ShrinkToFit : public Component {
public:
    float height = 0;     // units that it needs at full size
    float freeAbove = 0;  // units of its parent that it keeps out of

    void OnLateUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
