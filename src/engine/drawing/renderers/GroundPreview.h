#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <string_view>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

// The ground that an attack will hit; it fills up until the moment of impact.
class GroundPreview : public Renderer {
public:
    enum class Shape { Circle, Sector, Path };  // Sector and Path start at the object and run along its z axis

    Shape shape = Shape::Circle;
    glm::vec2 size{2, 2};  // metres: width and length; the diameter of a circle; twice the reach of a sector
    float angle = 60;      // degrees of a sector
    float fillAmount = 0;  // 0 to 1
    glm::vec4 colour{1, 0.2f, 0.1f, 0.72f};

    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;
};

}  // namespace engine
