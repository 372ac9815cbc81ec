#include "engine/drawing/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/Picture.h"

namespace engine {

namespace {
REGISTER(Camera);
std::vector<Camera*> active;
}  // namespace

Ref<Camera> Camera::Main() {
    Camera* best = nullptr;
    for (Camera* camera : active)
        if (!camera->target && (!best || camera->depth >= best->depth)) best = camera;
    return best;
}

std::vector<Ref<Camera>> Camera::InOrder() {
    std::vector<Ref<Camera>> cameras(active.begin(), active.end());
    std::stable_sort(cameras.begin(), cameras.end(), [](const auto& a, const auto& b) { return a->depth < b->depth; });
    return cameras;
}

void Camera::OnEnable() { active.push_back(this); }
void Camera::OnDisable() { std::erase(active, this); }
void Camera::OnDestroy() { target = nullptr; }  // it is large, and the memory of what is gone stands for a while

glm::vec2 Camera::Size() const {
    if (target) return {target->Width(), target->Height()};
    return {Screen::WIDTH, Screen::Height()};
}

glm::mat4 Camera::View() const {
    const glm::mat4 turn = glm::mat4_cast(glm::conjugate(object->Rotation()));
    return glm::translate(turn, -object->Position());
}

float Camera::HalfHeight() const {
    constexpr float USUAL = 16.f / 9;
    const float taller = keepsWidth ? std::max(Size().y / Size().x / USUAL, 1.f) : 1;
    return std::tan(glm::radians(fieldOfView) / 2) * taller;
}

glm::mat4 Camera::Projection() const {
    const glm::vec2 size = Size();
    const float aspect = size.x / size.y;
    if (orthographic)
        return glm::orthoLH_NO(-orthographicSize * aspect, orthographicSize * aspect, -orthographicSize, orthographicSize, nearest,
                               farthest);
    return glm::perspectiveLH_NO(2 * std::atan(HalfHeight()), aspect, nearest, farthest);
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& world) const {
    const glm::vec4 seen = View() * glm::vec4(world, 1);
    const glm::vec4 clip = Projection() * seen;
    const float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    const glm::vec2 place = (glm::vec2(clip.x, clip.y) / w + 1.f) * 0.5f * Size();
    return {place, seen.z};
}

Eye Camera::From() {
    const glm::mat4& place = smoothing.At(*object);
    const glm::vec3 position(place[3]), forward = glm::normalize(glm::vec3(place[2]));
    const glm::vec3 right = glm::normalize(glm::cross(glm::vec3(place[1]), forward)), up = glm::cross(forward, right);
    const glm::mat4 turn(glm::transpose(glm::mat3(right, up, forward)));
    return {glm::translate(turn, -position), Projection(), position, right, up, forward, nearest, farthest, !orthographic};
}

void Camera::Draw() {
    if (!target) throw std::runtime_error("a camera without a target is drawn with the screen");
    if (!gl::Context::OpenOffscreen()) return;
    const gl::KeepState state;
    const gl::Texture& texture = target->Texture();
    const gl::Target frame(texture.width, texture.height, Quality::Samples());
    frame.Bind();
    glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    Painter::Draw({.eye = From(), .layers = cullingMask, .sky = clear == Clear::Sky, .upsideDown = true}, Painter::Renderers());
    frame.CopyTo(gl::Target(texture).Frame(), texture.width, texture.height);
}

void Camera::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cullingMask, depth, clear, background, fieldOfView, keepsWidth, orthographic, orthographicSize, nearest, farthest, target);
}

}  // namespace engine
