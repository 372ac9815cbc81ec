#include "engine/physics/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Body.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Space.h"

namespace engine {

namespace {
REGISTER(SphereCollider);
REGISTER(BoxCollider);
REGISTER(CapsuleCollider);

glm::vec3 Scale(const Object& object) { return glm::abs(object.WorldScale()); }
}  // namespace

void Collider::SetTrigger(bool trigger) {
    isTrigger = trigger;
    Changed();
}

void Collider::SetCenter(const glm::vec3& local) {
    center = local;
    Changed();
}

void Collider::Changed() { Space::Changed(*this); }

void Collider::OnEnable() {
    Space::Add(*this);
    proxy->started = begun;
}

void Collider::OnStart() {
    begun = true;
    if (proxy) proxy->started = true;
}

void Collider::OnDisable() {
    Contacts::EndAll(*this);
    Space::Remove(*this);
}

glm::vec3 Collider::ClosestPoint(const glm::vec3& world) const { return WorldShape().ClosestPoint(world); }

Ref<Body> Collider::AttachedBody() const { return object->GetComponentInParent<Body>(); }

void Collider::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(isTrigger, center);
    if (f.Reading()) Changed();
}

void SphereCollider::SetRadius(float metres) {
    radius = metres;
    Changed();
}

Shape SphereCollider::WorldShape() const {
    const glm::vec3 scale = Scale(*object);
    return {object->TransformPoint(Center()), object->Rotation(), glm::vec3(0), std::abs(radius) * std::max({scale.x, scale.y, scale.z})};
}

void SphereCollider::Describe(Fields& f) {
    FIELDS(radius);
    Collider::Describe(f);
}

void BoxCollider::SetSize(const glm::vec3& metres) {
    size = metres;
    Changed();
}

Shape BoxCollider::WorldShape() const {
    return {object->TransformPoint(Center()), object->Rotation(), glm::abs(size) * Scale(*object) / 2.f, 0};
}

void BoxCollider::Describe(Fields& f) {
    FIELDS(size);
    Collider::Describe(f);
}

void CapsuleCollider::SetRadius(float metres) {
    radius = metres;
    Changed();
}

Shape CapsuleCollider::WorldShape() const {
    const glm::vec3 scale = Scale(*object);
    const float worldRadius = std::abs(radius) * std::max(scale.x, scale.z);
    const float half = std::max(0.f, std::abs(height) * scale.y / 2 - worldRadius);
    return {object->TransformPoint(Center()), object->Rotation(), {0, half, 0}, worldRadius};
}

void CapsuleCollider::Describe(Fields& f) {
    FIELDS(radius, height);
    Collider::Describe(f);
}

}  // namespace engine
