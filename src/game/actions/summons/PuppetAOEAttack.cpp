#include "game/actions/summons/PuppetAOEAttack.h"

#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(PuppetAOEAttack);

void PuppetAOEAttack::OnCreate() {
    CharactorAction::OnCreate();
    if (!summonController) summonController = GetComponentInParent<SummonController>();
}

void PuppetAOEAttack::Cast(const Ref<Character>& target) {
    CharactorAction::Cast(target);
    SPGained = false;
    isFreezeTriggered = false;
    for (const DamageRange& zone : damageRanges) DaulDamageInRange(zone);
    ActionFinishHandle();
}

void PuppetAOEAttack::DaulDamageInRange(const DamageRange& zone) {
    const Ref<ActionManager> son = summonController->GetRandomSon();
    if (!son) return;
    const float reach = glm::distance(object->Position(), son->character->object->Position());
    const std::vector<Ref<Collider>> caught = GetColliders(reach, layerMask);
    Swing(son->character);
    bool hasHit = false;
    for (const Ref<Collider>& collider : caught)
        if (collider && Hit(*collider, zone.damageRate)) hasHit = true;
    if (!hasHit || !character->skillSystem) return;

    if (actionBelongs == Side::Hero && !std::exchange(isFreezeTriggered, true)) StartRoutine(Freeze());
    if (std::exchange(SPGained, true)) return;
    CountCombo(/*withPulse=*/false);
    GainSP(spRate);
}

void PuppetAOEAttack::Swing(const Ref<Character>& puppet) {
    constexpr float SECONDS = 0.4f;
    if (puppet->object->IsUnder(object)) return;  // it is on its way
    const auto hold = [puppet](bool isHeld) {
        puppet->ForceStopRepel();
        puppet->isRepelDisable = isHeld;
        puppet->actionManager->SetMoveEnable(isHeld ? 0 : 1);
        puppet->actionManager->isLockingRotation = isHeld;
    };
    const Ref<Object> parent = puppet->object->Parent();
    hold(true);
    object->SetLocalEulerAngles(glm::vec3(0));
    puppet->object->SetParent(object);
    Tween::SpinLocal(object, {0, 360, 0}, SECONDS).Ease(Ease::InOutCirc).Then([puppet, parent, hold] {
        if (!puppet) return;
        puppet->object->SetParent(parent ? parent : nullptr);
        hold(false);
    });
}

bool PuppetAOEAttack::Hit(Collider& collider, float rate) {
    const Ref<IDamagable> damagable = collider.GetComponentInParent<IDamagable>();
    const Ref<Character> victim = ClaimVictim(damagable);
    if (!victim) return false;
    const auto kind = static_cast<DamageKind>(damageType);
    if (Execute(victim, kind, DamageSpread())) return true;
    const glm::vec3 push = Character::DamageForce(repelCenter ? repelCenter : character->object, victim->object, RepelForce());
    onDamagedAction.Invoke(damagable, Hurt(damagable, push, rate, kind));
    return true;
}

Routine PuppetAOEAttack::Freeze() {
    isFrozen = true;
    character->charAnim->SetFloat("speedMulti", 0);
    co_await Seconds(HIT_FREEZE_TIME);
    EndFreeze();
}

void PuppetAOEAttack::EndFreeze() {
    if (std::exchange(isFrozen, false) && character) character->ReCalculateBuff(BuffType::ActionSpeed);  // as fast as before
}

void PuppetAOEAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(damageRanges, damageType, repelCenter, summonController);
}

}  // namespace game
