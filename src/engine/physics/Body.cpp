#include "engine/physics/Body.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Body>("Body");
}

void Body::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("velocity", velocity);
    fields("angularVelocity", angularVelocity);
    fields("useGravity", useGravity);
    fields("kinematic", kinematic);
    fields("freezePosition", freezePosition);
    fields("freezeRotation", freezeRotation);
    fields("mass", mass);
    fields("drag", drag);
}

} // namespace engine
