#include "engine/drawing/models/Shapes.h"

#include <numbers>

#include "engine/Engine.h"

namespace engine {

namespace {
constexpr float PI = std::numbers::pi_v<float>;

// The same bumps at every start.
float Bump(const glm::vec3& at, float seed) {
    return std::sin(at.x * 7.1f + seed) * std::sin(at.y * 5.7f + seed * 1.7f) * std::sin(at.z * 6.3f + seed * 2.3f);
}
}  // namespace

void ShapeMesh::Quad(std::uint16_t a, std::uint16_t b, std::uint16_t c, std::uint16_t d) {
    indices.insert(indices.end(), {a, b, c, a, c, d});
}

void ShapeMesh::Turn(const std::vector<Ring>& rings, int segments) {
    const auto first = static_cast<std::uint16_t>(vertices.size());
    const auto row = static_cast<std::uint16_t>(segments + 1);
    for (std::size_t i = 0; i < rings.size(); ++i) {
        const Ring& ring = rings[i];
        for (int s = 0; s <= segments; ++s) {
            const float angle = 2 * PI * static_cast<float>(s) / static_cast<float>(segments);
            const glm::vec3 around(std::sin(angle), 0, std::cos(angle));
            const glm::vec2 normal = glm::normalize(ring.normal);
            vertices.push_back(
                {around * ring.radius + glm::vec3(0, ring.height, 0),
                 around * normal.x + glm::vec3(0, normal.y, 0),
                 {0, ring.corner, 0},
                 {static_cast<float>(s) / static_cast<float>(segments), static_cast<float>(i) / static_cast<float>(rings.size() - 1)}});
        }
    }
    for (std::uint16_t i = 0; i + 1u < rings.size(); ++i)
        for (std::uint16_t s = 0; s < segments; ++s) {
            const auto at = static_cast<std::uint16_t>(first + i * row + s);
            Quad(at, static_cast<std::uint16_t>(at + 1), static_cast<std::uint16_t>(at + row + 1), static_cast<std::uint16_t>(at + row));
        }
}

// A cube whose points are pushed onto a ball at each corner; the corners move apart when it is stretched.
void ShapeMesh::RoundedBox(int steps) {
    const int side = 2 * (steps + 1);
    for (int face = 0; face < 6; ++face) {
        const auto first = static_cast<std::uint16_t>(vertices.size());
        const int axis = face / 2;
        const float sign = face % 2 ? 1.f : -1.f;
        const auto spread = [&](int i) {  // -1 to 1; both middle points lie at 0, in different corners
            const int within = i < side / 2 ? i : i - side / 2;
            const float share = static_cast<float>(within) / static_cast<float>(steps);
            return i < side / 2 ? share - 1 : share;
        };
        for (int j = 0; j < side; ++j)
            for (int i = 0; i < side; ++i) {
                glm::vec3 direction, corner;
                direction[axis] = sign;
                direction[(axis + 1) % 3] = spread(i);
                direction[(axis + 2) % 3] = spread(j);
                corner[axis] = 0.5f * sign;
                corner[(axis + 1) % 3] = i < side / 2 ? -0.5f : 0.5f;
                corner[(axis + 2) % 3] = j < side / 2 ? -0.5f : 0.5f;
                direction = glm::normalize(direction);
                vertices.push_back(
                    {direction,
                     direction,
                     corner,
                     {static_cast<float>(i) / static_cast<float>(side - 1), static_cast<float>(j) / static_cast<float>(side - 1)}});
            }
        for (int j = 0; j + 1 < side; ++j)
            for (int i = 0; i + 1 < side; ++i) {
                const auto at = static_cast<std::uint16_t>(first + j * side + i);
                Quad(at, static_cast<std::uint16_t>(at + 1), static_cast<std::uint16_t>(at + side + 1),
                     static_cast<std::uint16_t>(at + side));
            }
    }
}

// A cube without its edges and corners: as round as something small looks.
void ShapeMesh::CutBox() {
    const auto at = [](int corner, int axis) { return static_cast<std::uint16_t>(corner * 3 + axis % 3); };
    for (int corner = 0; corner < 8; ++corner) {
        const glm::vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        for (int axis = 0; axis < 3; ++axis) {
            glm::vec3 direction(0);
            direction[axis] = side[axis];
            vertices.push_back({direction, direction, side * 0.5f});
        }
        indices.insert(indices.end(), {at(corner, 0), at(corner, 1), at(corner, 2)});
    }
    for (int axis = 0; axis < 3; ++axis) {
        const int along = 1 << axis, a = 1 << (axis + 1) % 3, b = 1 << (axis + 2) % 3;
        for (const int face : {0, along}) Quad(at(face, axis), at(face + a, axis), at(face + a + b, axis), at(face + b, axis));
        for (const int edge : {0, a, b, a + b})
            Quad(at(edge, axis + 1), at(edge + along, axis + 1), at(edge + along, axis + 2), at(edge, axis + 2));
    }
}

void ShapeMesh::FlatFaces() {
    std::vector<Vertex> apart;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Vertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
        glm::vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
        const float length = glm::length(normal);
        if (length < 1e-9f) continue;
        normal /= length;
        if (glm::dot(normal, a.normal + b.normal + c.normal) < 0) normal = -normal;
        for (const Vertex* vertex : {&a, &b, &c}) apart.push_back({vertex->position, normal, vertex->corner, vertex->uv});
    }
    vertices = std::move(apart);
    indices.resize(vertices.size());
    for (std::size_t i = 0; i < indices.size(); ++i) indices[i] = static_cast<std::uint16_t>(i);
}

// The world is left-handed, so a face seen from outside runs against its normal.
void ShapeMesh::Finish() {
    std::vector<std::uint16_t> faces, seams;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto normalAt = [&](float outwards) {  // of the face, when its corners are pushed out so far
            const auto at = [&](std::size_t k) {
                const Vertex& vertex = vertices[indices[i + k]];
                return vertex.position + vertex.corner * 4.f + vertex.normal * outwards;
            };
            return glm::cross(at(1) - at(0), at(2) - at(0));
        };
        constexpr float NOTHING = 1e-6f;
        const glm::vec3 normal = normalAt(0);
        const bool isSeam = glm::length(normal) < NOTHING;
        if (isSeam && glm::length(normalAt(0.1f)) < NOTHING) continue;
        const glm::vec3 outwards = vertices[indices[i]].normal + vertices[indices[i + 1]].normal + vertices[indices[i + 2]].normal;
        const std::size_t turn = glm::dot(normal, outwards) > 0 ? 1 : 0;
        std::vector<std::uint16_t>& to = isSeam ? seams : faces;
        to.insert(to.end(), {indices[i], indices[i + 1 + turn], indices[i + 2 - turn]});
    }
    visible = faces.size();
    indices = std::move(faces);
    indices.insert(indices.end(), seams.begin(), seams.end());
}

ShapeMesh ShapeMesh::FloorDisc(std::uint16_t corners) {
    ShapeMesh mesh;
    for (int ring = 0; ring < 3; ++ring)  // of the upper side, and of the edge
        for (std::uint16_t i = 0; i < corners; ++i) {
            const float angle = 2 * PI * static_cast<float>(i) / static_cast<float>(corners);
            const glm::vec3 around(std::sin(angle), 0, std::cos(angle));
            mesh.vertices.push_back({around * 0.5f + glm::vec3(0, ring < 2 ? 0.5f : -0.5f, 0), ring ? around : glm::vec3(0, 1, 0)});
        }
    const auto at = [corners](int i) { return static_cast<std::uint16_t>(i % corners); };
    // From the edge inwards, each time over half of the corners: without a middle no triangle gets thin.
    for (int step = 1; step < corners / 2; step *= 2)
        for (int i = 0; i < corners; i += 2 * step) mesh.indices.insert(mesh.indices.end(), {at(i), at(i + step), at(i + 2 * step)});
    for (int i = 0; i < corners; ++i) {
        const auto upper = static_cast<std::uint16_t>(corners + at(i)), next = static_cast<std::uint16_t>(corners + at(i + 1));
        mesh.Quad(upper, next, static_cast<std::uint16_t>(next + corners), static_cast<std::uint16_t>(upper + corners));
    }
    mesh.Finish();
    return mesh;
}

// --- What is not turned about an axis ---

void ShapeMesh::Box() {
    for (int face = 0; face < 6; ++face) {
        const int axis = face / 2;
        glm::vec3 normal(0);
        normal[axis] = face % 2 ? 1.f : -1.f;
        const auto first = static_cast<std::uint16_t>(vertices.size());
        for (int i = 0; i < 4; ++i) {
            glm::vec3 point = normal * 0.5f;
            point[(axis + 1) % 3] = i == 1 || i == 2 ? 0.5f : -0.5f;
            point[(axis + 2) % 3] = i >= 2 ? 0.5f : -0.5f;
            vertices.push_back({point, normal, {0, 0, 0}, {i == 1 || i == 2 ? 1.f : 0.f, i >= 2 ? 1.f : 0.f}});
        }
        Quad(first, static_cast<std::uint16_t>(first + 1), static_cast<std::uint16_t>(first + 2), static_cast<std::uint16_t>(first + 3));
    }
}

void ShapeMesh::Wedge() {
    const glm::vec3 slope = glm::normalize(glm::vec3(0, 1, 1));
    const auto face = [&](std::initializer_list<glm::vec3> points, const glm::vec3& normal) {
        const auto first = static_cast<std::uint16_t>(vertices.size());
        for (const glm::vec3& point : points) vertices.push_back({point * 0.5f, normal});
        for (std::uint16_t i = 2; i < points.size(); ++i)
            indices.insert(indices.end(), {first, static_cast<std::uint16_t>(first + i - 1), static_cast<std::uint16_t>(first + i)});
    };
    face({{-1, 1, -1}, {1, 1, -1}, {1, -1, 1}, {-1, -1, 1}}, slope);
    face({{-1, -1, -1}, {1, -1, -1}, {1, 1, -1}, {-1, 1, -1}}, {0, 0, -1});
    face({{-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}}, {0, -1, 0});
    face({{-1, -1, -1}, {-1, 1, -1}, {-1, -1, 1}}, {-1, 0, 0});
    face({{1, -1, -1}, {1, 1, -1}, {1, -1, 1}}, {1, 0, 0});
}

void ShapeMesh::Plane() {
    for (int i = 0; i < 4; ++i) {
        const float x = i == 1 || i == 2 ? 0.5f : -0.5f, z = i >= 2 ? 0.5f : -0.5f;
        vertices.push_back({{x, 0, z}, {0, 1, 0}, {0, 0, 0}, {x + 0.5f, 0.5f - z}});
    }
    Quad(0, 1, 2, 3);
}

void ShapeMesh::Star() {
    constexpr int POINTS = 5;
    for (const float side : {1.f, -1.f}) {
        const auto first = static_cast<std::uint16_t>(vertices.size());
        vertices.push_back({{0, 0, 0.5f * side}, {0, 0, side}});
        for (int i = 0; i < POINTS * 2; ++i) {
            const float angle = PI * static_cast<float>(i) / POINTS, reach = i % 2 ? 0.23f : 0.5f;
            vertices.push_back({{std::sin(angle) * reach, std::cos(angle) * reach, 0}, {std::sin(angle), std::cos(angle), side}});
        }
        for (std::uint16_t i = 0; i < POINTS * 2; ++i)
            indices.insert(indices.end(), {first, static_cast<std::uint16_t>(first + 1 + i),
                                           static_cast<std::uint16_t>(first + 1 + (i + 1) % (POINTS * 2))});
    }
    FlatFaces();
}

// A patch on the front of a ball, for a picture.
void ShapeMesh::Face(int side) {
    constexpr float REACH = 0.62f;  // half the picture's width, as a share of 1.6 radians
    for (int j = 0; j <= side; ++j)
        for (int i = 0; i <= side; ++i) {
            const glm::vec2 uv = glm::vec2(i, j) / static_cast<float>(side);
            const glm::vec2 angle = (uv * 2.f - 1.f) * REACH * 1.6f;
            const glm::vec3 out(std::sin(angle.x) * std::cos(angle.y), -std::sin(angle.y), std::cos(angle.x) * std::cos(angle.y));
            vertices.push_back({out * 0.5f, out, {0, 0, 0}, uv});
        }
    for (int j = 0; j < side; ++j)
        for (int i = 0; i < side; ++i) {
            const auto at = static_cast<std::uint16_t>(j * (side + 1) + i);
            Quad(at, static_cast<std::uint16_t>(at + 1), static_cast<std::uint16_t>(at + side + 2),
                 static_cast<std::uint16_t>(at + side + 1));
        }
}

// --- Lines to turn, from the top down ---

namespace {
using Line = std::vector<ShapeMesh::Ring>;

// `from`, `to`: angles from the top, in half turns.
Line BallLine(int rings, float from, float to, float radius, float corner = 0) {
    Line line;
    for (int i = 0; i <= rings; ++i) {
        const float angle = PI * (from + (to - from) * static_cast<float>(i) / static_cast<float>(rings));
        line.push_back({radius * std::sin(angle), radius * std::cos(angle), {std::sin(angle), std::cos(angle)}, corner});
    }
    return line;
}

Line CapsuleLine(int ringsOfAnEnd) {
    Line line = BallLine(ringsOfAnEnd, 0, 0.5f, 1, 0.5f);
    const Line lower = BallLine(ringsOfAnEnd, 0.5f, 1, 1, -0.5f);
    line.insert(line.end(), lower.begin(), lower.end());
    return line;
}

Line CylinderLine(bool isFine) {
    constexpr float EDGE = 0.035f;  // a worn rim that catches the light
    Line line{{0, 0.5f, {0, 1}},
              {0.5f - EDGE, 0.5f, {0, 1}},
              {0.5f - EDGE, 0.5f, {0.4f, 1}},
              {0.5f, 0.5f - EDGE, {1, 0.4f}},
              {0.5f, 0.5f - EDGE, {1, 0}}};
    if (isFine)
        line.insert(line.end(), {{0.5f, -0.5f + EDGE, {1, 0}},
                                 {0.5f, -0.5f + EDGE, {1, -0.4f}},
                                 {0.5f - EDGE, -0.5f, {0.4f, -1}},
                                 {0.5f - EDGE, -0.5f, {0, -1}}});
    else line.insert(line.end(), {{0.5f, -0.5f, {1, 0}}, {0.5f, -0.5f, {0, -1}}});
    line.push_back({0, -0.5f, {0, -1}});
    return line;
}

Line ConeLine(bool isFine) {
    Line line{{0.012f, 0.5f, {1, 0.5f}}};
    if (isFine)
        line.insert(line.end(), {{0.26f, 0, {1, 0.5f}}, {0.49f, -0.46f, {1, 0.5f}}, {0.5f, -0.5f, {1, -0.6f}}, {0.48f, -0.5f, {0, -1}}});
    else line.insert(line.end(), {{0.5f, -0.5f, {1, 0.5f}}, {0.5f, -0.5f, {0, -1}}});
    line.push_back({0, -0.5f, {0, -1}});
    return line;
}

Line DomeLine(int rings, bool isFine) {
    Line line = BallLine(rings, 0, 0.5f, 0.5f);
    for (ShapeMesh::Ring& ring : line) ring.height = ring.height * 2 - 0.5f;
    if (!isFine) line.back().normal = line[line.size() - 2].normal;  // else the far rim of a wide one is a dark line
    line.push_back({0.5f, -0.5f, {0, -1}});
    line.push_back({0, -0.5f, {0, -1}});
    return line;
}

// `corners`: of a cut through it.
Line RingLine(int corners) {
    constexpr float THICKNESS = 0.09f;  // half of it; its height stretches with the part
    Line line;
    for (int i = 0; i <= corners; ++i) {
        const float angle = 2 * PI * static_cast<float>(i) / static_cast<float>(corners);
        line.push_back({0.5f - THICKNESS + THICKNESS * std::cos(angle), 0.5f * std::sin(angle), {std::cos(angle), std::sin(angle)}});
    }
    return line;
}

Line DropLine(int rings) {
    Line line = BallLine(rings, 0, 1, 0.5f);
    for (ShapeMesh::Ring& ring : line) {  // drawn out to a point at the top
        const float up = std::max(ring.height * 2, 0.f);
        ring.radius *= 1 - 0.55f * up * up;
        ring.normal.y += 0.25f * up;
    }
    return line;
}

Line DiscLine() {
    return {{0, 0.5f, {0, 1}},     {0.5f, 0.5f, {0, 1}},   {0.5f, 0.5f, {1, 0}},
            {0.5f, -0.5f, {1, 0}}, {0.5f, -0.5f, {0, -1}}, {0, -0.5f, {0, -1}}};
}
}  // namespace

ShapeMesh ShapeMesh::Make(Part::Shape shape, float fineness) {
    ShapeMesh mesh;
    const bool isFine = fineness >= 1, isTiny = fineness < 0.5f;
    const auto steps = [fineness](int whole) { return std::max(static_cast<int>(std::lround(static_cast<float>(whole) * fineness)), 3); };
    switch (shape) {
        case Part::Shape::Box: mesh.Box(); break;
        case Part::Shape::RoundBox: isTiny ? mesh.CutBox() : mesh.RoundedBox(isFine ? 2 : 1); break;
        case Part::Shape::Sphere: mesh.Turn(BallLine(steps(13), 0, 1, 0.5f), steps(24)); break;
        case Part::Shape::Capsule: mesh.Turn(CapsuleLine(isTiny ? 2 : steps(5)), steps(16)); break;
        case Part::Shape::Cylinder: mesh.Turn(CylinderLine(isFine), steps(26)); break;
        case Part::Shape::Cone: mesh.Turn(ConeLine(isFine), steps(20)); break;
        case Part::Shape::Wedge: mesh.Wedge(); break;
        case Part::Shape::Plane: mesh.Plane(); break;
        case Part::Shape::Dome: mesh.Turn(DomeLine(steps(7), isFine), steps(20)); break;
        case Part::Shape::Ring: mesh.Turn(RingLine(isFine ? 8 : 5), steps(32)); break;
        case Part::Shape::Rock:
            mesh.Turn(BallLine(isTiny ? 4 : 5, 0, 1, 0.5f), isTiny ? 6 : 7);
            for (Vertex& vertex : mesh.vertices)
                vertex.position *= 1 + 0.28f * Bump(vertex.position, 1.3f) + 0.1f * Bump(vertex.position * 2.f, 4);
            mesh.FlatFaces();
            break;
        case Part::Shape::Drop: mesh.Turn(DropLine(steps(12)), steps(16)); break;
        case Part::Shape::Leaf:  // a clump of foliage
            mesh.Turn(BallLine(isTiny ? 5 : 7, 0, 1, 0.5f), isTiny ? 7 : 9);
            for (Vertex& vertex : mesh.vertices) vertex.position *= 1 + 0.22f * Bump(vertex.position * 1.6f, 2.1f);
            mesh.FlatFaces();
            break;
        case Part::Shape::Star: mesh.Star(); break;
        case Part::Shape::Disc: mesh.Turn(DiscLine(), steps(32)); break;
        case Part::Shape::Face: mesh.Face(steps(10)); break;
    }
    mesh.Finish();
    return mesh;
}

}  // namespace engine
