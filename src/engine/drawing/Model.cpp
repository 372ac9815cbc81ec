#include "engine/drawing/Model.h"

#include "engine/Engine.h"
#include "engine/drawing/Renderer.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Model>("Model");

std::vector<Ref<Renderer>> Model::Renderers() const { return object->GetComponentsInChildren<Renderer>(); }
void Model::Tint(const glm::vec4& colour) { tint = colour; }

void Model::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("key", key);
}

} // namespace engine
