#include "game/actions/projectiles/Arrow.h"

#include "engine/drawing/renderers/Part.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(Arrow);
REGISTER(AccArrow);

void Arrow::OnCreate() {
    Projectile::OnCreate();
    parts = object->GetComponentsInChildren<Part>();
    emitters = object->GetComponentsInChildren<Particles>();
}

void Arrow::Init(const Ref<CharactorAction>& action) {
    explosed = false;
    for (const Ref<Part>& part : parts) part->SetEnabled(true);
    Projectile::Init(action);
}

void Arrow::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>&, bool applyPassive) {
    if (explosed) return;
    OnHitOpponentGeneral(damagable, nullptr, applyPassive);
    EndHere();
}

void Arrow::OnHitWall(const Ref<Object>&) {
    if (explosed) return;
    OnHitWallGeneral();
    EndHere();
}

void Arrow::EndHere() {
    constexpr float FADE_SECONDS = 0.5f;
    TakeFromPool(projectileDeathEffectFX, object->Position(), object->Rotation());
    End(emitters.empty() ? 0 : FADE_SECONDS);
}

void Arrow::End(float secondsToHide) {
    explosed = true;
    Halt();
    if (secondsToHide <= 0) return Hide();
    for (const Ref<Part>& part : parts) part->SetEnabled(false);
    for (const Ref<Particles>& emitter : emitters) emitter->Stop();
    StartRoutine(HideAfter(secondsToHide));
}

void Arrow::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(projectileDeathEffectFX);
}

// --- AccArrow ---

void AccArrow::Init(const Ref<CharactorAction>& action) {
    Arrow::Init(action);
    StartSeeking(FollowTarget);
    fliesOn = false;
    steps = 0;
    maxdamage = 3 * damage;
    fall = yacc * Random::Range(0.9f, 1.1f);
}

void AccArrow::OnPhysicsStep() {
    constexpr int RAMP_STEPS = 500;
    if (explosed || !characterAction.IsSet() || steps >= RAMP_STEPS) return;
    if (isSeeking) Seek();
    else damage += (maxdamage - damage) * static_cast<float>(steps++) / RAMP_STEPS;
    rb->velocity += object->Forward() * acc - glm::vec3(0, fall, 0);
}

void AccArrow::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) {
    if (explosive) return Explode();
    if (oneHitBullet && !fliesOn) return Arrow::OnHitOpponent(damagable, repelFrom, applyPassive);
    if (explosed) return;  // in a wall
    OnHitOpponentGeneral(damagable, repelFrom, applyPassive);
    TakeFromPool(projectileDeathEffectFX, damagable->object->Position(), damagable->object->Rotation());
}

void AccArrow::OnHitWall(const Ref<Object>& wall) {
    if (explosive) Explode();
    else Arrow::OnHitWall(wall);
}

void AccArrow::Explode() {
    constexpr float BEHIND = 0.3f;  // metres
    constexpr float FADE_SECONDS = 0.25f;
    if (explosed) return;
    const glm::vec3 centre = object->Position() - object->Forward() * BEHIND;
    TakeFromPool(projectileDeathEffectFX, centre, object->Rotation());
    const std::vector<Ref<Collider>> caught = Physics::OverlapSphere(centre, explodeRange, layerMask);
    HitAll(caught, nullptr);
    if (!caught.empty()) ChargeOwner();
    End(FADE_SECONDS);
}

void AccArrow::Describe(Fields& f) {
    Arrow::Describe(f);
    FIELDS(acc, yacc, FollowTarget, oneHitBullet, explosive, explodeRange);
}

}  // namespace game
