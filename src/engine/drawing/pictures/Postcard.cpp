#include "engine/drawing/pictures/Postcard.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/content/Content.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Fog.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/renderers/Renderer.h"

namespace engine {

static const ContentType<Postcard> postcards("postcards");

static void CollectShown(const Object& object, std::vector<Renderer*>& renderers) {
    if (!object.ActiveSelf()) return;
    for (const Ref<Renderer>& renderer : object.GetComponents<Renderer>()) renderers.push_back(renderer.Get());
    for (const Ref<Object>& child : object.Children()) CollectShown(*child, renderers);
}

void Postcard::Take(const gl::Texture& into) const {
    const Ref<Object> place = Content::GetTemplate(of);
    if (!place) return Log::Fault("the postcard " + key + " lacks its place " + of);
    std::vector<Renderer*> renderers;
    CollectShown(*place, renderers);

    Eye eye;
    eye.position = from;
    eye.forward = glm::normalize(towards - from);
    eye.right = glm::normalize(glm::cross(glm::vec3(0, 1, 0), eye.forward));
    eye.up = glm::cross(eye.forward, eye.right);
    eye.nearest = 0.3f;
    eye.farthest = 120;
    eye.perspective = true;
    eye.view = glm::lookAtLH(from, towards, glm::vec3(0, 1, 0));
    eye.projection = glm::perspectiveLH_NO(glm::radians(fieldOfView), size.x / size.y, eye.nearest, eye.farthest);

    const gl::KeepState state;
    const gl::Target frame(into.width, into.height, 4);
    frame.Bind();
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const Fog fog = std::exchange(Fog::current, {});
    Painter::Draw({.eye = eye, .sky = true, .upsideDown = true, .light = place->GetComponentInChildren<Light>().Get()}, renderers);
    Fog::current = fog;
    frame.CopyTo(gl::Target(into).Frame(), into.width, into.height);
}

void Postcard::Describe(Fields& f) { FIELDS(of, size, from, towards, fieldOfView); }

}  // namespace engine
