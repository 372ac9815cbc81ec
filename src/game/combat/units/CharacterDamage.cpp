// How a unit takes hits and heals.
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/extentions/BlockExtention.h"
#include "game/combat/extentions/DamageExtention.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/run/camera/CameraController.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

namespace {

// What the defence makes of a hit. Below -0.5 a penalty grows up to MOST times the damage.
float DefenceFactor(float defence, float weight) {
    constexpr float MOST = 3.8f;
    if (defence < -0.5f) return MOST - 0.8f * std::pow(std::max(defence + 2, 0.f), 2.f);
    return 1 / std::max(weight * defence + 1, 1 / MOST);
}

void PlayHitSound(Side side, bool isCritical) {
    if (side != Side::Minion) AudioManager::Play(isCritical ? "CritHitEnemy" : "HitEnemy");
}

}  // namespace

bool Character::readyToHit() const { return !isDying && isReady && immuneTimer <= 0; }
Ref<Character> Character::_character() const { return const_cast<Character*>(this); }

bool Character::RefusesHit(float damage, bool ignoreImmune, bool) {
    return isDying || (immuneTimer > 0 && !ignoreImmune) || Approximately(damage, 0);
}

// --- A hit ---

float Character::TakeHit(const Hit& hit) {
    const float dealt = Suffer(hit);
    if (hit.action.IsSet() && hit.action->character.IsSet()) hit.action->character->HandleAfterDealDamage(this, dealt);
    return dealt;
}

// What is still in the air or on the ground when a boss falls has lost its sting.
static bool IsOfBeatenBoss(const Hit& hit) {
    const Ref<Character> attacker = hit.action.IsSet() ? hit.action->character : nullptr;
    return attacker.IsSet() && attacker->IsBoss() && attacker->isDying;
}

float Character::Suffer(const Hit& hit) {
    if (IsOfBeatenBoss(hit) || RefusesHit(hit.damage, hit.ignoreImmune, /*showWord=*/true)) return 0;
    float damage = hit.damage;
    glm::vec3 push = hit.push.value_or(glm::vec3(0));
    GuardResult guard;
    if (hit.push && isShieldOn) guard = MeetGuard(damage, push, hit.kind, hit.side);
    if (guard.evaded) return 0;

    const float dealt = DamageCalculate(damage, hit.side, hit.kind, hit.floatingRate, hit.isCritical, guard.blocked, /*linkDamage=*/true);
    if (dealt > 0) {
        ReduceHPByDamage(dealt);
        const glm::vec3 textPos = hit.textPos.value_or(object->Position());
        if (hit.showText) DisplayDamageText(hit.side, dealt, textPos, /*isHeal=*/false, hit.isCritical, /*reduceDamage=*/false);
        if (hit.push) PlayHitSound(hit.side, hit.isCritical);
        CheckStateAfterDamaged(dealt, guard.blocked);
    }
    if (!hit.push) return dealt;
    ShakeCamera(hit.isCritical ? glm::vec3(0.2f) : push, 0.2f);
    AddExternalForce(push);
    return dealt;
}

// --- The guard ---

Character::GuardResult Character::MeetGuard(float& damage, glm::vec3& extForce, DamageKind damageType, Side side) {
    for (const Ref<BlockExtention>& block : std::vector(blockExtention))
        if (block && !block->SuccessChance(damage, damageType, side)) return {};
    if (ActionUtility::DegreesBetween(extForce, object->Forward()) < static_cast<float>(shieldAngle)) return {};
    damage *= shieldRadio;
    shieldCapacity -= damage;
    if (shieldCapacity > 0) return {};

    shieldCapacity = shieldMaxCapacity * Final(BuffType::MaxHP);
    if (prefectBlock) Log::Info("PrefectDefence");
    if (charAnim) charAnim->SetTrigger(prefectBlock ? "PrefectDefence" : "Defence");
    if (shieldRadio <= 0) {
        if (ShieldWorldDisplay) DisplayEffectMessageText("<b>" + Translations::Get("Fight_Evade") + "</b>");
        EvadeHit(damage, damageType);
        return {.evaded = true};
    }
    extForce *= shieldForce;
    if (ShieldWorldDisplay) DisplayEffectMessageText("<b>" + Translations::Get(prefectBlock ? "Fight_Perfect" : "Fight_Block") + "</b>");
    if (ShieldWorldDisplay && prefectBlock) damage = 0;
    return {.blocked = true};
}

void Character::EvadeHit(float damage, DamageKind damageType) {
    for (const Ref<BlockExtention>& block : std::vector(blockExtention))
        if (block) damage = block->DamageCalulate(this, damage, DamageKind::None);
    damage = PassReductionShields(damage, damageType);
    for (const Ref<DamageExtention>& extension : std::vector(damageExtention))
        if (extension && extension->Enabled() && extension->activateEvenEvaded && extension->WorksOnEvadedHits())
            extension->DamageCalulate(this, damage, damageType, /*isBlocked=*/true);
}

// --- The damage that is left ---

float Character::DamageCalculate(float damage, Side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess, bool linkDamage) {
    if (type == DamageKind::Range) damage *= Final(BuffType::RangeAttackReceiveRate);
    if (type == DamageKind::Melee) damage *= Final(BuffType::MeleeAttackReceiveRate);

    if (isCrit) damage *= 1 + floatingRate;
    else if (floatingRate > 0 && floatingRate < 1) damage *= 1 + Random::Range(-floatingRate, floatingRate);

    if (type != DamageKind::Pure) {
        damage -= Final(BuffType::Armour);
        damage *= DefenceFactor(Final(BuffType::Defense), DefenceWeight());
    }
    damage = std::max(damage, 1.f);

    if (defSuccess)
        for (const Ref<BlockExtention>& block : std::vector(blockExtention))
            if (block) damage = block->DamageCalulate(this, damage, type);
    damage = PassReductionShields(damage, type);
    return PassExtensions(damage, type, defSuccess, linkDamage);
}

float Character::PassReductionShields(float damage, DamageKind type) {
    // A shield that acts leaves the list, and the one that moves up in its place doesn't act on this hit.
    for (std::size_t i = 0; i < damageReductionShield.size(); ++i) {
        const Ref<DamageReductionShield> shield = damageReductionShield[i];
        if (!shield || damage >= HP) continue;
        const float least = shield->ActivateWhenDamageGreaterThan;
        if (least == 0 || (least > 0 && damage > least * Final(BuffType::MaxHP)))
            damage = shield->DamageCalulate(this, damage, type, /*isBlocked=*/false);
    }
    return damage;
}

float Character::PassExtensions(float damage, DamageKind type, bool defSuccess, bool linkDamage) {
    if (damageExtention.empty()) return damage;
    float shieldHealth = 0;
    for (const Ref<DamageExtention>& extension : std::vector(damageExtention)) {
        if (!extension || !extension->Enabled() || (extension->IsLink() && !linkDamage)) continue;
        damage = extension->DamageCalulate(this, damage, type, defSuccess);
        shieldHealth += extension->ShieldHealth();
    }
    if (HPBarShieldFill) HPBarShieldFill->fill = shieldHealth / Final(BuffType::MaxHP);
    return damage;
}

void Character::ReduceHPByDamage(float damage) { HP -= damage; }

// --- What follows ---

void Character::CheckStateAfterDamaged(float, bool) { CheckStateAfterDamagedCore(); }

void Character::CheckStateAfterDamagedCore() {
    if (HP <= 0) {
        if (HPBarFill) HPBarFill->fill = 0;
        Death(/*isFall=*/false);
        return;
    }
    ShowHpBar();
    if (HPBarFill) HPBarFill->fill = HP / Final(BuffType::MaxHP);
    if (damagedImmuneTime > 0) immuneTimer = damagedImmuneTime;
    CheckAdrenalines();
}

void Character::HandleAfterDealDamage(const Ref<Character>& target, float damage) {
    if (isHealByKilling && target->isDying)
        Heal(Final(BuffType::MaxHP) * Final(BuffType::HealByKilling), /*byPotion=*/false, /*displayText=*/false, /*healLink=*/true,
             /*triggerOnHealAction=*/false);
    if (!isAttackRestoring || isDying) return;
    const float byDamage = AttackRestore(/*byHP=*/false) + (group ? group->AttackRestore(/*byHP=*/false) : 0);
    const float byHP = AttackRestore(/*byHP=*/true) + (group ? group->AttackRestore(/*byHP=*/true) : 0);
    const float amount = byDamage * damage + Final(BuffType::MaxHP) * byHP;
    if (amount > 0)
        Heal(std::max(amount, 0.5f), /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true, /*triggerOnHealAction=*/false);
    if (amount < 0) ITakeDamage(OpposingSide(), -amount, DamageKind::Pure, 0, /*showText=*/true, /*ignoreImmune=*/false);
}

void Character::TakeLinkDamage(float damage) {
    if (RefusesHit(damage, /*ignoreImmune=*/false, /*showWord=*/false)) return;
    const float dealt =
        DamageCalculate(damage, Side::Enemy, DamageKind::None, 0, /*isCrit=*/false, /*defSuccess=*/false, /*linkDamage=*/false);
    if (dealt <= 0) return;
    ReduceHPByDamage(dealt);
    DisplayDamageText(Side::Enemy, dealt, object->Position(), /*isHeal=*/false, /*isCrit=*/false, /*reduceDamage=*/false);
    CheckStateAfterDamaged(0, /*blocked=*/false);
}

bool Character::IsExecutedBy(const Ref<Character>& executer) {
    return executer->executeRate > 0 && HP / Final(BuffType::MaxHP) < executer->executeRate;
}

void Character::Executed(const Ref<CharactorAction>& from, DamageKind damageType, float floatingRate, bool showText, bool showParticle) {
    if (showParticle) ShowEffect("Execute_FX", object->Position());
    float damage = Final(BuffType::MaxHP);
    for (const Ref<BlockExtention>& block : blockExtention)
        if (Ref<FaithBlock> faith = block.As<FaithBlock>()) {
            damage = faith->DamageCalulate(this, damage, DamageKind::None);
            break;
        }
    ITakeDamage(from, damage, damageType, floatingRate, showText, /*ignoreImmune=*/false);
}

void Character::Executed() {
    Log::Error("OldExecuted");
    HP = 0;
    if (HPBarFill) HPBarFill->fill = 0;
    ShowEffect("Execute_FX", object->Position());
    Death(/*isFall=*/false);
}

void Character::Damage() { ITakeDamage(Ref<CharactorAction>(), 1, DamageKind::None, 0, /*showText=*/true, /*ignoreImmune=*/false); }

void Character::Heal(float amount, bool byPotion, bool displayText, bool healLink, bool triggerOnHealAction) {
    if (isDying) return;
    for (const Ref<DamageExtention>& extension : std::vector(damageExtention))
        if (extension && extension->Enabled() && (healLink || !extension->IsLink()))
            amount = extension->OnHeal(amount, byPotion, displayText);
    if (byPotion) amount *= Final(BuffType::PotionEffect);

    const float most = Final(BuffType::MaxHP);
    const bool isFull = amount + HP >= most - 0.1f;
    HP = isFull ? most : HP + amount;
    if (HPBarFill) {
        if (isFull && HidesFullHpBar() && OwnsHpBar()) HPBarFadeOutTween();
        HPBarFill->fill = isFull ? 1 : HP / most;
    }
    CheckAdrenalines();
    if (amount > 0 && actionManager && triggerOnHealAction) actionManager->OnHeal();
    if (displayText && !hideHealingText)
        DisplayDamageText(Side::Enemy, amount, object->Position(), /*isHeal=*/true, /*isCrit=*/false, /*reduceDamage=*/false);
}

void Character::ShakeCamera(const glm::vec3& force, float time) {
    if (!CameraController::instance) return;
    float strength = glm::length(force);
    if (strength <= 0.01f) return;
    strength = std::min(strength * 0.5f * CameraShakeRate(), 0.3f);
    CameraController::instance->Shake(strength + time, strength);
}

// --- Guard switches and defenders ---

void Character::SetShield(bool isOn) {
    isShieldOn = isOn;
    if (characterCollider) characterCollider->SetRadius(isOn ? shieldOnRadius : originalColliderRadius);
}

void Character::SetPrefectBlock() {
    if (!canPrefectBlock) return;
    for (const Ref<BlockExtention>& block : blockExtention)
        if (Ref<PrefectBlock> perfect = block.As<PrefectBlock>()) {
            perfect->SetPrefectBlock();
            return;
        }
}

void Character::AddDamageExtention(const Ref<DamageExtention>& extension) {
    damageExtention.push_back(extension);
    std::stable_sort(damageExtention.begin(), damageExtention.end(), DamageExtentionComparer());
}

}  // namespace game
