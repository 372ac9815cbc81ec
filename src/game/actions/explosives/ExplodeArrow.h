#pragma once

#include "game/Prelude.h"

namespace game {

// On a bullet that hurts several times when it explodes.
class ExplodeArrow : public Component {
public:
    int DamageCount = 1;

    void Describe(Fields& f) override;
};

}  // namespace game
