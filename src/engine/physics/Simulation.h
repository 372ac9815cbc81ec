#pragma once

namespace engine {

class Body;

// Lets bodies fall, fly and bump into solid colliders. Used by the physics alone.
class Simulation {
public:
    static void Add(Body& body);
    static void Remove(Body& body);
    static void Step();
    static bool AnyMoving();  // is there a body that isn't kinematic?
};

}  // namespace engine
