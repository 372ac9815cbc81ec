// How the party walks: the leader where the stick points, the others in formation.
#include "game/control/groups/HeroGroup.h"

#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Boss.h"
#include "game/run/flow/QuestManager.h"

namespace game {

namespace {

constexpr float GROUND_REACH = 5;  // metres within which ground is looked for

float MetresTo(const Character& member, const Ref<Object>& place) { return glm::distance(member.object->Position(), place->Position()); }

// Where a steered member heads for: some steps ahead, so that it finds its way around corners, posts and stones.
std::optional<glm::vec3> GroundAhead(const Character& member, const glm::vec3& direction) {
    constexpr float AHEAD = 2.5f, ONE_STEP = 0.4f, LONGEST_WAY = 5.5f;  // metres
    const glm::vec3 place = member.object->Position();
    const std::optional<glm::vec3> far = Navigation::NearestPoint(place + direction * AHEAD, GROUND_REACH);
    if (!far || !member.isLeader) return far;
    const NavPath way = member.agent->PathTo(*far);
    if (way.Complete() && way.Length() <= LONGEST_WAY) return far;
    // That place lies behind a wall. The hero slides along it instead of setting out on a way round of its own.
    return Navigation::NearestPoint(place + direction * ONE_STEP, GROUND_REACH);
}

// None waits in the water, in a wall or behind one: he would stand in the leader's way or out of sight, and never fight.
bool IsBeside(const Character& leader, const glm::vec3& place) {
    constexpr float ASIDE = 1, DETOUR = 1;                      // metres
    if (!leader.agent || !leader.agent->OnMesh()) return true;  // it leaps
    const NavPath way = leader.agent->PathTo(place);
    return way.Complete() && glm::distance(way.corners.back(), place) < ASIDE &&
           way.Length() < glm::distance(leader.object->Position(), place) + DETOUR;
}

}  // namespace

void HeroGroup::MoveToDirection(const glm::vec3& dir) {
    if (const Ref<Character> leader = Leader()) PlaceAheadOfLeader(dir, leader->moveToDirMultiplier);
}

// --- The formation ---

void HeroGroup::ResetFollowingPoints() {
    for (const Ref<Character>& follower : Followers()) {
        follower->ForceStopRepel();
        const glm::vec3 place = object->Position() + NewLocalPosition(follower);
        follower->followingPoint->SetPosition(place);
        const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, GROUND_REACH);
        if (ground && follower->agent && follower->agent->Warp(*ground)) continue;
        Log::Info("Cannot warp");
        follower->object->SetPosition(place);
    }
}

// The point is dragged along when it falls behind, steps aside when the group walks over it, and goes round it to where one can stand.
void HeroGroup::UpdateFollowingPoint(const Ref<Character>& member) {
    constexpr float NEAREST_SQUARED = 3, TURN = 150;  // degrees, so that it looks everywhere, first across
    if (member->isLeader) return;
    const float farthest = characters.size() < LARGE_PARTY ? 3 : 4;  // metres
    const glm::vec3 point = member->followingPoint->Position(), centre = object->Position();
    const float squared = glm::dot(centre - point, centre - point);
    if (squared > farthest * farthest) member->followingPoint->SetPosition(glm::mix(point, centre, std::min(2 * Time::delta, 1.f)));
    else if (squared < NEAREST_SQUARED) member->followingPoint->SetPosition(centre + NewLocalPosition(member));
    else if (!IsBeside(*Leader(), point)) member->followingPoint->SetPosition(centre + RotationOf({0, TURN, 0}) * (point - centre));
}

// Beside a hero who walks or fights they stay close: who runs ahead falls. A short stop, as before a red area, is no rest.
float HeroGroup::Sight() const {
    constexpr double REST = 2;  // seconds
    return Time::now - lastDeed > REST ? std::max(actionRange, restingRange) : actionRange;
}

// --- Each frame ---

void HeroGroup::MoveAllMemeber() {
    const Ref<Character> leader = Leader();
    if (!leader) return;
    if (leader->isForceMoving || leader->currTarget) lastDeed = Time::now;
    if (leader->isRepeling) return;
    for (const Ref<Character>& member : std::vector(characters))
        if (member) World::Try(member->object, [&] { MoveMember(member, *leader); });
}

void HeroGroup::MoveMember(const Ref<Character>& member, const Character& leader) {
    constexpr float IN_THE_WAY = 0.7f;  // metres from the leader
    UpdateFollowingPoint(member);
    if (GroupMoveIgnoreCase(*member)) return;
    const float speed = member->finalMovingSpeed * (MoveTowardsBossSlowDownDetermine(*member) ? 0.5f : 1);
    const bool follows = member != &leader;
    if (follows && (member->isAutoFollowing || member->isForceBacking)) return CharacterAutoBackToFollowingPoint(member, speed);

    if (member->isForceMoving) CharacterForceMoving(member, speed);
    else member->agent->speed = leader.finalMovingSpeed;
    if (member->allowForceBacking)
        member->isForceBacking = MetresTo(*member, object) > 2 * actionRange || (follows && MetresTo(*member, leader.object) < IN_THE_WAY);
}

bool HeroGroup::GroupMoveIgnoreCase(Character& member) const {
    constexpr float SIGHT = 20;  // metres
    if (member.ignoreFollowingPoint) return true;
    if (member.ignoreFollowingPointWhenBattle) {
        if (!member.currTarget)
            member.currTarget = member.actionManager->GetNearestOpponentInRange(SIGHT, /*canTargetImmune=*/false, /*checkRayCast=*/true);
        if (member.currTarget) return true;
    }
    if (member.isDying || member.stunTimer > 0 || !member.agent || !member.agent->IsActive()) return true;
    if (member.agent->OnMesh()) return false;

    std::optional<glm::vec3> ground = Navigation::NearestPoint(member.object->Position(), GROUND_REACH);
    if (!ground) ground = Navigation::NearestPoint(characters.front()->object->Position(), GROUND_REACH);
    if (ground) member.agent->Warp(*ground);
    else Log::Error("Agent is enable but not on NavMesh");
    return !ground;
}

bool HeroGroup::MoveTowardsBossSlowDownDetermine(const Character& member) const {
    constexpr float SIGHT = 8;  // metres
    if (!QuestManager::instance || !QuestManager::instance->isBossState) return false;
    if (member.isLeader || !member.actionManager->isMoveImmediately || currMovingDir == glm::vec3(0)) return false;
    // From the knees: at the very ground a ray only grazes a round body.
    const glm::vec3 from = member.object->Position() + glm::vec3(0, 0.5f, 0);
    for (const float degrees : {20.f, -20.f}) {
        const RayHit hit = Physics::Ray(from, RotationOf({0, degrees, 0}) * currMovingDir, SIGHT, CharactorAction::ENEMY_MASK);
        if (hit && hit.collider->GetComponent<Boss>()) return true;
    }
    return false;
}

void HeroGroup::CharacterAutoBackToFollowingPoint(const Ref<Character>& follower, float speed) {
    constexpr float POINT_REACH = 3, FULL_HURRY = 4;  // metres
    follower->agent->stopped = false;
    if (!follower->autoMoveStartTrigger) {
        follower->autoMoveStartTrigger = MetresTo(*follower, follower->followingPoint) > 1;
    } else if (const auto point = Navigation::NearestPoint(follower->followingPoint->Position(), POINT_REACH)) {
        follower->agent->SetDestination(*point);
        FetchIfCutOff(follower, *point);
        const float behind = glm::distance(follower->object->Position(), *point);
        follower->agent->speed = speed * (0.5f + 0.35f * std::min(behind, FULL_HURRY));
    }
    if (MetresTo(*follower, object) < actionRange) follower->isForceBacking = false;
}

void HeroGroup::CharacterForceMoving(const Ref<Character>& member, float speed) {
    member->agent->stopped = false;
    member->agent->speed = member->isLeader ? speed : std::min(member->actionManager->ForceMoveIndex, 1.f) * speed;
    const std::optional<glm::vec3> point = GroundAhead(*member, currMovingDir);
    if (!point) return;
    member->agent->SetDestination(*point);
    if (!member->isLeader) FetchIfCutOff(member, *point);
}

// Its place may lie behind a door that has closed: nobody is sent where the leader couldn't walk.
void HeroGroup::FetchIfCutOff(const Ref<Character>& follower, const glm::vec3& place) const {
    const Ref<Character> leader = Leader();
    if (!leader->agent->OnMesh() || follower->agent->PathTo(place).Complete()) return;
    TeleportIfPathBroken(follower, leader->agent->PathTo(place).Complete() ? place : leader->object->Position());
}

void HeroGroup::GameEndMovingAll(const glm::vec3& position) {
    if (const Ref<Character> leader = Leader()) leader->ForceStopRepel();
    for (const Ref<Character>& follower : Followers()) {
        if (!follower->agent || !follower->agent->IsActive()) continue;
        follower->agent->SetDestination(position);
        follower->followingPoint->SetPosition(position);
    }
}

}  // namespace game
