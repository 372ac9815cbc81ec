#include "engine/drawing/Part.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Engine.h"
#include "engine/drawing/Choice.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Model.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Part>("Part");

void Part::OnEnable() {
    Renderer::OnEnable();
    body = GetComponentInParent<Model>();
}

void Part::Collect(DrawList& list) {
    const glm::mat4& world = Place();
    const glm::vec4 tint = body ? body->Tint() : glm::vec4(0);
    if (centre == glm::vec3(0)) list.AddPart(*this, *SharedMaterial(), world, tint);
    else list.AddPart(*this, *SharedMaterial(), glm::translate(world, centre), tint);
}

void Part::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("shape", shape);
    fields("size", size);
    fields("centre", centre);
    fields("taper", taper);
    fields("outlined", outlined);
    fields("castsShadow", castsShadow);
}

bool EnumFromText(std::string_view text, Part::Shape& value) {
    return ChoiceFromText(text, value,
                          {"Box", "RoundBox", "Sphere", "Capsule", "Cylinder", "Cone", "Wedge", "Plane", "Dome", "Ring", "Rock", "Drop",
                           "Leaf", "Star", "Disc", "Face"});
}

} // namespace engine
