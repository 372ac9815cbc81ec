#include "game/actions/buffs/HealthActions.h"

#include "game/actions/core/ActionUtility.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/input/InputController.h"

namespace game {

REGISTER(Healer);
REGISTER(SelfHealingAction);
REGISTER(TeamHealingAction);
REGISTER(SelfTakeDamage);
REGISTER(CommitSuicide);

// --- Heals ---

void Healer::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    if (target) target->Heal(actionValue, /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true, /*triggerOnHealAction=*/true);
}

void SelfHealingAction::Cast(const Ref<Character>&) {
    constexpr float ALL = 999999;
    SetUpWhenCast();
    const float amount = fullHeal ? ALL : healthPercentage > 0 ? healthPercentage * character->Final(BuffType::MaxHP) : HealAmount;
    for (const Ref<Character>& patient : Patients())
        if (patient) patient->Heal(amount, /*byPotion=*/false, displayText, /*healLink=*/true, triggerOnHealAction);
}

void SelfHealingAction::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(HealAmount, healthPercentage, fullHeal, displayText, triggerOnHealAction);
}

std::vector<Ref<Character>> TeamHealingAction::Patients() const {
    const Ref<Character> leader = InputController::Leader();
    std::vector<Ref<Character>> patients;
    switch (healTarget) {
        case TeamHealTarget::Self: return {character};
        case TeamHealTarget::WholeTeam: return ActionUtility::GroupMembers(character);
        case TeamHealTarget::Hero: return {leader};
        case TeamHealTarget::Minions:
            if (leader) patients = ActionUtility::GroupMembers(leader);
            std::erase_if(patients, [](const Ref<Character>& member) { return !member.As<Minion>(); });
            break;
        case TeamHealTarget::ExcludeSelf:
            patients = ActionUtility::GroupMembers(character);
            std::erase(patients, character);
            break;
    }
    return patients;
}

void TeamHealingAction::Describe(Fields& f) {
    SelfHealingAction::Describe(f);
    FIELDS(healTarget);
}

// --- Harm to oneself ---

void SelfTakeDamage::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    const float damage = IsDamageByPercentage ? DamageAmount * character->Final(BuffType::MaxHP) : DamageAmount;
    character->ITakeDamage(character->OpposingSide(), damage, DamageKind::Pure, /*floatingRate=*/0.f, /*showText=*/true,
                           /*ignoreImmune=*/false);
}

void SelfTakeDamage::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(DamageAmount, IsDamageByPercentage);
}

void CommitSuicide::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (const Ref<Enemy> enemy = character.As<Enemy>()) enemy->willDropItemWhenDeath = false;
    if (const Ref<TreasureEnemy> treasure = character.As<TreasureEnemy>()) treasure->isForceRemoved = true;
    character->deathAnimationTime = DieAnimationTime;
    character->Death(/*isFall=*/false);
}

void CommitSuicide::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(DieAnimationTime);
}

}  // namespace game
