#include "game/run/hud/WayCursor.h"

#include "engine/drawing/Camera.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/input/InputController.h"
#include "game/run/levels/MapEndPoint.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(WayCursor);

void WayCursor::OnUpdate() {
    constexpr double PATIENCE = 3;  // seconds without getting nearer
    constexpr float STEP = 0.5f;    // metres
    const Ref<Character> leader = InputController::Leader();
    const bool isCalm = GameManager::IsPlaying() && leader && !leader->isDying && EnemyGenerateManager::GroupCount() == 0;
    const Ref<Object> next = isCalm ? NextGoal(leader->object->Position()) : nullptr;
    const float distance = next ? glm::distance(next->Position(), leader->object->Position()) : 0;
    if (next != goal) isLost = false;
    if (next != goal || distance < nearest - STEP) {
        goal = next;
        nearest = distance;
        since = Time::now;
    }
    isLost |= goal && Time::now > since + PATIENCE;
    arrow->SetActive(isLost);
    if (isLost) PointAt(goal, leader->object->Position());
}

// The nearest gate to a room that still sleeps, or that room for who has passed it; after the last one the exit.
Ref<Object> WayCursor::NextGoal(const glm::vec3& from) const {
    const Ref<MapData> map = MapManager::instance ? MapManager::instance->mapData : nullptr;
    if (!map) return nullptr;
    const auto nearestTo = [](const glm::vec3& place, const std::vector<Ref<Object>>& some) {
        const auto distance = [&](const Ref<Object>& each) { return glm::distance(each->Position(), place); };
        const auto found = std::ranges::min_element(some, {}, distance);
        return found == some.end() ? Ref<Object>() : *found;
    };
    std::vector<Ref<Object>> goals;
    for (const Ref<Room>& each : map->rooms) {
        const Ref<EnemySpawnRoom> room = each.As<EnemySpawnRoom>();
        if (!room || !room->object->Active() || room->BlockDoorAnims.empty()) continue;
        if (room->isTriggered && !room->allClear) return nullptr;  // its next wave is on the way
        if (room->isTriggered || room->triggerLocked) continue;
        std::vector<Ref<Object>> doors;
        for (const Ref<ClipPlayer>& door : room->BlockDoorAnims) doors.push_back(door->object);
        const Ref<Object> gate = nearestTo(from, doors);
        const glm::vec3 inside = room->object->Position();
        goals.push_back(glm::distance(from, inside) < glm::distance(gate->Position(), inside) ? room->object : gate);
    }
    if (!goals.empty()) return nearestTo(from, goals);
    const Ref<MapEndPoint> exit = map->GetComponentInChildren<MapEndPoint>();
    return exit && exit->object->Active() ? exit->object : nullptr;
}

void WayCursor::PointAt(const Ref<Object>& place, const glm::vec3& from) {
    constexpr float REACH = 0.8f;  // of the way from the middle to the edge
    constexpr float SWING = 14;    // units, back and forth
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const glm::vec3 seen = camera->WorldToScreen(place->Position());
    const glm::vec2 half = camera->Size() * 0.5f, middle = (glm::vec2(seen) - half) * (seen.z < 0 ? -1.f : 1.f);
    const glm::vec2 way = middle + half - glm::vec2(camera->WorldToScreen(from));
    const float beyond = std::max(std::abs(middle.x) / half.x, std::abs(middle.y) / half.y) / REACH;
    const float turn = std::atan2(way.y, way.x), swing = SWING * std::sin(static_cast<float>(Time::now - since) * 5);
    GetComponent<Rect>()->SetPosition(middle / std::max(beyond, 1.f) + glm::vec2(std::cos(turn), std::sin(turn)) * swing);
    arrow->SetLocalEulerAngles({0, 0, glm::degrees(turn) - 90});
}

void WayCursor::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(arrow);
}

}  // namespace game
