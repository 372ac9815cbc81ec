#include "game/actions/marks/LauraRopeArrow.h"

#include "engine/drawing/renderers/Line.h"
#include "engine/motion/Animator.h"
#include "game/actions/range/RangeAttack.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(LauraRopeArrow);

void LauraRopeArrow::Init(const Ref<CharactorAction>& action) {
    Projectile::Init(action);
    const Ref<Character>& owner = Owner();
    if (!owner->currTarget) Log::Info("Laura No Target");
    target = owner->currTarget ? owner->currTarget->object : owner->object;
    hitHold = false;
    held = nullptr;
    owner->charAnim->ResetTrigger(SkillContinue);
    owner->charAnim->SetBool(RopeArrowExist, true);
}

void LauraRopeArrow::OnUpdate() {
    if (held) object->SetPosition(held->Position() + heldOffset);
    if (hitHold || returnCoroutine || !characterAction.IsSet()) return;
    if (target) FaceLevel(target->Position());
    else StartReturnRope();
}

void LauraRopeArrow::Stick() {
    Halt();
    TakeFromPool(projectileDeathEffectFX, object->Position(), object->Rotation());
}

void LauraRopeArrow::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>&, bool) {
    constexpr float LONGEST_HOLD = 5;  // seconds
    if (returnCoroutine) return;
    hitHold = true;
    Stick();
    OnHitOpponentGeneral(damagable, nullptr, /*applyPassive=*/true);
    const Ref<Character> unit = damagable->_character();
    const bool slips = (!damagable->readyToHit() || unit->isDying) && unit->immuneTimer > 0;
    StartRoutine(ReturnAfter(slips ? onHitHoldTime : LONGEST_HOLD));
    if (slips) return;
    if (Owner()) Owner()->charAnim->SetTrigger(SkillContinue);
    held = unit->object;
    heldOffset = object->Position() - held->Position();
    TakeFromPool(targetPositionFX, object->Position());
}

void LauraRopeArrow::OnHitWall(const Ref<Object>&) {
    OnHitWallGeneral();
    Stick();
}

Routine LauraRopeArrow::ReturnAfter(float seconds) {
    co_await Seconds(seconds);
    StartReturnRope();
}

void LauraRopeArrow::StartReturnRope() {
    if (returnCoroutine) return;
    hitHold = false;
    held = nullptr;
    returnCoroutine = StartRoutine(ReturnRope());
}

Routine LauraRopeArrow::ReturnRope() {
    const Ref<RopeArrowAttack> attack = characterAction.As<RopeArrowAttack>();
    const glm::vec3 origin = object->Position();
    Halt();
    for (float elapsed = 0; attack && attack->ropeRenderer && elapsed < returnRequiredTime - Time::STEP; elapsed += Time::delta) {
        object->LookAt(origin);
        object->SetPosition(glm::mix(origin, attack->ropeRenderer->object->Position(), elapsed / returnRequiredTime));
        co_await NextFrame();
    }
    Hide();
}

void LauraRopeArrow::Hide() {
    if (const Ref<RopeArrowAttack> attack = characterAction.As<RopeArrowAttack>()) {
        attack->currentRope = nullptr;
        if (attack->ropeRenderer) attack->ropeRenderer->SetPoint(1, glm::vec3(0));
    }
    if (Owner()) Owner()->charAnim->SetBool(RopeArrowExist, false);
    Projectile::Hide();
}

void LauraRopeArrow::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(projectileDeathEffectFX, targetPositionFX, onHitHoldTime, returnRequiredTime, SkillContinue, RopeArrowExist);
    CALLS(StartReturnRope);
}

}  // namespace game
