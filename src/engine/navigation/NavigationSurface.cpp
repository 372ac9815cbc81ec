#include "engine/navigation/NavigationSurface.h"

#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationObstacle.h"

namespace engine {

namespace {
REGISTER(NavigationSurface);
REGISTER(NavigationObstacle);
}  // namespace

void NavigationSurface::Rebuild() { Ground::Rebuild(*this); }
void NavigationSurface::OnEnable() { Ground::Add(*this); }
void NavigationSurface::OnDisable() { Ground::Remove(*this); }
void NavigationObstacle::OnEnable() { Ground::Add(*this); }
void NavigationObstacle::OnDisable() { Ground::Remove(*this); }

void NavigationSurface::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ground, walls, agentRadius, agentHeight, maxClimb, maxSlope);
}

void NavigationObstacle::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(center, size);
}

}  // namespace engine
