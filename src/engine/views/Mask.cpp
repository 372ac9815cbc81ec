#include "engine/views/Mask.h"

#include "engine/Engine.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<Mask>("Mask");
}

void Mask::Describe(Fields& f) {
    Component::Describe(f);
    f("cornerRadius", cornerRadius);
}

} // namespace engine
