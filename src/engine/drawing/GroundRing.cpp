#include "engine/drawing/GroundRing.h"

#include "engine/Engine.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<GroundRing>("GroundRing");

void GroundRing::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("radius", radius);
    fields("width", width);
    fields("colour", colour);
    fields("dashes", dashes);
    fields("spin", spin);
    fields("pulse", pulse);
}

} // namespace engine
