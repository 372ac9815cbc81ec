#include "game/actions/explosives/ExplodeArrow.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(ExplodeArrow);
REGISTER(ExplodeArrow_Time);

void ExplodeArrow::Init(const Ref<CharactorAction>& action) {
    explosed = false;
    if (Look) Look->SetActive(true);
    Projectile::Init(action);
    if (explodeCollider) explodeRange = explodeCollider->Radius() * explodeCollider->object->WorldScale().x;
    if (instantExpo) explosion = StartRoutine(Explosion(nullptr));
}

void ExplodeArrow::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>&, bool) {
    if (!exploseOnGround) explosion = StartRoutine(Explosion(damagable.As<Character>()));
}

void ExplodeArrow::OnHitWall(const Ref<Object>&) { explosion = StartRoutine(Explosion(nullptr)); }

// Water has no ground that a shell could touch.
void ExplodeArrow::OnPhysicsStep() {
    if (!explosed && IsLobbed() && object->Position().y < 0) OnHitWall(nullptr);
}

Routine ExplodeArrow::Explosion(Ref<Character> target) {
    if (explosed) co_return;
    co_await Seconds(ExplodeDelay);
    if (explosed) co_return;  // by something else that it touched meanwhile
    const Ref<Object> centre = Burst();
    const float radius = explodeRange * (isExplodeByScale ? object->LocalScale().x : 1);
    if (target) OnHitOpponentGeneral(target, centre, /*applyPassive=*/true);
    bounceTime = std::min(bounceTime, 0);

    std::vector<Ref<Character>> met = damagedUnits;
    for (int tick = 0; tick < DamageCount; ++tick) {
        const std::vector<Ref<Collider>> caught = Physics::OverlapSphere(centre->Position(), radius, layerMask);
        HitAll(caught, centre, ApplyPassiveOnlyOnFirstHit ? &met : nullptr);
        if (!caught.empty()) ChargeOwner();
        if (tick == 0) WeakenLaterTicks();
        co_await Seconds(DamageInterval);
        ClearDamagedUnit();
    }
    Hide();
}

// The effect can't stand for the centre: it goes back to the pool by its own timer, perhaps before the last tick.
Ref<Object> ExplodeArrow::Burst() {
    constexpr float BEHIND = 0.3f, ON_GROUND = 0.02f;  // metres
    explosed = true;
    StopRoutine(updateCoroutine);
    Halt();
    ClearDamagedUnit();
    if (!explodeCollider) {
        glm::vec3 place = object->Position() - object->Forward() * BEHIND;
        if (exploseOnGround) place.y = ON_GROUND;
        object->SetPosition(place);
    }
    const Ref<Object> centre = explodeCollider ? explodeCollider->object : object;
    TakeFromPool(explodeParticlePrefab, centre->Position(), object->Rotation());
    return centre;
}

void ExplodeArrow::WeakenLaterTicks() {
    damage *= LongDamageScale;
    repelForceRate *= LongRepelScale;
    SPChargeRate *= LongRepelScale;
    if (instantHide && Look) Look->SetActive(false);
}

void ExplodeArrow::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(Look, explodeParticlePrefab, explodeCollider, explodeRange, isExplodeByScale, exploseOnGround, instantHide, instantExpo,
           ExplodeDelay);
    FIELDS(DamageCount, DamageInterval, LongDamageScale, LongRepelScale, ApplyPassiveOnlyOnFirstHit);
}

Routine ExplodeArrow_Time::HideSelf() {
    constexpr float AFTERMATH = 2;  // seconds
    co_await Seconds(expoTime);
    explosion = StartRoutine(Explosion(nullptr));
    co_await HideAfter(AFTERMATH);
}

void ExplodeArrow_Time::Describe(Fields& f) {
    ExplodeArrow::Describe(f);
    FIELDS(expoTime);
}

}  // namespace game
