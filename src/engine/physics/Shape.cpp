/*
 * Tells whether two volumes touch and where a ray enters one, by geometry alone and without shared
 * state. Spheres and capsules are treated as a core line with a radius around it, so their tests
 * come down to the distance between two lines, or between a line and a box, held against the sum
 * of the radii. Two boxes are compared by separating axes instead. Box and ray tests turn the
 * other side into the shape's own frame first, where the sides lie along x, y and z, and turn the
 * normal back at the end.
 */
#include "engine/physics/Shape.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/mat3x3.hpp>

namespace engine {

namespace {
float Squared(const glm::vec3& v) { return glm::dot(v, v); }

struct Segment {
    glm::vec3 from, to;
    glm::vec3 At(float share) const { return from + (to - from) * share; }
};

// A capsule stands along its own y, so its core runs halfSize.y to both sides of the centre. For a
// sphere both ends are the centre, a line of length 0 that the functions below must bear.
Segment Core(const Shape& shape) {
    const glm::vec3 half = shape.rotation * glm::vec3(0, shape.halfSize.y, 0);
    return {shape.center - half, shape.center + half};
}

float SquaredBetween(const Segment& a, const Segment& b) {
    const glm::vec3 u = a.to - a.from, v = b.to - b.from, w = a.from - b.from;
    const float uu = Squared(u), vv = Squared(v), uv = glm::dot(u, v), uw = glm::dot(u, w), vw = glm::dot(v, w);
    const float slope = uu * vv - uv * uv;
    // Near-parallel lines have a slope close to 0 and would divide by it; any start will do for
    // them, so s is 0 and t follows from it.
    float s = slope > 1e-9f * uu * vv ? std::clamp((uv * vw - vv * uw) / slope, 0.f, 1.f) : 0.f;
    float t = vv > 0 ? (uv * s + vw) / vv : 0.f;
    if (t < 0 || t > 1) {
        t = std::clamp(t, 0.f, 1.f);
        // Clamping t moves the point on b, so the nearest point on a has to be found again for
        // that end.
        s = uu > 0 ? std::clamp((uv * t - uw) / uu, 0.f, 1.f) : 0.f;
    } else if (vv <= 0) {
        // b is a single point here: t stays 0 and s is the foot of that point on a.
        s = uu > 0 ? std::clamp(-uw / uu, 0.f, 1.f) : 0.f;
    }
    return Squared(a.At(s) - b.At(t));
}

// The distance to a box grows with the distance from its nearest point, so a bisection of its slope finds that.
float SquaredBetween(const Shape& box, const Segment& segment) {
    const glm::quat back = glm::conjugate(box.rotation);
    const Segment local{back * (segment.from - box.center), back * (segment.to - box.center)};
    const glm::vec3 way = local.to - local.from;
    // From the nearest point of the box to the point at this share; zero inside the box. Its dot
    // product with the way has the sign of the slope of the distance.
    const auto outside = [&](float share) {
        const glm::vec3 point = local.At(share);
        return point - glm::clamp(point, -box.halfSize, box.halfSize);
    };
    float share = 0;
    // A slope that doesn't fall at the start makes the start nearest, also for a line of length 0.
    // One that still falls at the end makes the end nearest.
    if (glm::dot(outside(0), way) < 0) {
        share = 1;
        if (glm::dot(outside(1), way) > 0) {
            // 24 halvings narrow the share to about 6e-8. `share` keeps the side where the
            // distance no longer falls, so a line that cuts the box ends on a point inside it and
            // gives exactly 0.
            for (float low = 0, i = 0; i < 24; ++i) {
                const float middle = (low + share) / 2;
                (glm::dot(outside(middle), way) < 0 ? low : share) = middle;
            }
        }
    }
    return Squared(outside(share));
}

// Two boxes are apart when an axis of either, or one across two of their edges, separates them.
bool BoxesTouch(const Shape& a, const Shape& b, float gap) {
    const glm::mat3 axesA = glm::mat3_cast(a.rotation), axesB = glm::mat3_cast(b.rotation);
    const glm::vec3 between = b.center - a.center;
    const auto apart = [&](const glm::vec3& axis) {
        const float length = std::sqrt(Squared(axis));
        // Parallel edges have a cross product near zero, which is no axis; the boxes' own axes
        // decide then.
        if (length < 1e-4f) return false;
        // Axes from a cross product are shorter than 1. Both sides of the comparison shrink alike,
        // so the gap has to be scaled by the length too.
        float reach = gap * length;
        for (int i = 0; i < 3; ++i)
            reach += a.halfSize[i] * std::abs(glm::dot(axesA[i], axis)) + b.halfSize[i] * std::abs(glm::dot(axesB[i], axis));
        return std::abs(glm::dot(between, axis)) > reach + 1e-6f * length;
    };
    for (int i = 0; i < 3; ++i)
        if (apart(axesA[i]) || apart(axesB[i])) return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            if (apart(glm::cross(axesA[i], axesB[j]))) return false;
    return true;
}
}  // namespace

glm::vec3 Shape::Reach() const {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    // Each turned half axis adds its part along the world's axes: half sizes of 1, turned by 45
    // degrees around y, reach 1.41 along x and z, but 1 along y.
    return glm::abs(axes[0]) * halfSize.x + glm::abs(axes[1]) * halfSize.y + glm::abs(axes[2]) * halfSize.z + glm::vec3(radius);
}

glm::vec3 Shape::ClosestPoint(const glm::vec3& point) const {
    const glm::vec3 local = glm::conjugate(rotation) * (point - center);
    const glm::vec3 inner = glm::clamp(local, -halfSize, halfSize);
    const float away = glm::distance(local, inner);
    // Also keeps the division below from meeting a distance of 0.
    if (away <= radius) return point;
    // From the core outwards by the radius: for a sphere of radius 1 at the origin, the point (3,
    // 0, 0) gives (1, 0, 0).
    return center + rotation * (inner + (local - inner) * (radius / away));
}

bool Touch(const Shape& a, const Shape& b, float gap) {
    if (a.IsBox() && b.IsBox()) return BoxesTouch(a, b, gap);
    const float reach = a.radius + b.radius + gap;
    float squared;
    if (a.IsBox()) squared = SquaredBetween(a, Core(b));
    else if (b.IsBox()) squared = SquaredBetween(b, Core(a));
    else if (a.halfSize.y <= 0 && b.halfSize.y <= 0) squared = Squared(a.center - b.center);
    else squared = SquaredBetween(Core(a), Core(b));
    // Squares spare the root; the tiny share on top lets shapes that just touch count in spite of
    // rounding.
    return squared <= reach * reach * (1 + 1e-6f);
}

namespace {
std::optional<ShapeHit> RayIntoBox(const Shape& box, const glm::vec3& from, const glm::vec3& direction, float metres) {
    // The ray is inside the box between the last entry into a pair of sides and the first exit
    // from one. With half sizes of 1, a ray from x = -3 along +x enters at 2 and leaves at 4.
    float enter = 0, leave = metres;
    int side = -1;
    for (int axis = 0; axis < 3; ++axis) {
        // Parallel to this pair of sides: it never crosses them, so it must already run between
        // them.
        if (std::abs(direction[axis]) < 1e-9f) {
            if (std::abs(from[axis]) > box.halfSize[axis]) return std::nullopt;
            continue;
        }
        const float sign = direction[axis] > 0 ? 1.f : -1.f;
        const float in = (-sign * box.halfSize[axis] - from[axis]) / direction[axis];
        const float out = (sign * box.halfSize[axis] - from[axis]) / direction[axis];
        if (in >= enter) {
            enter = in;
            side = axis;
        }
        leave = std::min(leave, out);
    }
    // No side was entered from outside when the ray starts within, and none in time when `leave`,
    // at most `metres`, comes first.
    if (side < 0 || enter > leave) return std::nullopt;
    glm::vec3 normal(0);
    normal[side] = direction[side] > 0 ? -1.f : 1.f;
    return ShapeHit{enter, box.rotation * normal};
}

// Where a ray first comes within the radius of a point; the ray starts outside.
std::optional<float> RayIntoBall(const glm::vec3& from, const glm::vec3& direction, float radius) {
    const float along = -glm::dot(from, direction);
    const float beside = Squared(from) - along * along;
    // The centre lies behind, or the ray passes it too far to the side. From (-5, 3, 0) along +x
    // with radius 5, `along` is 5, `beside` 9 and the hit 5 - 4 = 1.
    if (along < 0 || beside > radius * radius) return std::nullopt;
    return along - std::sqrt(radius * radius - beside);
}
}  // namespace

std::optional<ShapeHit> RayInto(const Shape& shape, const glm::vec3& worldFrom, const glm::vec3& worldDirection, float metres) {
    const glm::quat back = glm::conjugate(shape.rotation);
    const glm::vec3 from = back * (worldFrom - shape.center), direction = back * worldDirection;
    if (shape.IsBox()) return RayIntoBox(shape, from, direction, metres);

    const float half = shape.halfSize.y, radius = shape.radius;
    const auto above = [half](const glm::vec3& point) { return glm::vec3(0, std::clamp(point.y, -half, half), 0); };
    // Starting outside the whole capsule also means outside both end balls, as RayIntoBall needs.
    if (Squared(from - above(from)) < radius * radius) return std::nullopt;
    std::optional<float> best;
    // The capsule is the union of two balls and a tube, so the earliest entry into one of them is
    // the entry into the whole.
    const auto take = [&](std::optional<float> distance) {
        if (distance && *distance <= metres && (!best || *distance < *best)) best = distance;
    };
    take(RayIntoBall(from - glm::vec3(0, half, 0), direction, radius));
    if (half > 0) {
        take(RayIntoBall(from + glm::vec3(0, half, 0), direction, radius));
        const float flat = direction.x * direction.x + direction.z * direction.z;
        // A ray along the capsule's axis can't enter through the tube's side, and would divide by
        // 0.
        if (flat > 1e-9f) {
            const float b = from.x * direction.x + from.z * direction.z;
            const float c = from.x * from.x + from.z * from.z - radius * radius;
            const float root = b * b - flat * c;
            const float distance = root >= 0 ? (-b - std::sqrt(root)) / flat : -1;
            // The tube is solved as if endless; hits beyond the core's ends belong to the balls.
            if (distance >= 0 && std::abs(from.y + direction.y * distance) <= half) take(distance);
        }
    }
    if (!best) return std::nullopt;
    const glm::vec3 point = from + direction * *best;
    return ShapeHit{*best, shape.rotation * glm::normalize(point - above(point))};
}

}  // namespace engine
