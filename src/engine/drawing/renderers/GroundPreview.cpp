#include "engine/drawing/renderers/GroundPreview.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/motion/MotionValue.h"

namespace engine {

REGISTER(GroundPreview);
static const MotionValue previewColour("color", &GroundPreview::colour);
static const MotionValue fill("fill", &GroundPreview::fillAmount);

void GroundPreview::Collect(DrawList& list) {
    constexpr float ABOVE = 0.04f;  // metres over the ground
    const glm::mat4& world = Place();
    const glm::vec3 side = glm::vec3(world[0]) * size.x * 0.5f, ahead = glm::vec3(world[2]) * size.y * 0.5f;
    glm::vec3 centre = glm::vec3(world[3]) + glm::vec3(0, ABOVE, 0);
    if (!list.Sees(centre, size.x + size.y)) return;
    const float filled = std::clamp(fillAmount, 0.f, 1.f);
    if (shape == Shape::Circle) {
        list.AddGround({centre, side, ahead, {filled, 0, 0, glm::length(side)}, colour, {static_cast<float>(DrawList::Figure::Circle), 0}});
    } else if (shape == Shape::Sector) {
        const float half = glm::radians(std::min(angle, 359.f)) / 2;
        list.AddGround({centre,
                        side,
                        ahead,
                        {filled, std::cos(half), std::sin(half), glm::length(side)},
                        colour,
                        {static_cast<float>(DrawList::Figure::Sector), 0}});
    } else {
        centre += ahead;
        list.AddGround({centre,
                        side,
                        ahead,
                        {filled, glm::length(ahead), 0, glm::length(side)},
                        colour,
                        {static_cast<float>(DrawList::Figure::Path), 0}});
    }
}

void GroundPreview::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(shape, size, angle, fillAmount, colour);
}

}  // namespace engine
