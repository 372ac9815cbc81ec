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

    float speed = 0;
    float ySpeed = 0;
    int bounceTime = 0;
    float bounceAttackRate = 0;
    float SPChargeRate = 0;

    virtual void Init(const Ref<CharactorAction>& action);
    void Describe(Fields& f) override;
};

}  // namespace game
