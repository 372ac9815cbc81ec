#include "game/run/hud/WayCursor.h"

#include "engine/drawing/Camera.h"
#include "engine/views/Views.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/input/InputController.h"
#include "game/run/levels/MapEndPoint.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(WayCursor);

void WayCursor::OnUpdate() {
    constexpr double PATIENCE = 3;  // seconds without getting nearer
    constexpr float STEP = 0.5f;    // metres
    const Ref<Character> leader = InputController::Leader();
    const bool isCalm = GameManager::IsPlaying() && leader && !leader->isDying && EnemyGenerateManager::GroupCount() == 0;
    const std::optional<glm::vec3> next = isCalm ? NextGoal(leader->object->Position()) : std::nullopt;
    const NavPath way = next ? Navigation::FindPath(leader->object->Position(), *next) : NavPath();
    if (next && way.corners.empty()) return;  // no way begins in mid-leap
    const float distance = way.Length();
    if (next != goal) isLost = false;
    if (next != goal || distance < nearest - STEP) {
        goal = next;
        nearest = distance;
        since = Time::now;
    }
    isLost |= goal && Time::now > since + PATIENCE;
    arrow->SetActive(isLost && !TutorialManager::IsSpeaking());  // a message would lie over it
    if (isLost) PointAt(NextTurn(way), leader->object->Position());
}

// Or the end. One that the leader is about to take tells him nothing more.
glm::vec3 WayCursor::NextTurn(const NavPath& way) {
    constexpr float TAKEN = 1.5f;  // metres
    const auto isAhead = [&](const glm::vec3& corner) { return glm::distance(corner, way.corners.front()) > TAKEN; };
    const auto turn = std::ranges::find_if(way.corners, isAhead);
    return turn == way.corners.end() ? way.corners.back() : *turn;
}

// The nearest room that still sleeps; after the last one the exit.
std::optional<glm::vec3> WayCursor::NextGoal(const glm::vec3& from) const {
    const Ref<MapData> map = MapManager::instance ? MapManager::instance->mapData : nullptr;
    if (!map) return std::nullopt;
    std::optional<glm::vec3> best;
    for (const Ref<Room>& each : map->rooms) {
        const Ref<EnemySpawnRoom> room = each.As<EnemySpawnRoom>();
        if (!room || !room->object->Active() || room->BlockDoorAnims.empty()) continue;
        if (room->isTriggered && !room->allClear) return std::nullopt;  // its next wave is on the way
        if (room->isTriggered || room->triggerLocked) continue;
        const glm::vec3 inside = room->object->Position();
        if (!best || glm::distance(inside, from) < glm::distance(*best, from)) best = inside;
    }
    if (best) return best;
    const Ref<MapEndPoint> exit = map->GetComponentInChildren<MapEndPoint>();
    return exit && exit->object->Active() ? std::optional(exit->object->Position()) : std::nullopt;
}

void WayCursor::PointAt(const glm::vec3& place, const glm::vec3& from) {
    constexpr float REACH = 0.8f;  // of the way from the middle to the edge
    constexpr float SWING = 14;    // units, back and forth
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const glm::vec3 seen = camera->WorldToScreen(place);
    const glm::vec2 half = camera->Size() * 0.5f, middle = (glm::vec2(seen) - half) * (seen.z < 0 ? -1.f : 1.f);
    const glm::vec2 way = middle + half - glm::vec2(camera->WorldToScreen(from));
    const float beyond = std::max(std::abs(middle.x) / half.x, std::abs(middle.y) / half.y) / REACH;
    const float turn = std::atan2(way.y, way.x), swing = SWING * std::sin(static_cast<float>(Time::now - since) * 5);
    GetComponent<Rect>()->Follow(middle / std::max(beyond, 1.f) + glm::vec2(std::cos(turn), std::sin(turn)) * swing);
    arrow->SetLocalEulerAngles({0, 0, glm::degrees(turn) - 90});
}

void WayCursor::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(arrow);
}

}  // namespace game
