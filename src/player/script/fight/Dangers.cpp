#include "player/script/fight/Dangers.h"

#include <limits>

#include "engine/drawing/renderers/GroundPreview.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "game/run/hazards/ContactTraps.h"

namespace script {

using namespace engine;

namespace {

constexpr float BERTH = 0.6f;  // metres that a hero's middle keeps from an edge

bool LooksRed(const glm::vec4& colour) { return colour.r > 0.7f && colour.g < 0.5f && colour.b < 0.5f; }

bool Covers(const GroundPreview& area, const glm::vec3& place) {
    const glm::vec3 scale = area.object->WorldScale(), local = glm::inverse(area.object->Rotation()) * (place - area.object->Position());
    const glm::vec2 size = area.size * glm::vec2(scale.x, scale.z);
    if (area.shape == GroundPreview::Shape::Path)
        return std::abs(local.x) < size.x / 2 + BERTH && local.z > -BERTH && local.z < size.y + BERTH;
    const float distance = std::hypot(local.x, local.z);
    if (distance > size.x / 2 + BERTH) return false;
    if (area.shape == GroundPreview::Shape::Circle || distance < BERTH) return true;
    return std::abs(std::atan2(local.x, local.z)) < glm::radians(area.angle) / 2 + BERTH / distance;
}

}  // namespace

void Dangers::Look() {
    constexpr double REACTION = 0.2;  // seconds
    const auto before = std::exchange(noticedAt, {});
    for (const Ref<GroundPreview>& area : FindAll<GroundPreview>()) {
        if (!LooksRed(area->colour)) continue;
        if (const auto known = before.find(area); known != before.end()) noticedAt.insert(*known);
        else noticedAt[area] = chance.NextReal() < care ? Time::now + REACTION : std::numeric_limits<double>::infinity();
    }
    pools.clear();
    for (const Ref<game::ContinueDamageTrap>& pool : FindAll<game::ContinueDamageTrap>()) pools.push_back(pool->m_Collider);
    for (const Ref<game::SpikeObstacle>& spikes : FindAll<game::SpikeObstacle>()) pools.push_back(spikes->GetComponent<Collider>());
    for (const Ref<game::DamageTrap>& blade : FindAll<game::DamageTrap>())
        if (blade->isActived) pools.push_back(blade->GetComponent<Collider>());
    for (const Ref<game::SpikeTrap>& bed : FindAll<game::SpikeTrap>())
        if (bed->isActived) pools.push_back(bed->spike->GetComponent<Collider>());
}

bool Dangers::IsRed(const glm::vec3& place) const {
    return std::ranges::any_of(noticedAt, [&](const auto& entry) { return entry.second <= Time::now && Covers(*entry.first, place); });
}

bool Dangers::IsInPool(const glm::vec3& place) const {
    return std::ranges::any_of(pools, [&](const Ref<Collider>& pool) { return glm::distance(pool->ClosestPoint(place), place) < BERTH; });
}

std::optional<glm::vec3> Dangers::Refuge(const glm::vec3& from) const {
    constexpr int DIRECTIONS = 12;
    constexpr float FARTHEST = 5, DETOUR = 1.2f;
    for (float distance = 0.8f; distance < FARTHEST; distance += 0.6f) {
        for (int i = 0; i < DIRECTIONS; ++i) {
            const glm::vec3 place = from + RotationOf({0, 360.f * static_cast<float>(i) / DIRECTIONS, 0}) * glm::vec3(0, 0, distance);
            if (IsRed(place) || IsInPool(place) || !Navigation::HasGround(place, 0.2f)) continue;
            if (const NavPath way = Navigation::FindPath(from, place); way.Complete() && way.Length() < distance * DETOUR) return place;
        }
    }
    return std::nullopt;
}

}  // namespace script
