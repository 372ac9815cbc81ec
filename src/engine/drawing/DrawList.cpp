#include "engine/drawing/DrawList.h"

#include "engine/Engine.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/models/Material.h"

namespace engine {

void DrawList::Begin(const Eye& from, double now, float pixels) {
    eye = from;
    height = pixels;
    time = now;
    for (std::size_t i = 0; i < SHAPES; ++i) {
        solids[i].clear();
        rims[i].clear();
        casters[i].clear();
        veiled[i].clear();
    }
    patterns.fill(false);
    special.clear();
    paintedGrounds.clear();
    ground.clear();
    effects.clear();
    pictures.clear();
    ribbons.clear();
    picturedRibbons.clear();
    picturedPoints.clear();

    const glm::mat4 seen = glm::transpose(eye.projection * eye.view);
    for (int i = 0; i < 6; ++i) {
        const glm::vec4 plane = seen[3] + (i % 2 ? -1.f : 1.f) * seen[i / 2];
        planes[static_cast<std::size_t>(i)] = plane / glm::length(glm::vec3(plane));
    }

    // The shadows reach as far as the eye makes out, at most this much of the way.
    constexpr float REACH = 42;  // metres
    if (!Quality::HasShadows()) {
        shadowed = glm::vec4(0);
        return;
    }
    const float far = std::min(eye.farthest, REACH);
    const glm::mat4 back = glm::inverse(eye.projection * eye.view);
    glm::vec3 centre(0);
    std::array<glm::vec3, 8> corners;
    const float depth = [&] {
        const glm::vec4 at = eye.projection * glm::vec4(0, 0, far, 1);
        return at.z / at.w;
    }();
    for (std::size_t i = 0; i < 8; ++i) {
        const glm::vec4 corner = back * glm::vec4(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? depth : -1, 1);
        corners[i] = glm::vec3(corner) / corner.w;
        centre += corners[i] / 8.f;
    }
    float radius = 0;
    for (const glm::vec3& corner : corners) radius = std::max(radius, glm::distance(corner, centre));
    shadowed = glm::vec4(centre, std::ceil(radius));
}

bool DrawList::IsEmpty() const {
    return std::ranges::all_of(solids, &std::vector<Solid>::empty) && special.empty() && paintedGrounds.empty() && ground.empty() &&
           effects.empty() && pictures.empty() && ribbons.empty() && picturedRibbons.empty();
}

bool DrawList::Sees(const glm::vec3& centre, float radius) const {
    for (const glm::vec4& plane : planes)
        if (glm::dot(glm::vec3(plane), centre) + plane.w < -radius) return false;
    return true;
}

void DrawList::AddPart(const Part& part, const Material& material, const glm::mat4& world, const glm::vec4& tint, bool showsThrough) {
    const glm::vec3 centre(world[3]);
    const glm::vec3 x = glm::vec3(world[0]) * part.size.x, y = glm::vec3(world[1]) * part.size.y, z = glm::vec3(world[2]) * part.size.z;
    const float radius = 0.5f * std::sqrt(glm::dot(x, x) + glm::dot(y, y) + glm::dot(z, z)) * std::max(part.taper, 1.f);
    const bool seen = Sees(centre, radius);
    const bool shades = part.castsShadow && shadowed.w > 0 && glm::distance(centre, glm::vec3(shadowed)) < shadowed.w + radius &&
                        material.look == Material::Look::Solid;
    if (!seen && !shades) return;

    const float away = eye.perspective ? std::max(glm::dot(centre - eye.position, eye.forward), eye.nearest) : 1;
    const float across = radius * eye.projection[1][1] / away * height;
    const glm::vec3 colour = glm::mix(glm::vec3(material.colour), glm::vec3(tint), tint.a);
    const Solid solid{{x.x, y.x, z.x, centre.x},
                      {x.y, y.y, z.y, centre.y},
                      {x.z, y.z, z.z, centre.z},
                      glm::vec4(colour, material.colour.a),
                      material.second,
                      {std::max(material.glow, tint.a * 0.6f), material.shine, static_cast<float>(material.pattern), part.taper},
                      material.offset,
                      across};
    const auto shape = static_cast<std::size_t>(part.shape);
    if (shades) casters[shape].push_back(solid);
    if (!seen) return;
    patterns[static_cast<std::size_t>(material.pattern)] = true;
    if (part.outlined) rims[shape].push_back(solid);
    if (showsThrough) veiled[shape].push_back(solid);
    if (material.look == Material::Look::Solid && !material.picture && material.colour.a >= 1) solids[shape].push_back(solid);
    else
        special.push_back({part.shape, solid, material.picture, static_cast<int>(material.look), material.scale,
                           glm::dot(centre - eye.position, eye.forward)});
}

void DrawList::AddPicture(const Quad& quad, std::shared_ptr<Picture> picture, int order, bool inFront) {
    pictures.push_back({quad, std::move(picture), order, inFront, glm::dot(quad.centre - eye.position, eye.forward)});
}

bool DrawList::IsGround(std::size_t shape) {
    return shape == static_cast<std::size_t>(Part::Shape::Disc) || shape == static_cast<std::size_t>(Part::Shape::Plane);
}

bool DrawList::IsSmall(const Solid& solid, std::size_t shape) {
    constexpr float PIXELS = 20, PIXELS_OF_FACETS = 45;
    const bool hasFacets = shape == static_cast<std::size_t>(Part::Shape::Rock) || shape == static_cast<std::size_t>(Part::Shape::Leaf);
    return solid.across < (hasFacets ? PIXELS_OF_FACETS : PIXELS);
}

void DrawList::Sort() {
    for (std::size_t shape = 0; shape < SHAPES; ++shape) {
        const glm::vec3 way = IsGround(shape) ? glm::vec3(0, -1, 0) : eye.forward;
        const auto order = [&](const Solid& solid) {
            return std::tuple(solid.IsPatterned(), IsSmall(solid, shape), way.x * solid.x.w + way.y * solid.y.w + way.z * solid.z.w);
        };
        std::stable_sort(solids[shape].begin(), solids[shape].end(), [&](const Solid& a, const Solid& b) { return order(a) < order(b); });
        std::ranges::stable_partition(rims[shape], [&](const Solid& solid) { return !IsSmall(solid, shape); });
    }
    // No ring or shade may hide the warning of an attack.
    std::ranges::stable_partition(ground, [](const Quad& quad) { return quad.figure.x < static_cast<float>(Figure::Circle); });
    std::stable_sort(special.begin(), special.end(), [](const auto& a, const auto& b) { return a.distance > b.distance; });
    std::stable_sort(pictures.begin(), pictures.end(),
                     [](const auto& a, const auto& b) { return a.order != b.order ? a.order < b.order : a.distance > b.distance; });
}

void DrawList::AddRibbon(const std::vector<RibbonPoint>& points, float glow, const Material& material, float flow) {
    if (points.size() < 2) return;
    std::vector<RibbonVertex>& to = material.picture ? picturedPoints : ribbons;
    const std::size_t first = to.size();
    RibbonVertex left{}, right{};
    float metres = 0;
    for (std::size_t i = 1; i < points.size(); ++i) metres += glm::distance(points[i].position, points[i - 1].position);
    float along = material.offset.x - static_cast<float>(glm::fract(flow * time));
    for (std::size_t i = 0; i < points.size(); ++i) {
        const RibbonPoint& point = points[i];
        const glm::vec3 way = points[std::min(i + 1, points.size() - 1)].position - points[i ? i - 1 : 0].position;
        glm::vec3 side = glm::cross(way, point.position - eye.position);
        const float length = glm::length(side);
        side = length > 1e-6f ? side / length * point.width * 0.5f : glm::vec3(0);
        if (i) along += glm::distance(point.position, points[i - 1].position) / std::max(metres, 0.01f) * material.scale.x;
        const RibbonVertex nextLeft{point.position - side, point.colour, {along, -1, glow}},
            nextRight{point.position + side, point.colour, {along, 1, glow}};
        if (i) to.insert(to.end(), {left, right, nextLeft, nextLeft, right, nextRight});
        left = nextLeft;
        right = nextRight;
    }
    if (material.picture) picturedRibbons.push_back({first, to.size() - first, material.picture});
}

}  // namespace engine
