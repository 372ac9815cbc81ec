#include "engine/drawing/pictures/GroundPicture.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Painter.h"

namespace engine {

GroundPicture::GroundPicture(const glm::vec2& corner, const glm::vec2& size, const glm::vec2& lean,
                             const std::function<void(DrawList&)>& lay)
    : corner(corner), size(size) {
    constexpr float PIXELS_A_METRE = 40, HEIGHT = 10;  // metres
    const gl::KeepState state;
    const glm::ivec2 pixels(size * PIXELS_A_METRE);
    texture = gl::Texture(pixels.x, pixels.y);

    const glm::vec2 middle = corner + size / 2.f;
    Eye eye;
    eye.right = {1, 0, 0};
    eye.up = {0, 0, 1};
    eye.forward = {0, -1, 0};
    eye.position = {middle.x, HEIGHT, middle.y};
    eye.perspective = false;
    eye.view = glm::mat4(1, 0, 0, 0, lean.x, lean.y, -1, 0, 0, 1, 0, 0, -middle.x, -middle.y, HEIGHT, 1);
    eye.projection = glm::orthoLH_NO(-size.x / 2, size.x / 2, -size.y / 2, size.y / 2, 0.f, 2 * HEIGHT);

    const gl::Target frame(pixels.x, pixels.y);
    frame.Bind();
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    DrawList list;
    list.Begin(eye, 0, static_cast<float>(pixels.y));
    lay(list);
    Painter::Draw({.eye = eye, .upsideDown = true, .bare = true}, list);
    frame.CopyTo(gl::Target(texture).Frame(), pixels.x, pixels.y);
}

bool GroundPicture::Holds(const glm::vec3& place, float radius) const {
    const glm::vec2 inside = glm::vec2(place.x, place.z) - corner;
    return glm::all(glm::greaterThanEqual(inside, glm::vec2(radius))) && glm::all(glm::lessThanEqual(inside, size - radius));
}

}  // namespace engine
