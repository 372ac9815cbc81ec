#pragma once

#include <cstdint>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/drawing/renderers/Part.h"

namespace engine {

// The triangles of a simple shape, 1 m across around the origin.
struct ShapeMesh {
    struct Vertex {
        glm::vec3 position;  // of round-edged shapes: the direction from `corner`
        glm::vec3 normal;
        glm::vec3 corner{0};  // stays in the shape's corners however it is stretched
        glm::vec2 uv{0};      // from the upper left
    };
    std::vector<Vertex> vertices;
    std::vector<std::uint16_t> indices;
    std::size_t visible = 0;  // of the indices; the rest are faces without an area, which close a hull's gaps at sharp edges

    // `fineness`: 1 as seen from near, less for what is small in the picture or only throws a shadow.
    static ShapeMesh Make(Part::Shape shape, float fineness = 1);
    // A disc that lies on the ground and is only seen from above; `corners`: a power of two.
    static ShapeMesh FloorDisc(std::uint16_t corners);

    // Of a line that is turned about the y axis.
    struct Ring {
        float radius, height;
        glm::vec2 normal;
        float corner = 0;
    };

private:
    void Quad(std::uint16_t a, std::uint16_t b, std::uint16_t c, std::uint16_t d);
    void Turn(const std::vector<Ring>& rings, int segments);
    void Box();
    void RoundedBox(int steps);
    void CutBox();
    void Wedge();
    void Plane();
    void Star();
    void Face(int side);
    void FlatFaces();  // every triangle gets a normal of its own
    void Finish();
};

}  // namespace engine
