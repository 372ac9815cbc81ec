#include "engine/physics/Body.h"

#include "engine/physics/Simulation.h"

namespace engine {

namespace {
REGISTER(Body);
}

void Body::Blast(float force, const glm::vec3& from, float radius) {
    const glm::vec3 away = object->Position() - from;
    const float distance = glm::length(away), share = 1 - distance / std::max(radius, 1e-3f);
    if (share <= 0) return;
    Push((distance > 1e-4f ? away / distance : glm::vec3(0, 1, 0)) * (force * share * static_cast<float>(Time::STEP)));
}

void Body::OnEnable() { Simulation::Add(*this); }
void Body::OnDisable() { Simulation::Remove(*this); }

void Body::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(velocity, angularVelocity, useGravity, kinematic, freezePosition, freezeRotation, mass, drag);
}

}  // namespace engine
