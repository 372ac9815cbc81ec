#include "engine/drawing/renderers/WorldPicture.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/MotionValue.h"

namespace engine {

REGISTER(WorldPicture);
static const MotionValue pictureColour("color", &WorldPicture::colour);

void WorldPicture::Collect(DrawList& list) {
    if (!picture || colour.a <= 0) return;
    const glm::mat4& world = Place();
    const glm::vec3 centre(world[3]);
    glm::vec2 metres = size;
    const float shape = static_cast<float>(picture->Width()) / static_cast<float>(std::max(picture->Height(), 1));
    if (metres.x <= 0) metres.x = metres.y * shape;
    if (metres.y <= 0) metres.y = metres.x / shape;
    glm::vec3 right(world[0]), up(world[1]);
    if (facesCamera) {
        right = list.eye.right * glm::length(right);
        up = list.eye.up * glm::length(up);
    }
    right *= metres.x * 0.5f;
    up *= metres.y * 0.5f;
    if (!list.Sees(centre, glm::length(right) + glm::length(up))) return;
    list.AddPicture({centre, right, up, {0, 0, 0, 0}, colour, {static_cast<float>(DrawList::Figure::Picture), 0}}, picture, order, inFront);
}

void WorldPicture::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(picture, colour, size, facesCamera, inFront, order);
}

}  // namespace engine
