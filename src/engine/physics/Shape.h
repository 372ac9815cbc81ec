#pragma once

#include <optional>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace engine {

// A volume in the world: a box whose edges are rounded by a radius. Without a half size it is a sphere, with one
// along y alone a capsule, without a radius a box; there are no others.
struct Shape {
    glm::vec3 center{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 halfSize{0};  // metres, without the radius
    float radius = 0;

    glm::vec3 Reach() const;                               // from the centre, along the world's axes
    glm::vec3 ClosestPoint(const glm::vec3& point) const;  // the point itself when inside
    bool IsBox() const { return halfSize.x > 0 || halfSize.z > 0; }
};

// Do they touch, or come nearer than `gap`? Exact at distance 0.
bool Touch(const Shape& a, const Shape& b, float gap = 0);

struct ShapeHit {
    float distance;
    glm::vec3 normal;
};
// Where a ray with a direction of length 1 enters; none when it starts inside.
std::optional<ShapeHit> RayInto(const Shape& shape, const glm::vec3& from, const glm::vec3& direction, float metres);

}  // namespace engine
