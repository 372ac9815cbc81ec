#pragma once

#include "game/Prelude.h"

namespace game {

// Takes the place of another object whenever it is switched on.
class SpawnOnTargetPos : public Component {
public:
    Ref<Object> targetTransform;

    void OnEnable() override;
    void Describe(Fields& f) override;
};

}  // namespace game
