#include "game/actions/melee/MeleeAOEAttack.h"

#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(MeleeAOEAttack);
REGISTER(MeleeAOEAttackWithCount);
REGISTER(MeleeAOEColliderOnTrigger);

void MeleeAOEAttack::OnCreate() {
    SingleActionRateAction::OnCreate();
    DamageRange::SortByRate(damageRanges);
    if (Approximately(damageTime, 0)) damageTime = 0.1f;
    for (DamageRange& range : damageRanges) {
        const Ref<MeleeAOEColliderOnTrigger> trigger =
            range.damageCollider ? range.damageCollider->GetComponent<MeleeAOEColliderOnTrigger>() : nullptr;
        range.isTriggerByColliderSelf = bool(trigger);
        if (trigger) trigger->Init(this, range);
    }
}

void MeleeAOEAttack::OnDisable() {
    SwitchTriggerShapes(false);
    EndFreeze();
}

// --- The while in which it hurts ---

void MeleeAOEAttack::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    isFreezeTriggered = NoFreezeTime;
    StopRoutine(window);
    window = StartRoutine(DamageWindow());
}

void MeleeAOEAttack::UpdateActionValue(bool needSP) {
    SingleActionRateAction::UpdateActionValue(needSP);
    actionValue *= charge;
}

Routine MeleeAOEAttack::DamageWindow() {
    SPGained = false;
    endTime = Time::now + damageTime;
    SwitchTriggerShapes(true);
    while (!character->isDying && ActionUtility::IsAhead(endTime)) {
        for (const DamageRange& range : damageRanges)
            if (!range.isTriggerByColliderSelf) DaulDamageInRange(range);
        if (ActionUtility::IsAhead(freezeTimer)) endTime += Time::delta;  // a freeze takes nothing from the window
        else EndFreeze();
        co_await NextFrame();
    }
    SwitchTriggerShapes(false);
    EndFreeze();
    ActionFinishHandle();
}

void MeleeAOEAttack::SwitchTriggerShapes(bool on) {
    for (const DamageRange& range : damageRanges)
        if (range.isTriggerByColliderSelf && range.damageCollider) range.damageCollider->object->SetActive(on);
}

// --- Hits ---

void MeleeAOEAttack::DaulDamageInRange(const DamageRange& damageRange) {
    bool isSPDue = false;
    for (const Ref<Collider>& collider : GetColliders(damageRange.damageCollider, layerMask))
        if (collider && DualDamageToIDamagable(collider->GetComponentInParent<IDamagable>(), damageRange)) isSPDue = true;
    if (isSPDue) SPChargeHandle();
}

bool MeleeAOEAttack::DualDamageToIDamagable(const Ref<IDamagable>& damagable, const DamageRange& damageRange) {
    const Ref<Character> victim = ClaimVictim(damagable);
    if (!victim) return false;
    const auto kind = static_cast<DamageKind>(damageType);
    if (!Execute(victim, kind, DamageSpread())) {
        const Ref<Object> repelCenter = blockFromAOECenter ? object : character->object;
        const float damage = Hurt(damagable, PushOn(victim, repelCenter), damageRange.damageRate, kind);
        onDamagedAction.Invoke(damagable, damage);
        if (actionValueDebug) Log::Error("actionValue:" + ToText(actionValue) + "  Damage:" + ToText(damage));
    }
    if (!character->skillSystem) return false;
    if (actionBelongs == Side::Hero && !isFreezeTriggered) Freeze();
    return !SPGained;
}

void MeleeAOEAttack::SPChargeHandle() {
    CountCombo(/*withPulse=*/false);
    SPGained = true;
    GainSP(spRate);
}

void MeleeAOEAttack::Freeze() {
    isFreezeTriggered = true;
    freezeTimer = Time::now + HIT_FREEZE_TIME;
    if (character->charAnim) character->charAnim->SetFloat("speedMulti", 0);
}

void MeleeAOEAttack::EndFreeze() {
    if (std::exchange(freezeTimer, 0) > 0 && character) character->ReCalculateBuff(BuffType::ActionSpeed);
}

void MeleeAOEAttack::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(damageRanges, damageType, damageTime, NoFreezeTime);
}

// --- Wound up ---

void MeleeAOEAttackWithCount::Cast(const Ref<Character>& target) {
    isSkill = true;
    charge = baseDamage + countRatio * std::min(maxCount, character->charAnim->GetFloat("Count"));
    MeleeAOEAttack::Cast(target);
    character->charAnim->SetFloat("Count", 0);
}

void MeleeAOEAttackWithCount::Describe(Fields& f) {
    MeleeAOEAttack::Describe(f);
    FIELDS(baseDamage, countRatio, maxCount);
}

// --- Trigger volumes ---

void MeleeAOEColliderOnTrigger::Init(const Ref<MeleeAOEAttack>& aoeAction, const DamageRange& damageRange) {
    _aoeAction = aoeAction;
    _damageRange = damageRange;
    object->SetActive(false);
}

void MeleeAOEColliderOnTrigger::OnTriggerEnter(Collider& other) {
    if (_aoeAction && (_aoeAction->layerMask >> other.object->layer & 1))
        _aoeAction->DualDamageToIDamagable(other.GetComponentInParent<IDamagable>(), _damageRange);
}

}  // namespace game
