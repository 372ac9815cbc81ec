#include "game/actions/summons/PuppetAOEAttack.h"

#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"
#include "game/control/input/ComboPanel.h"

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

    const bool isHero = actionBelongs == Side::Hero;
    if (isHero && !std::exchange(isFreezeTriggered, true)) StartRoutine(Freeze());
    if (std::exchange(SPGained, true)) return;
    if (isHero && ComboPanel::instance) ComboPanel::instance->AddCombo();
    character->AttackAddSP(repelRate * character->selfBaseProperties.GetTypeValue(BuffType::Repel) * spRate, SPAddFixedAmount);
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
    if (!damagable || !damagable->readyToHit()) return false;
    const Ref<Character> unit = damagable->_character();
    if (std::ranges::count(damagedCharacters, unit)) return false;
    damagedCharacters.push_back(unit);
    OnHitEffectVisual(collider.object->Position());
    ApplyPassives(unit, passives);
    const int kind = static_cast<int>(damageType);
    const float spread = character->actionManager->attackFloatingRate;
    if (unit->IsExecutedBy(character)) {
        unit->Executed(this, kind, spread, /*showText=*/false, /*showParticle=*/true);
        return true;
    }
    const glm::vec3 push = Character::DamageForce(repelCenter ? repelCenter : character->object, unit->object, repelForceRate);
    const float damage = actionValue * (isCritical ? character->Final(BuffType::CritDamage) : 1) * rate;
    onDamagedAction.Invoke(damagable, damagable->ITakeDamage(Ref<CharactorAction>(this), damage, push, kind, spread, isCritical));
    return true;
}

Routine PuppetAOEAttack::Freeze() {
    character->charAnim->SetFloat("speedMulti", 0);
    co_await Seconds(HIT_FREEZE_TIME);
    character->ReCalculateBuff(BuffType::ActionSpeed);  // gives the animator its speed again
}

void PuppetAOEAttack::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(damageRanges, damageType, repelCenter, summonController);
}

}  // namespace game
