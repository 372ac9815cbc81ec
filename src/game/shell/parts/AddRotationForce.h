#pragma once

#include "game/Prelude.h"

namespace game {

// Sets a body spinning when an event asks for it.
class AddRotationForce : public Component {
public:
    Ref<Body> _rigidbody;  // none: the one beside it
    glm::vec3 force{0};    // torque about the body's own axes

    void init();

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
