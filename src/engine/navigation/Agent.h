#pragma once

#include <memory>

#include <glm/vec3.hpp>

#include "engine/core/Component.h"
#include "engine/navigation/Navigation.h"

namespace engine {

// Walks its object over the ground, around obstacles and other agents. It moves in each physics step, before the bodies.
//
// While it is switched off, its object is moved by others; switched on again, it stands on the ground nearby if there is any.
class Agent : public Component {
public:
    float speed = 3.5f;          // metres a second
    float acceleration = 30;     // metres a second, each second
    float turnSpeed = 360;       // degrees a second
    float stoppingDistance = 0;  // metres before the destination
    float baseOffset = 0;        // metres that the object stands above the ground
    float radius = 0.5f;         // metres that others keep away
    bool turns = true;           // towards where it walks; off: the object is turned by others
    bool avoids = true;          // steers and keeps clear of the others
    int priority = 0;            // it takes no heed of agents with a lower one: they make way
    bool stopped = false;        // stands still, but keeps its destination
    glm::vec3 velocity{0};       // metres a second; written by each step, and may be set: it goes on from there

    // Takes effect at once. Towards a place that can't be reached it goes as near as one can get; false: the place
    // has no ground around, or the agent stands on none; it then keeps the destination it had.
    bool SetDestination(const glm::vec3& destination);
    void SetOut(const glm::vec3& to);  // the same, and is no longer stopped
    void Stop();                       // at once, and forgets its destination
    // Places it, and its object, on the ground near a point; false, and nothing moves, when there is none.
    bool Warp(const glm::vec3& to);

    bool OnMesh() const;  // switched on, and on the ground
    bool HasDestination() const { return hasDestination; }
    bool Arrived() const;                       // has no way left to go
    float RemainingDistance() const;            // metres along its way
    NavPath Path() const;                       // from where it stands
    NavPath PathTo(const glm::vec3& to) const;  // doesn't move it

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

    struct Walk;  // what Navigation keeps of it
    std::shared_ptr<Walk> walk;

private:
    friend class Crowd;
    bool hasDestination = false;
    glm::vec3 destination{0};
};

}  // namespace engine
