#pragma once

#include "game/Prelude.h"

namespace game {

// Lets a clip's event set the speed of the model's actions.
class ExtendAnimatorEvent : public Component {
public:
    Ref<Animator> animator;  // none: the one beside it

    void SetActionSpeed(float speed);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
