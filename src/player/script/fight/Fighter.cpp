#include "player/script/fight/Fighter.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/views/input/Finger.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/camera/CameraController.h"
#include "game/run/items/PotionItem.h"
#include "game/run/levels/MapEndPoint.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"

namespace script {

using namespace game;

namespace {

constexpr glm::vec2 FREE_SPOT{540, 500};  // of the screen, where no button lies

void LetGo() { Finger::Stick(glm::vec2(0)); }

// The stick points as the screen shows the world.
void Steer(const glm::vec3& direction) {
    const glm::vec3 right = CameraController::instance->cameraStand->Right(), ahead(-right.z, 0, right.x);
    const glm::vec2 push(glm::dot(direction, right), glm::dot(direction, ahead));
    Finger::Stick(glm::length(push) > 0 ? glm::normalize(push) : push);
}

std::vector<Ref<Character>> LivingFoes() {
    std::vector<Ref<Character>> foes;
    for (const auto& group : EnemyGenerateManager::instance->enemyGroups)
        if (const Ref<Character> foe = group ? group->Leader() : nullptr; foe && !foe->isDying && foe->object->Active())
            foes.push_back(foe);
    return foes;
}

// By the way there; what can't be walked to comes last. None of none.
template <class T> Ref<T> Nearest(const std::vector<Ref<T>>& things, const glm::vec3& from) {
    constexpr float CUT_OFF = 1000;
    Ref<T> nearest;
    float least = 0;
    for (const Ref<T>& thing : things) {
        const NavPath way = Navigation::FindPath(from, thing->object->Position());
        const float length = way.Complete() ? way.Length() : CUT_OFF + glm::distance(from, thing->object->Position());
        if (nearest && length >= least) continue;
        nearest = thing;
        least = length;
    }
    return nearest;
}

// Metres, of the attack that the unit makes by itself.
float ReachOf(const Character& unit) {
    for (const auto& situation : unit.actionManager->actions)
        if (situation && situation->condition == ActionSituation::Condition::OpponentInRange && situation->action)
            return situation->action->actionRange;
    return unit.group->actionRange;
}

float GapTo(const Character& foe, const glm::vec3& from) {
    const Ref<Collider> body = foe.GetComponent<Collider>();
    const glm::vec3 gap = (body ? body->ClosestPoint(from + glm::vec3(0, 0.5f, 0)) : foe.object->Position()) - from;
    return std::hypot(gap.x, gap.z);
}

}  // namespace

void Fighter::Act(Character& leader) {
    const glm::vec3 here = leader.object->Position();
    dangers.Look();
    WatchFoes();
    if (Dodge(here)) return;
    if (const Ref<Character> foe = Nearest(LivingFoes(), here)) Attack(leader, *foe);
    else WalkOn(leader);
}

void Fighter::WatchFoes() {
    float sum = 0;
    for (const Ref<Character>& foe : LivingFoes()) {
        const Ref<Boss> boss = foe.As<Boss>();
        sum += boss ? -boss->receivedDamage : foe->HP;  // that of a raid has too many HP for a hit to show
    }
    if (sum < std::exchange(foesHP, sum)) NoteProgress();
}

// Then it takes the pools, and goes nearer to its foe.
bool Fighter::IsImpatient() const { return SecondsWithoutProgress() > 4; }

bool Fighter::Dodge(const glm::vec3& here) {
    if (!dangers.IsRed(here) && (!dangers.IsInPool(here) || IsImpatient())) return false;
    const std::optional<glm::vec3> refuge = dangers.Refuge(here);
    if (!refuge) return false;
    intent = "dodging";
    Steer(*refuge - here);
    return true;
}

// --- Fighting ---

void Fighter::Attack(Character& leader, const Character& foe) {
    constexpr float TOUCHING = 0.55f;  // metres
    intent = "fighting " + foe.object->name;
    const glm::vec3 here = leader.object->Position();
    constexpr double AT_A_LOSS = 10;  // seconds; then it goes all the way, which frees a puppet that sand or a fence holds back
    if (SecondsWithoutProgress() > AT_A_LOSS && GapTo(foe, here) >= TOUCHING) return WalkTo(here, foe.object);
    const float reach = ReachOf(leader) * (IsImpatient() ? 0.5f : 0.88f);  // from middle to middle
    const bool isNear = glm::distance(here, foe.object->Position()) < reach || GapTo(foe, here) < TOUCHING;
    const bool isInReach = isNear && !leader.actionManager->HasObstruction(foe.object);
    if (!isInReach && !leader.actionManager->isTakingAction) return WalkTo(here, foe.object);
    LetGo();
    if (isInReach) UseSkill(leader);
}

void Fighter::UseSkill(Character& leader) {
    constexpr float NOTICES = 0.25f;  // chance at each look that it sees the bar blink
    constexpr float HOLDS = 0.25f;    // share of its skills
    const Ref<SkillSystem> skills = leader.skillSystem;
    if (!skills || skills->isUsingSkill || skills->skillRequireSP <= 0 || skills->currSP < skills->skillRequireSP) return;
    if (chance.NextReal() > NOTICES) return;
    const bool holds = leader.actionManager->CheckCanHold() && chance.NextReal() < HOLDS;
    World::Run(0.04);  // the stick comes to rest
    Finger::Pointer("down", FREE_SPOT);
    if (holds) World::Run(1.2);
    Finger::Pointer("up", FREE_SPOT);
}

// --- Walking ---

void Fighter::WalkOn(Character& leader) {
    const glm::vec3 here = leader.object->Position();
    const Ref<Object> map = MapManager::instance->mapData->object;
    std::vector<Ref<Room>> ahead;
    for (const Ref<Room>& room : map->GetComponentsInChildren<Room>(/*inactiveToo=*/false)) {
        const Ref<EnemySpawnRoom> fight = room.As<EnemySpawnRoom>();
        if (fight && fight->isTreasureEnemyTrigger && !fight->HasDoors()) continue;  // a nook beside the way
        if (fight && fight->isTriggered && !fight->allClear) {
            intent = "waiting for the end of " + room->object->name;
            return LetGo();
        }
        if (!room->isTriggered && !room->triggerLocked) ahead.push_back(room);
    }
    Ref<Component> goal = Nearest(ahead, here);
    if (!goal && leader.HP < leader.Final(BuffType::MaxHP) * 0.9f && !IsImpatient())
        goal = Nearest(map->GetComponentsInChildren<PotionItem>(/*inactiveToo=*/false), here);
    if (!goal) goal = Nearest(map->GetComponentsInChildren<MapEndPoint>(/*inactiveToo=*/false), here);
    intent = goal ? "walking to " + goal->object->name : "looking for an exit";
    if (goal) WalkTo(here, goal->object);
    else LetGo();
}

void Fighter::WalkTo(const glm::vec3& here, const Ref<Object>& goal) {
    constexpr float REACHED = 0.35f, NEARER = 0.5f;  // metres
    const NavPath way = Navigation::FindPath(here, goal->Position());
    const auto [nearest, isNew] = nearestWays.try_emplace(goal, way.Length());
    if (way.Length() < nearest->second - NEARER) {
        nearest->second = way.Length();
        NoteProgress();
    }
    const auto corner = std::ranges::find_if(way.corners, [&](const glm::vec3& each) { return glm::distance(each, here) > REACHED; });
    const glm::vec3 ahead = (corner == way.corners.end() ? goal->Position() : *corner) - here;
    if (ahead.x == 0 && ahead.z == 0) return LetGo();
    const glm::vec3 direction = AroundPools(here, glm::normalize(glm::vec3(ahead.x, 0, ahead.z)));
    if (dangers.IsRed(here + direction * 0.7f) && !dangers.IsRed(here)) LetGo();
    else Steer(direction);
}

glm::vec3 Fighter::AroundPools(const glm::vec3& here, const glm::vec3& direction) const {
    if (IsImpatient()) return direction;
    for (const float degrees : {0.f, 35.f, -35.f, 70.f, -70.f, 95.f, -95.f}) {
        const glm::vec3 turned = RotationOf({0, degrees, 0}) * direction, step = here + turned * 0.8f;
        if (!dangers.IsInPool(step) && (degrees == 0 || Navigation::HasGround(step, 0.2f))) return turned;
    }
    return direction;
}

}  // namespace script
