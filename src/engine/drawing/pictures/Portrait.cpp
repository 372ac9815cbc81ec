#include "engine/drawing/pictures/Portrait.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Painter.h"

namespace engine {

namespace {
struct Box {
    glm::vec3 least{1e9f}, most{-1e9f};
};

Box Around(const std::vector<Renderer*>& renderers) {
    Box box;
    for (const Renderer* renderer : renderers) {
        const auto* part = dynamic_cast<const Part*>(renderer);
        if (!part) continue;
        const glm::mat4& world = renderer->object->World();
        const glm::vec3 centre(world * glm::vec4(part->centre, 1));
        glm::vec3 reach(0);
        for (int axis = 0; axis < 3; ++axis) reach += glm::abs(glm::vec3(world[axis]) * part->size[axis] * 0.5f);
        box.least = glm::min(box.least, centre - reach);
        box.most = glm::max(box.most, centre + reach);
    }
    return box;
}
}  // namespace

void Portrait::Take(const Ref<Object>& sitter, const gl::Texture& into) const {
    const gl::KeepState state;
    std::vector<Renderer*> renderers;
    for (const Ref<Renderer>& renderer : sitter->GetComponentsInChildren<Renderer>()) renderers.push_back(renderer.Get());
    const Box box = Around(renderers);
    const glm::vec3 extent = glm::max(box.most - box.least, glm::vec3(0.01f));
    const Ref<Object> named = of.empty() ? nullptr : sitter->FindDeep(of);
    const Ref<Part> part = named ? named->GetComponent<Part>() : nullptr;
    const glm::vec3 middle = named ? named->TransformPoint(part ? part->centre : glm::vec3(0)) : (box.least + box.most) / 2.f;

    constexpr float FAR = 20;  // metres; the whole model lies before the eye
    Eye eye;
    eye.forward = -glm::normalize(sitter->Rotation() * from);
    eye.right = glm::normalize(glm::cross(glm::vec3(0, 1, 0), eye.forward));
    eye.up = glm::cross(eye.forward, eye.right);
    eye.position = middle - eye.forward * FAR;
    eye.view = glm::lookAtLH(eye.position, middle, glm::vec3(0, 1, 0));
    eye.perspective = false;
    const auto seen = [&](const glm::vec3& axis) { return glm::dot(glm::abs(axis), extent); };
    const float half = (height > 0 ? height * sitter->WorldScale().y : std::max(seen(eye.up), seen(eye.right)) * 1.06f) / 2;
    eye.projection = glm::orthoLH_NO(-half, half, -half, half, 1.f, FAR * 2);

    const gl::Target frame(into.width, into.height, 4);
    frame.Bind();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    Painter::Draw({.eye = eye, .upsideDown = true, .portrait = true}, renderers);
    frame.CopyTo(gl::Target(into).Frame(), into.width, into.height);
}

void Portrait::Describe(Fields& f) { FIELDS(of, height, from); }

}  // namespace engine
