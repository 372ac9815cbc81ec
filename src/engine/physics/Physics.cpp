#include "engine/physics/Physics.h"

#include <algorithm>

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/quaternion.hpp>

#include "engine/physics/Space.h"

namespace engine {

namespace {
bool Counts(const Space::Proxy& proxy, int mask) {
    return proxy.collider->IsAlive() && (static_cast<unsigned>(mask) >> (proxy.collider->object->layer & 31) & 1u);
}

std::vector<Ref<Collider>> Touching(const Shape& shape, int mask, const Collider* but = nullptr) {
    static std::vector<Space::Proxy*> near;
    near.clear();
    Space::Near(shape.center, shape.Reach(), near);
    std::erase_if(
        near, [&](const Space::Proxy* proxy) { return proxy->collider == but || !Counts(*proxy, mask) || !Touch(shape, proxy->shape); });
    std::sort(near.begin(), near.end(), [](auto* a, auto* b) { return a->number < b->number; });
    std::vector<Ref<Collider>> found;
    found.reserve(near.size());
    for (const Space::Proxy* proxy : near) found.emplace_back(proxy->collider);
    return found;
}
}  // namespace

std::vector<Ref<Collider>> Physics::OverlapSphere(const glm::vec3& center, float radius, int mask) {
    return Touching({center, {1, 0, 0, 0}, glm::vec3(0), std::max(0.f, radius)}, mask);
}

std::vector<Ref<Collider>> Physics::OverlapBox(const glm::vec3& center, const glm::vec3& halfSize, const glm::quat& rotation, int mask) {
    return Touching({center, rotation, glm::abs(halfSize), 0}, mask);
}

std::vector<Ref<Collider>> Physics::OverlapCapsule(const glm::vec3& from, const glm::vec3& to, float radius, int mask) {
    const float length = glm::distance(from, to);
    const glm::quat upright = length > 1e-6f ? glm::rotation(glm::vec3(0, 1, 0), (to - from) / length) : glm::quat(1, 0, 0, 0);
    return Touching({(from + to) / 2.f, upright, {0, length / 2, 0}, std::max(0.f, radius)}, mask);
}

std::vector<Ref<Collider>> Physics::Overlapping(const Ref<Collider>& collider, int mask) {
    return collider ? Touching(collider->WorldShape(), mask, collider.Get()) : std::vector<Ref<Collider>>();
}

std::vector<RayHit> Physics::RayAll(const glm::vec3& from, const glm::vec3& direction, float metres, int mask) {
    std::vector<RayHit> hits;
    const float length = glm::length(direction);
    if (!(length > 0) || !(metres > 0)) return hits;
    const glm::vec3 way = direction / length;
    metres = std::min(metres, 1e5f);  // "for ever" would lose the precision of what is near
    static std::vector<Space::Proxy*> near;
    near.clear();
    Space::Along(from, from + way * metres, near);
    std::sort(near.begin(), near.end(), [](auto* a, auto* b) { return a->number < b->number; });
    for (const Space::Proxy* proxy : near) {
        if (proxy->collider->IsTrigger() || !Counts(*proxy, mask)) continue;
        if (const auto hit = RayInto(proxy->shape, from, way, metres))
            hits.push_back({proxy->collider, from + way * hit->distance, hit->normal, hit->distance});
    }
    std::stable_sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
    return hits;
}

RayHit Physics::Ray(const glm::vec3& from, const glm::vec3& direction, float metres, int mask) {
    std::vector<RayHit> hits = RayAll(from, direction, metres, mask);
    return hits.empty() ? RayHit() : hits.front();
}

bool Physics::LineBlocked(const glm::vec3& from, const glm::vec3& to, int mask) {
    return bool(Ray(from, to - from, glm::distance(from, to), mask));
}

void Physics::SetLayersMeet(int a, int b, bool meet) {
    if (a < 0 || a > 31 || b < 0 || b > 31) throw std::out_of_range("layers go from 0 to 31");
    const std::uint32_t bitA = 1u << a, bitB = 1u << b;
    Space::strangers[a] = meet ? Space::strangers[a] & ~bitB : Space::strangers[a] | bitB;
    Space::strangers[b] = meet ? Space::strangers[b] & ~bitA : Space::strangers[b] | bitA;
    for (Space::Proxy* proxy : Space::All()) proxy->changed = true;
}

}  // namespace engine
