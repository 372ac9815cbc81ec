#pragma once

#include <vector>

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

// A ribbon behind what moves.
class Trail : public Renderer {
public:
    float time = 0.3f;   // seconds that a piece of it lasts
    float width = 0.2f;  // metres at the object
    float endWidth = 0;
    glm::vec4 colour{1};
    glm::vec4 endColour{1, 1, 1, 0};
    float glow = 0.6f;  // as in Particles
    bool emitting = true;

    void Clear();

    void OnEnable() override;  // begins anew
    void OnLateUpdate() override;
    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;

private:
    struct Point {
        glm::vec3 position;
        double time;
    };
    std::vector<Point> points;  // the newest last
};

}  // namespace engine
