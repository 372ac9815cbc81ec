// How a unit is pushed, falls, stands still and turns.
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Character.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {

glm::vec3 Level(const glm::vec3& direction) {
    const glm::vec3 flat(direction.x, 0, direction.z);
    const float length = glm::length(flat);
    return length > 1e-5f ? flat / length : glm::vec3(0);
}

glm::vec3 Blend(const glm::vec3& direction, const glm::vec3& forward, float share) {
    return share > 0 ? (1 - share) * direction + share * forward : direction;
}

constexpr float LEAST_FORCE = 0.01f;  // metres a frame

}  // namespace

// --- The push of a hit ---

glm::vec3 Character::DamageForce(const Ref<Object>& from, const Ref<Object>& to, float repelRate) {
    return (repelRate + LEAST_FORCE) * Level(to ? to->Position() - from->Position() : from->Forward());
}

glm::vec3 Character::DamageForce(const Ref<Object>& from, const Ref<Object>& to, const Ref<Object>& character, float repelRate,
                                 float forwardVectorRatio) {
    return (repelRate + LEAST_FORCE) * Blend(Level(to->Position() - from->Position()), character->Forward(), forwardVectorRatio);
}

glm::vec3 Character::DamageForce(const Ref<Object>& from, const Ref<Object>& to, const Ref<Projectile>& projectile) {
    return (projectile->repelForceRate + LEAST_FORCE) *
           Blend(Level(to->Position() - from->Position()), projectile->forwardVector, projectile->forwardVectorRatio);
}

glm::vec3 Character::DamageForce(const Ref<Projectile>& projectile, const Ref<Object>& to) {
    return DamageForce(projectile->object, to, projectile);
}

void Character::AddExternalForce(glm::vec3 push) {
    if (isRepelDisable) return;
    ShakeModel();
    const float resist = Final(BuffType::RepelResist);
    const float reduce = Final(BuffType::RepelReduce);
    const float length = glm::length(push);
    if (resist <= 0 || length <= reduce) return;
    if (reduce > 0) push *= 1 - reduce / length;
    const float lost = isEliteRepel ? 1 - std::max(HP, 0.f) / Final(BuffType::MaxHP) : 1;
    externalForce += push * resist * lost;

    if (RepelCoroutine) {
        StopRoutine(RepelCoroutine);
        TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/false);
    }
    RepelCoroutine = StartRoutine(SwitchOffAgentTemp());
}

void Character::ShakeModel() {
    constexpr int MOST_GROUPS = 9;
    if (!modelTrans || EnemyGenerateManager::GroupCount() > MOST_GROUPS) return;
    modelTrans->SetLocalScale(OScale);
    if (hasShake) {
        shakeAnim.Restart();
        return;
    }
    hasShake = true;
    const float strength = std::pow(selfBaseProperties.GetTypeValue(BuffType::RepelResist), 2.f) * 0.3f;
    shakeAnim = Tween::ShakeScale(modelTrans, strength + 0.03f, strength / object->LocalScale().x + 0.03f, 10, 90, /*fades=*/true);
}

void Character::ExternalForceApply() { MoveByForce(object->Position()); }

bool Character::MoveByForce(const glm::vec3& rayStart) {
    const float length = glm::length(externalForce);
    if (Time::delta == 0 || length <= LEAST_FORCE || isRepelDisable) return false;
    const int brink = IsEnemy() && !flying ? 0 : Layers::Mask({"Brink"});
    const RayHit wall = Physics::Ray(rayStart, externalForce, length + 0.2f, ReferenceAssets::WORLD_AND_PROP_LAYER | brink);
    if (wall) {
        object->SetPosition(wall.point + (object->Position() - wall.point) * 0.1f);
        externalForce *= -0.5f;
    } else {
        object->Translate(externalForce);
        externalForce *= 0.9f;
    }
    return true;
}

Routine Character::SwitchOffAgentTemp() {
    TryToSetAgent(/*isEnable=*/false, /*activeTrigger=*/false);
    isRepeling = true;
    cachedAvailablePosition = object->Position();
    while (glm::length(externalForce) > repelFlyingMin) {
        co_await NextFrame();
        UpdateCachedPosition();
    }
    TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/false);
    isRepeling = false;
    cachedAvailablePosition = glm::vec3(0);
}

// A push ends when the unit is switched off, without having let go of the agent.
void Character::OnEnable() {
    if (!isRepeling || RepelCoroutine) return;
    isRepeling = false;
    externalForce = cachedAvailablePosition = glm::vec3(0);
    TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/false);
}

void Character::ForceStopRepel() {
    if (RepelCoroutine) {
        StopRoutine(RepelCoroutine);
        isRepeling = false;
        TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/false);
    }
    externalForce = cachedAvailablePosition = glm::vec3(0);
}

// --- Safe places: a whole path leads from them to the map's teleport point ---

bool Character::IsSafePlace(const glm::vec3& place, float radius) const {
    if (!MapManager::instance || !MapManager::instance->teleportTrans) return true;
    const std::optional<glm::vec3> ground = Navigation::NearestPoint(place, radius);
    return ground && Navigation::FindPath(*ground, MapManager::instance->teleportTrans->Position()).Complete();
}

void Character::UpdateCachedPosition() {
    if (!shouldCachedRepelPosition) return;
    if (IsSafePlace(object->Position(), 1)) cachedAvailablePosition = object->Position();
}

void Character::ReturnToSafePlace() {
    if (!shouldCachedRepelPosition || cachedAvailablePosition == glm::vec3(0)) return;
    constexpr float REACH = 3;  // metres
    if (Navigation::HasGround(object->Position(), REACH) && !IsSafePlace(object->Position(), REACH)) agent->Warp(cachedAvailablePosition);
    cachedAvailablePosition = glm::vec3(0);
}

// --- The agent ---

void Character::SwitchAgent(bool on) {
    if (agent) agent->SetEnabled(on);
}

void Character::TryToSetAgent(bool isEnable, bool activeTrigger) {
    if (!agent) return;
    if (activeTrigger) isAgentActivePause = !isEnable;
    else if (isEnable) isAgentDisable = std::max(isAgentDisable - 1, 0);
    else ++isAgentDisable;

    if (isAgentDisable != 0 || isAgentActivePause || isFalling) {
        SwitchAgent(false);
        return;
    }
    const bool wasOff = !agent->Enabled();
    SwitchAgent(true);
    if (!wasOff) return;
    ReturnToSafePlace();
    // A push can leave it in a corner where nobody can walk: between a fence and the water, say. There no foe would ever be reached.
    if (!agent->OnMesh()) agent->Warp(object->Position());
    if (stunTimer > 0 && lure) agent->SetDestination(*lure);  // the push of the same hit has made it forget that
}

void Character::ApplyStun(float time, const std::optional<glm::vec3>& towards) {
    if (isDying) return;  // it stays in its death's motion
    stunTimer = std::max(stunTimer, time);
    lure = towards;
    if (agent) agent->SetOut(towards.value_or(object->Position()));
    if (actionManager && actionManager->operatedByPanda && IsEnemy())
        if (Ref<BasicAI> ai = GetComponent<BasicAI>()) ai->ResetAI();
    if (charAnim) charAnim->Play("Idle");
}

// --- Falls ---

bool Character::WouldFallAt(const glm::vec3& place) const {
    return agent && !unFallable && !Navigation::HasGround(place, agent->baseOffset + 0.5f) &&
           !Physics::Ray(place + glm::vec3(0, 1, 0), {0, -1, 0}, 3, ReferenceAssets::GROUND_LAYER);
}

void Character::CheckFalling() {
    if (Time::delta == 0 || !agent || agent->Enabled() || isFalling || isJumping || !WouldFallAt(object->Position())) return;
    if (isDying) StartRoutine(FallingLoop());
    else if (object->Active()) Death(/*isFall=*/true);
}

Routine Character::FallingLoop() {
    isFalling = true;
    for (int frame = 1;; ++frame) {
        object->Translate({0, -0.3f, 0});
        if (frame >= 7) object->SetLocalScale(object->LocalScale() * 0.99f);
        co_await NextFrame();
        while (Time::delta == 0) co_await NextFrame();
    }
}

// --- Turning and teleporting ---

void Character::FaceTarget(const glm::vec3& position) {
    if (modelTrans) modelTrans->LookAt({position.x, object->Position().y, position.z});
}

void Character::FaceTarget(const Ref<Object>& target) { FaceTarget(target->Position()); }

void Character::FaceMovingDirection() {
    if (!modelTrans) return;
    constexpr float MOST_DEGREES = 15;
    const glm::quat rotation = modelTrans->LocalRotation();
    const glm::quat ahead(1, 0, 0, 0);
    const float closeness = std::min(std::abs(rotation.w), 1.f);
    const float degrees = glm::degrees(2 * std::acos(closeness));
    const bool arrives = closeness > 0.999999f || degrees <= MOST_DEGREES;
    modelTrans->SetLocalRotation(arrives ? ahead : glm::slerp(rotation, ahead, MOST_DEGREES / degrees));
}

void Character::TeleportToPosition(const glm::vec3& position) {
    Log::Info("Teleport To Position: (" + ToText(position.x, "0.00") + ", " + ToText(position.y, "0.00") + ", " +
              ToText(position.z, "0.00") + ")");
    const std::optional<glm::vec3> ground = Navigation::NearestPoint(position, 5);
    if (ground && agent) {
        agent->Warp(*ground);
        if (agent->IsActive()) agent->SetDestination(*ground);
    } else {
        Log::Info("Cannot warp");
        object->SetPosition(position + glm::vec3(0, 0.4f, 0));
    }
    object->SetLocalRotation(glm::quat(1, 0, 0, 0));
}

bool Character::HasObstruction(const Ref<Object>& target) const {
    return Physics::LineBlocked(object->Position(), target->Position(), Layers::Mask({"World"}));
}

}  // namespace game
