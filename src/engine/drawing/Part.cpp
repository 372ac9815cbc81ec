#include "engine/drawing/Part.h"

#include "engine/Engine.h"
#include "engine/drawing/Choice.h"
#include "engine/drawing/Material.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Part>("Part");

void Part::Describe(Fields& fields) {
    Renderer::Describe(fields);
    DescribeChoice(fields, "shape", shape,
                   {"Box", "RoundBox", "Sphere", "Capsule", "Cylinder", "Cone", "Wedge", "Plane", "Dome", "Ring", "Rock", "Drop", "Leaf", "Star", "Disc", "Face"});
    fields("size", size);
    fields("taper", taper);
    fields("outlined", outlined);
    fields("castsShadow", castsShadow);
}

} // namespace engine
