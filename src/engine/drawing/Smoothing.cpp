#include "engine/drawing/Smoothing.h"

#include "engine/Engine.h"

namespace engine {

namespace {
constexpr std::int64_t MOST_GAP = 4;  // frames between two pictures; what was hidden for longer is new

// What goes this far, or turns this much, has jumped.
bool Jumped(const glm::mat4& from, const glm::mat4& to, std::int64_t frames) {
    const float far = 0.8f * static_cast<float>(frames);  // metres
    const glm::vec3 way(to[3] - from[3]), turned(to[2]), old(from[2]);
    return glm::dot(way, way) > far * far || glm::dot(turned, old) < 0.6f * glm::dot(old, old);
}
}  // namespace

const glm::mat4& Smoothing::At(const Object& object) {
    if (!on) return object.World();
    if (frame != Time::frame) {
        gap = Time::frame - frame;
        const bool isNew = gap > MOST_GAP;
        moves = !isNew && version != object.PoseVersion();
        before = now;
        if (isNew || moves) now = object.World();
        if (moves) moves = !Jumped(before, now, gap);
        version = object.PoseVersion();
        frame = Time::frame;
    }
    if (!moves) return now;
    const float way = (static_cast<float>(gap) - 1 + share) / static_cast<float>(gap);
    shown = before + (now - before) * way;
    return shown;
}

}  // namespace engine
