// These log their name when called, until they are built.
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"

namespace engine {

namespace {
void Missing(const char* name) { Log::Warning(std::string("not built yet: ") + name); }
} // namespace

std::optional<glm::vec3> Navigation::NearestPoint(const glm::vec3&, float) { Missing("Navigation::NearestPoint"); return std::nullopt; }
NavPath Navigation::FindPath(const glm::vec3&, const glm::vec3&) { Missing("Navigation::FindPath"); return {}; }
float NavPath::Length() const { Missing("NavPath::Length"); return 0; }
bool Agent::SetDestination(const glm::vec3&) { Missing("Agent::SetDestination"); return false; }
bool Agent::SetPath(const NavPath&) { Missing("Agent::SetPath"); return false; }
void Agent::Stop() { Missing("Agent::Stop"); }
bool Agent::Warp(const glm::vec3&) { Missing("Agent::Warp"); return false; }
bool Agent::OnMesh() const { Missing("Agent::OnMesh"); return false; }
bool Agent::Arrived() const { Missing("Agent::Arrived"); return true; }
float Agent::RemainingDistance() const { Missing("Agent::RemainingDistance"); return 0; }
static const NavPath none;
const NavPath& Agent::Path() const { Missing("Agent::Path"); return none; }
NavPath Agent::PathTo(const glm::vec3&) const { Missing("Agent::PathTo"); return {}; }
glm::vec3 Agent::SteeringTarget() const { Missing("Agent::SteeringTarget"); return object->Position(); }
glm::vec3 Agent::DesiredVelocity() const { Missing("Agent::DesiredVelocity"); return glm::vec3(0); }
void Agent::OnEnable() { Missing("Agent::OnEnable"); }
void Agent::OnDisable() { Missing("Agent::OnDisable"); }
void NavigationSurface::Rebuild() { Missing("NavigationSurface::Rebuild"); }
void NavigationSurface::OnEnable() { Missing("NavigationSurface::OnEnable"); }
void NavigationSurface::OnDisable() { Missing("NavigationSurface::OnDisable"); }
void NavigationObstacle::OnEnable() { Missing("NavigationObstacle::OnEnable"); }
void NavigationObstacle::OnDisable() { Missing("NavigationObstacle::OnDisable"); }

} // namespace engine
