#pragma once

#include "game/Prelude.h"

namespace game {

class CharactorAction;

// Something that flies from an action to its targets.
class Projectile : public Component {
public:
    Ref<CharactorAction> action;  // that sent it
    float repelForceRate = 0;
    float forwardVectorRatio = 0;      // share of its own direction in the push
    glm::vec3 forwardVector{0, 0, 1};  // where it flies

    void Describe(Fields& f) override;
};

}  // namespace game
