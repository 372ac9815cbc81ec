#pragma once

#include <vector>

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

// A ribbon through points: ropes, beams, lightning. Its material's picture runs along it.
class Line : public Renderer {
public:
    std::vector<glm::vec3> points;
    bool inWorld = true;  // else in the object's space
    float width = 0.1f;   // metres
    float endWidth = 0.1f;
    glm::vec4 colour{1};
    glm::vec4 endColour{1};
    float glow = 0;    // as in Particles
    float jitter = 0;  // metres that it leaps to the sides, as lightning does
    float sag = 0;     // metres that it hangs through
    float flow = 0;    // pictures a second that run along it

    void SetPoint(int index, const glm::vec3& point);  // adds what is missing before it
    glm::vec3 Point(int index) const;                  // the origin when there is none

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;
};

}  // namespace engine
