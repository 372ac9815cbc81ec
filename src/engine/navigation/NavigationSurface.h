#pragma once

#include <string>
#include <vector>

#include <glm/vec3.hpp>

#include "engine/core/Component.h"

namespace engine {

// Turns the colliders below its object into ground to walk on and walls around it. Belongs on the root of a map.
// A map that is moved or switched takes its ground along.
class NavigationSurface : public Component {
public:
    std::vector<std::string> ground;  // names of the layers that can be walked on; empty: every one that is no wall
    std::vector<std::string> walls;   // names of the layers that only stand in the way
    float agentRadius = 0.4f;         // metres kept from walls and edges
    float agentHeight = 1.6f;
    float maxClimb = 0.4f;  // metres of a step
    float maxSlope = 45;    // degrees

    void Rebuild();  // after colliders below it were changed

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;
};

}  // namespace engine
