#pragma once

#include <optional>
#include <vector>

#include <glm/vec3.hpp>

namespace engine {

// A way over the ground.
struct NavPath {
    enum class Status {
        Invalid,  // an end lies nowhere near the ground
        Partial,  // leads as near to the goal as one can get
        Complete,
    };
    Status status = Status::Invalid;
    std::vector<glm::vec3> corners;  // from the start to the end, both included

    bool Complete() const { return status == Status::Complete; }
    float Length() const;  // metres
};

// Where units can walk. The mesh is made from the colliders below each NavigationSurface, as soon as it is needed.
class Navigation {
public:
    // Nearest place to walk within so many metres, in any direction.
    static std::optional<glm::vec3> NearestPoint(const glm::vec3& point, float radius);
    static bool HasGround(const glm::vec3& point, float radius) { return NearestPoint(point, radius).has_value(); }
    // Both ends may lie beside the ground, up to END_RADIUS.
    static NavPath FindPath(const glm::vec3& from, const glm::vec3& to);
    static constexpr float END_RADIUS = 2;

    static inline float avoidanceSeconds = 2;  // how far ahead agents look for each other
};

}  // namespace engine
