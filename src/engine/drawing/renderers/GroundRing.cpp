#include "engine/drawing/renderers/GroundRing.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/motion/MotionValue.h"

namespace engine {

REGISTER(GroundRing);
static const MotionValue ringColour("color", &GroundRing::colour);

void GroundRing::Collect(DrawList& list) {
    constexpr float ABOVE = 0.03f;  // metres over the ground
    const float breath = pulse > 0 ? 1 + pulse * std::sin(static_cast<float>(std::fmod(list.time, 100)) * 6) : 1;
    const glm::mat4& world = Place();
    const glm::vec3 centre = glm::vec3(world[3]) + glm::vec3(0, ABOVE, 0);
    if (!list.Sees(centre, radius * 2)) return;
    const float turn = static_cast<float>(std::fmod(list.time * spin / 360, 1));
    const auto figure = soft ? DrawList::Figure::Shade : DrawList::Figure::GroundRing;
    list.AddGround({centre,
                    glm::vec3(world[0]) * radius * breath,
                    glm::vec3(world[2]) * radius * breath,
                    {width / std::max(radius, 0.01f), static_cast<float>(dashes), turn, 0},
                    colour,
                    {static_cast<float>(figure), 0}});
}

void GroundRing::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(radius, width, colour, dashes, soft, spin, pulse);
}

}  // namespace engine
