#include "engine/navigation/Navigation.h"

#include "engine/navigation/Ground.h"

namespace engine {

float NavPath::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i) length += glm::distance(corners[i - 1], corners[i]);
    return length;
}

std::optional<glm::vec3> Navigation::NearestPoint(const glm::vec3& point, float radius) {
    const std::optional<GroundPoint> found = Ground::Nearest(point, radius);
    return found ? std::optional(found->point) : std::nullopt;
}

NavPath Navigation::FindPath(const glm::vec3& from, const glm::vec3& to) {
    const std::optional<GroundPoint> start = Ground::Nearest(from, END_RADIUS), end = Ground::Nearest(to, END_RADIUS);
    if (!start || !end) return {};
    bool complete = false;
    const std::vector<dtPolyRef> polygons = Ground::Polygons(*start, *end, complete);
    if (polygons.empty()) return {};
    return {complete ? NavPath::Status::Complete : NavPath::Status::Partial, Ground::Corners(start->point, end->point, polygons)};
}

}  // namespace engine
