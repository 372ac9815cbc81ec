#include "engine/navigation/NavigationSurface.h"

#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationObstacle.h"

namespace engine {

namespace {
const ComponentType& surface = ComponentType::Register<NavigationSurface>("NavigationSurface");
const ComponentType& obstacle = ComponentType::Register<NavigationObstacle>("NavigationObstacle");
} // namespace

void NavigationSurface::Rebuild() { Ground::Rebuild(*this); }
void NavigationSurface::OnEnable() { Ground::Add(*this); }
void NavigationSurface::OnDisable() { Ground::Remove(*this); }
void NavigationObstacle::OnEnable() { Ground::Add(*this); }
void NavigationObstacle::OnDisable() { Ground::Remove(*this); }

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
