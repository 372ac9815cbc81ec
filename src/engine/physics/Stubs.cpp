// These log their name when called, until they are built.
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"

namespace engine {

namespace {
// Has no memory of earlier calls, so a query asked in each frame warns in each frame.
void Missing(const char* name) { Log::Warning(std::string("not built yet: ") + name); }
} // namespace

// An empty list reads as "nothing touches", so callers can loop over it without a special case.
std::vector<Ref<Collider>> Physics::OverlapSphere(const glm::vec3&, float, int) { Missing("Physics::OverlapSphere"); return {}; }
std::vector<Ref<Collider>> Physics::OverlapBox(const glm::vec3&, const glm::vec3&, const glm::quat&, int) { Missing("Physics::OverlapBox"); return {}; }
std::vector<Ref<Collider>> Physics::OverlapCapsule(const glm::vec3&, const glm::vec3&, float, int) { Missing("Physics::OverlapCapsule"); return {}; }
std::vector<Ref<Collider>> Physics::Overlapping(const Ref<Collider>&, int) { Missing("Physics::Overlapping"); return {}; }
bool Physics::Touching(const Ref<Collider>&, const Ref<Collider>&) { Missing("Physics::Touching"); return false; }
// A default RayHit has no collider and therefore converts to false, the same as a ray that met
// nothing.
RayHit Physics::Ray(const glm::vec3&, const glm::vec3&, float, int) { Missing("Physics::Ray"); return {}; }
std::vector<RayHit> Physics::RayAll(const glm::vec3&, const glm::vec3&, float, int) { Missing("Physics::RayAll"); return {}; }
// False means a free line, in keeping with the empty ray answers.
bool Physics::LineBlocked(const glm::vec3&, const glm::vec3&, int) { Missing("Physics::LineBlocked"); return false; }
// Leaves Space::strangers as it is, so the layer filter's answers don't change.
void Physics::SetLayersMeet(int, int, bool) { Missing("Physics::SetLayersMeet"); }
// True fits the starting state, in which no bits are set in Space::strangers and all layers meet.
bool Physics::LayersMeet(int, int) { Missing("Physics::LayersMeet"); return true; }
void Body::Blast(float, const glm::vec3&, float) { Missing("Body::Blast"); }
void Body::OnEnable() { Missing("Body::OnEnable"); }
void Body::OnDisable() { Missing("Body::OnDisable"); }

} // namespace engine

namespace engine {
// Unlike the functions above, these stay silent when called.
void Collider::OnEnable() {}
void Collider::OnStart() {}
void Collider::OnDisable() {}
void Collider::OnDestroy() {}
void Collider::Changed() {}
// Giving back the point itself is also what Shape::ClosestPoint does for a point inside.
glm::vec3 Collider::ClosestPoint(const glm::vec3& world) const { return world; }
} // namespace engine
