#pragma once

#include <algorithm>

#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

namespace engine {

// A rectangle in units, y upwards.
struct Box {
    glm::vec2 min{0}, max{0};

    glm::vec2 Size() const { return max - min; }
    glm::vec2 Centre() const { return (min + max) * 0.5f; }
    bool Contains(const glm::vec2& p) const { return p.x >= min.x && p.y >= min.y && p.x <= max.x && p.y <= max.y; }
    bool Meets(const Box& o) const { return min.x < o.max.x && o.min.x < max.x && min.y < o.max.y && o.min.y < max.y; }
    Box Common(const Box& o) const { return {glm::max(min, o.min), glm::min(max, o.max)}; }  // empty (max below min) when they don't meet
    // Left, top, right, bottom.
    Box Inside(const glm::vec4& edges) const { return {{min.x + edges.x, min.y + edges.w}, {max.x - edges.z, max.y - edges.y}}; }
};

}  // namespace engine
