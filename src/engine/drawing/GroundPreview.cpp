#include "engine/drawing/GroundPreview.h"

#include "engine/Engine.h"
#include "engine/drawing/Choice.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<GroundPreview>("GroundPreview");

void GroundPreview::Describe(Fields& fields) {
    Renderer::Describe(fields);
    DescribeChoice(fields, "shape", shape, {"Circle", "Sector", "Path"});
    fields("size", size);
    fields("angle", angle);
    fields("fillAmount", fillAmount);
    fields("colour", colour);
}

} // namespace engine
