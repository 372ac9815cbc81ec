#include "game/shell/parts/AddRotationForce.h"

#include "engine/physics/Body.h"

namespace game {

REGISTER(AddRotationForce);

void AddRotationForce::OnCreate() {
    if (!_rigidbody) _rigidbody = GetComponent<Body>();
}

void AddRotationForce::init() {
    const glm::vec3 torque = _rigidbody->object->Rotation() * force;
    _rigidbody->angularVelocity += glm::degrees(torque / _rigidbody->mass * static_cast<float>(Time::STEP));
}

void AddRotationForce::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(_rigidbody, force);
    CALLS(init);
}

}  // namespace game
