#include "engine/navigation/NavigationSurface.h"

#include "engine/navigation/NavigationObstacle.h"

namespace engine {

namespace {
const ComponentType& surface = ComponentType::Register<NavigationSurface>("NavigationSurface");
const ComponentType& obstacle = ComponentType::Register<NavigationObstacle>("NavigationObstacle");
} // namespace

void NavigationSurface::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("ground", ground);
    fields("walls", walls);
    fields("agentRadius", agentRadius);
    fields("agentHeight", agentHeight);
    fields("maxClimb", maxClimb);
    fields("maxSlope", maxSlope);
}

void NavigationObstacle::Describe(Fields& fields) {
    Component::Describe(fields);
    fields("center", center);
    fields("size", size);
}

} // namespace engine
