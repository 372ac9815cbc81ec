#pragma once

#include <memory>

#include <glm/vec3.hpp>

#include "engine/core/Component.h"

namespace engine {

// Moves its object by velocity, gravity and what its colliders, and those below it, run into.
class Body : public Component {
public:
    glm::vec3 velocity{0};         // metres a second; written by each physics step
    glm::vec3 angularVelocity{0};  // degrees a second, about the world's axes
    bool useGravity = true;
    bool kinematic = false;  // moved by code alone: it pushes others, and its velocity becomes 0
    bool freezePosition = false;
    bool freezeRotation = false;
    float mass = 1;  // kilograms
    float drag = 0;  // share of the velocity lost in a second

    void Push(const glm::vec3& impulse) { velocity += impulse / mass; }  // kilogram metres a second
    // A blast of this force, in newtons for one physics step, that fades to nothing at the radius.
    void Blast(float force, const glm::vec3& from, float radius);

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

    struct Simulated;  // what Physics keeps of it
    std::shared_ptr<Simulated> simulated;
};

}  // namespace engine
