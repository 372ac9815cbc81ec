#include "engine/drawing/renderers/Part.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"

namespace engine {

REGISTER(Part);

void Part::OnEnable() {
    Renderer::OnEnable();
    body = GetComponentInParent<Model>();
}

void Part::Collect(DrawList& list) {
    const glm::mat4& world = Place();
    const glm::vec4 tint = body ? body->Tint() : glm::vec4(0);
    const bool showsThrough = body && body->showsThrough;
    if (centre == glm::vec3(0)) list.AddPart(*this, *SharedMaterial(), world, tint, showsThrough);
    else list.AddPart(*this, *SharedMaterial(), glm::translate(world, centre), tint, showsThrough);
}

void Part::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(shape, size, centre, taper, outlined, castsShadow);
}

}  // namespace engine
