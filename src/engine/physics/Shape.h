#pragma once

#include <optional>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace engine {

// A volume in the world: a box with rounded edges. Without a half size it is a sphere, with one along y alone a capsule.
struct Shape {
    glm::vec3 center{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 halfSize{0};      // metres, without the radius
    float radius = 0;
};

} // namespace engine
