#pragma once

#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

// A ring that lies flat around its object, such as the one under a target.
class GroundRing : public Renderer {
public:
    float radius = 0.6f;  // metres, of the outer edge
    float width = 0.12f;
    glm::vec4 colour{1, 0.25f, 0.2f, 1};
    int dashes = 0;     // 0: whole
    bool soft = false;  // a shade that fills it, as under a body
    float spin = 0;     // degrees a second
    float pulse = 0;    // share of its radius by which it breathes

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;
};

}  // namespace engine
