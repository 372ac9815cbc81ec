#include "game/actions/moves/DashAttack.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(DashAttack);
REGISTER(SpeedDashAttack);

void DashAttack::Cast(const Ref<Character>& target) {
    if (isDashing) return;
    isDashing = true;
    SetUpWhenCast();
    if (!UnchangeSetMove) character->TryToSetAgent(/*isEnable=*/false, /*activeTrigger=*/true);
    StartDash(character, target);
    if (isSkill && actionBelongs == Side::Hero) Log::Info(character->object->name + " dashes at " + ToText(Time::now));
}

void DashAttack::StartDash(const Ref<Character>& unit, const Ref<Character>& target) {
    dasher = unit;
    unit->ForceStopRepel();
    unit->isRepelDisable = true;
    unit->actionManager->isLockingRotation = true;
    tempDashDuration = DashDuration;
    if (targetDistanceRelated && target) tempDashDuration *= 0.75f + 0.25f * glm::distance(object->Position(), target->object->Position());
    StopRoutine(dashCoroutine);
    if (object->Active()) dashCoroutine = StartRoutine(Dash(unit));
    else StopDashing();
}

glm::vec3 DashAttack::EndPoint(const Object& body) const {
    return body.Position() + (body.Forward() + body.Right() * SideDashFactor) * (tempDashDuration * DashSpeed);
}

// --- The way ---

Routine DashAttack::Dash(Ref<Character> unit) {
    constexpr float ARRIVED = 0.5f;   // metres
    constexpr float RECOVERY = 0.2f;  // seconds
    LeavePreviewBehind();
    spAdded = false;
    const double began = Time::now;
    const Ref<Object> body = unit->object;
    const glm::vec3 start = body->Position(), end = EndPoint(*body);
    const glm::vec3 heading = ActionUtility::Normalized({end.x - start.x, 0, end.z - start.z});

    while (ActionUtility::IsAhead(began + tempDashDuration) && !(confirmPosition && glm::distance(body->Position(), end) <= ARRIVED)) {
        if (!unit || unit->isDying || GameManager::instance->currGameState != GameManager::GameState::Playing) {
            StopDashing();
            co_return;
        }
        const glm::vec3 next = lerpMotion ? glm::mix(body->Position(), end, std::min(std::abs(DashSpeed / 40), 1.f))
                                          : glm::mix(start, end, static_cast<float>(Time::now - began) / tempDashDuration);
        DaulDamageInRange(damageRange);
        for (const DamageRange& range : damageRanges) DaulDamageInRange(range);
        unit->UpdateCachedPosition();
        const std::optional<glm::vec3> place = Step(*unit, next, heading);
        if (!place) {
            if (unit->charAnim) unit->charAnim->SetTrigger("EndJump");
            if (!UnchangeSetMove) unit->actionManager->SetMoveEnable(1);
            break;
        }
        body->SetPosition(*place);
        if (actionBelongs == Side::Hero && unit->group) unit->group->MoveToDirection(body->Forward());
        do {
            co_await NextFrame();
        } while (Time::delta == 0);
    }

    TakePreviewBack();
    unit->actionManager->isLockingRotation = false;
    co_await Seconds(RECOVERY);
    BackToIdleState(unit);
}

std::optional<glm::vec3> DashAttack::Step(const Character& unit, glm::vec3 next, const glm::vec3& heading) const {
    if (ignoreNavMesh) return next;
    const RayHit ground = Physics::Ray(next + heading * 0.5f + glm::vec3(0, 2, 0), {0, -1, 0}, 2.3f, ReferenceAssets::GROUND_LAYER);
    if (!ground) {
        Log::Info(unit.object->name + ": Ground failed");
        return std::nullopt;
    }
    const glm::vec3 here = unit.object->Position();
    if (Physics::Ray(here + ActionUtility::ABOVE_FLOOR, heading, glm::distance(here, next), ReferenceAssets::WORLD_AND_PROP_LAYER))
        return std::nullopt;
    if (!Navigation::HasGround(ground.point, 0.2f)) return std::nullopt;
    next.y = ground.point.y + 0.02f;
    if (unit.WouldFallAt(next)) return std::nullopt;  // a long step may cross a corner of lava
    return next;
}

// --- Its end ---

void DashAttack::StopDashing() {
    TakePreviewBack();
    StopRoutine(dashCoroutine);
    const Ref<Character> unit = dasher.IsSet() ? dasher : character;
    if (unit) unit->actionManager->isLockingRotation = false;
    BackToIdleState(unit);
}

void DashAttack::BackToIdleState(const Ref<Character>& unit) {
    isDashing = false;
    dasher = nullptr;
    if (!unit) return;
    unit->isRepelDisable = false;
    if (!dashFinishWarpNavMesh || !unit->agent || !unit->agent->Enabled()) return;
    if (const std::optional<glm::vec3> ground = Navigation::NearestPoint(unit->object->Position(), 3)) unit->agent->Warp(*ground);
}

void DashAttack::OnDisable() {
    if (dasher.IsSet()) StopDashing();
}

void DashAttack::LeavePreviewBehind() {
    if (!actionAreaPreviewGO || actionAreaPreviewOriParent.IsSet()) return;
    actionAreaPreviewOriParent = actionAreaPreviewGO->Parent();
    actionAreaPreviewGOOriLocalPos = actionAreaPreviewGO->LocalPosition();
    actionAreaPreviewGOOriLocalRotate = actionAreaPreviewGO->LocalRotation();
    actionAreaPreviewGO->SetParent(nullptr);
}

void DashAttack::TakePreviewBack() {
    const Ref<Object> parent = std::exchange(actionAreaPreviewOriParent, nullptr);
    if (!parent.IsSet() || !actionAreaPreviewGO) return;
    if (!parent) return Destroy(actionAreaPreviewGO);
    actionAreaPreviewGO->SetActive(false);
    actionAreaPreviewGO->SetParent(parent);
    actionAreaPreviewGO->SetLocalPosition(actionAreaPreviewGOOriLocalPos);
    actionAreaPreviewGO->SetLocalRotation(actionAreaPreviewGOOriLocalRotate);
}

// --- Hits ---

void DashAttack::DaulDamageInRange(const DamageRange& range) {
    if (HitAllIn(range, /*announcesHits=*/false) && !std::exchange(spAdded, true)) GainSP(ActionSpRate * spRate);
}

glm::vec3 DashAttack::PushOn(const Ref<Character>& victim, const Ref<Object>& origin) const {
    return forceOpponentDirection ? Character::DamageForce(origin, nullptr, RepelForce()) : CharactorAction::PushOn(victim, origin);
}

void DashAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(damageRange, damageRanges, DashSpeed, DashDuration, SideDashFactor, lerpMotion, targetDistanceRelated, confirmPosition);
    FIELDS(ignoreNavMesh, dashFinishWarpNavMesh, forceOpponentDirection, UnchangeSetMove);
    CALLS(StopDashing);
}

// --- By speed ---

void SpeedDashAttack::OnCreate() {
    DashAttack::OnCreate();
    damageRate = damageRange.damageRate;
    for (const DamageRange& range : damageRanges) damageRates.push_back(range.damageRate);
}

void SpeedDashAttack::Cast(const Ref<Character>& target) {
    constexpr float HARMLESS = 5;  // metres a second
    const float share = glm::clamp((character->agent->speed - HARMLESS) * scale, 0.f, 1.f);
    damageRange.damageRate = damageRate * share;
    for (std::size_t i = 0; i < damageRates.size(); ++i) damageRanges.at(i).damageRate = damageRates[i] * share;
    DashAttack::Cast(target);
}

void SpeedDashAttack::Describe(Fields& f) {
    DashAttack::Describe(f);
    FIELDS(scale);
}

}  // namespace game
