#include "game/actions/core/CharactorAction.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/InputController.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

void DamageRange::Describe(Fields& f) { FIELDS(damageCollider, damageRate, isTriggerByColliderSelf); }

void CharactorAction::OnCreate() { Init(); }

void CharactorAction::Init() {
    if (isInited) return;
    if (!character) character = GetComponentInParent<Character>();
    if (!character) return;
    SetActionBelongs();
    if (passiveSkill && passiveSkill->appliedDebuff) passiveSkill->appliedDebuff->Init();
    for (const PassiveRef& passive : extraPassiveSkill)
        if (passive && passive->appliedDebuff) passive->appliedDebuff->Init();
    isInited = true;
}

// --- Side and value ---

void CharactorAction::SetActionBelongs() {
    if (!character.IsSet()) return;
    if (character.As<Enemy>()) SetActionBelongs(character.As<Boss>() ? Side::Boss : Side::Enemy);
    else SetActionBelongs(character.As<Minion>() ? Side::Minion : Side::Hero);
}

void CharactorAction::SetActionBelongs(int side) {
    actionBelongs = friendlyFire ? Side::FriendlyFire : side;
    layerMask = friendlyFire ? PARTY_MASK | ENEMY_MASK : character.As<Enemy>() ? PARTY_MASK : ENEMY_MASK;
}

Ref<Character> CharactorAction::ValueSource() const {
    return character->isSummoned && character->summonedBy ? character->summonedBy : character;
}

void CharactorAction::UpdateActionValue(bool needSP) {
    actionValue = ValueSource()->Final(BuffType::Attack);
    ActionValueCommonCalculate(needSP);
}

void CharactorAction::ActionValueCommonCalculate(bool needSP) {
    const Ref<Character> source = ValueSource();
    isSkill = isSkill || needSP;
    actionValue *= HiddenActionValueCalculate();
    if (isSkill) actionValue *= source->Final(BuffType::SkillPower);
    const float share = source->Final(BuffType::MovingSpeedMultiplyAttack);
    if (share == 0) return;
    const auto bonus = [&](BuffType type) { return source->CalculatePropertyValue(type, false, true, true) - 1; };
    actionValue *= std::max((bonus(BuffType::MovingSpeed) + 0.2f * bonus(BuffType::AgentSpeed)) * share + 1, 1.f);
}

float CharactorAction::HiddenActionValueCalculate() { return std::exchange(hiddenActionValue, 1.f); }
void CharactorAction::UpdateRepelValue() { repelForceRate = repelRate * character->Final(BuffType::Repel); }

void SingleActionRateAction::UpdateActionValue(bool needSP) {
    CharactorAction::UpdateActionValue(needSP);
    if (!backUpedSingleActionRate) _cachedsingleActionRate = singleActionRate;
    backUpedSingleActionRate = true;
    const Ref<ActionManager> manager = character->actionManager;
    const Ref<SingleActionRateAction> special = manager ? manager->minionSpecialAttack.As<SingleActionRateAction>() : nullptr;
    if (special && followSpecialAttackRate) singleActionRate = special->singleActionRate;
    else if (special && multiplySpecialAttackRate) singleActionRate = special->singleActionRate * _cachedsingleActionRate;
    actionValue *= singleActionRate;
}

// --- The cast ---

void CharactorAction::Cast(const Ref<Character>&) { SetUpWhenCast(); }
void CharactorAction::Cast(const glm::vec3&) { SetUpWhenCast(); }

void CharactorAction::SetUpWhenCast() {
    isCritical = Random::Value() < critalRateMultiplier * character->Final(BuffType::Crit);
    damagedCharacters = {character};
    PlayEffect();
    CheckTriggeredPassive();
    if (actionAreaPreviewGO) actionAreaPreviewGO->SetActive(false);
    UpdateActionValue(false);
    onCast.Invoke();
    const Ref<Boss> boss = QuestManager::instance ? QuestManager::instance->lastBoss : nullptr;
    if (boss && boss->damageReduceTriggerHPLine > 0 && character.As<Hero>()) boss->ReceivedDamages.erase(this);
}

void CharactorAction::ActionBeforeCast() {
    if (actionAreaPreviewGO) actionAreaPreviewGO->SetActive(true);
    onTrigger.Invoke();
}

void CharactorAction::ActionAfterCast() { onCastEnd.Invoke(); }

void CharactorAction::ActionFinishHandle() {
    for (const PassiveRef& passive : std::vector(passives)) passive->EndTrigger();
}

bool CharactorAction::CheckIsAttack() const { return isAttack == IsAttack::Attack; }

void CharactorAction::PlayEffect() {
    for (const Ref<Particles>& effect : castEffects)
        if (effect) effect->Play();
    if (castEffects.empty())
        for (const std::string& key : castEffectKeys)
            if (!key.empty()) ShowEffect(key, character->object->Position());
    if (!soundName.empty() && AudioManager::instance) AudioManager::instance->PlaySound(soundName);
}

// --- Passives ---

void CharactorAction::CheckTriggeredPassive() {
    passives.clear();
    const auto roll = [this](const PassiveRef& passive) {
        if (passive && passive->passivePercentage > 0 && passive->passivePercentage >= Random::Value()) passives.push_back(passive);
    };
    roll(passiveSkill);
    for (const PassiveRef& passive : extraPassiveSkill) roll(passive);
    if (!willTriggerPassive) return;
    std::vector<PassiveRef> held = character->passiveSkills;
    if (character->group) held.insert(held.end(), character->group->passiveSkills.begin(), character->group->passiveSkills.end());
    for (const PassiveRef& passive : held)
        if (passive->IsTriggerByAttack()) roll(passive);
}

void CharactorAction::ApplyPassives(const Ref<Character>& target, std::vector<PassiveRef>& fired) {
    for (const PassiveRef& passive : std::vector(fired)) {
        passive->Trigger(character, target, this);
        using Type = AdditionalPassiveSkill::Type;
        if (passive->type == Type::Lightning || passive->type == Type::UseSkill) std::erase(fired, passive);
    }
}

// --- Hits in a volume ---

void CharactorAction::DaulDamageInRange(const DamageRange& range) {
    if (!range.damageCollider) return;
    bool hasHit = false;
    for (const Ref<Collider>& collider : Physics::Overlapping(range.damageCollider, layerMask))
        if (collider && HitOne(collider->GetComponentInParent<IDamagable>(), range)) hasHit = true;
    if (hasHit && character)
        character->AttackAddSP(repelRate * character->selfBaseProperties.GetTypeValue(BuffType::Repel) * ActionSpRate * spRate,
                               SPAddFixedAmount);
}

bool CharactorAction::HitOne(const Ref<IDamagable>& hit, const DamageRange& range) {
    if (!hit || !hit->readyToHit()) return false;
    const Ref<Character> unit = hit->_character();
    if (std::find(damagedCharacters.begin(), damagedCharacters.end(), unit) != damagedCharacters.end()) return false;
    damagedCharacters.push_back(unit);
    ApplyPassives(unit, passives);
    if (beforeDamagedAction) beforeDamagedAction(hit);
    if (unit->IsExecutedBy(character)) {
        unit->Executed(this, DamageKind::Range, 1, true, true);
        return true;
    }
    const Ref<Object> origin = blockFromAOECenter ? range.damageCollider->object : character->object;
    const glm::vec3 push = Character::DamageForce(origin, unit->object, character->object, repelForceRate, forwardVectorRatio);
    const float damage = actionValue * (isCritical ? character->Final(BuffType::CritDamage) : 1) * range.damageRate;
    const float spread = character->actionManager ? character->actionManager->attackFloatingRate : 0;
    const float dealt = hit->ITakeDamage(Ref<CharactorAction>(this), damage, push, DamageKind::Melee, spread, isCritical);
    if (onDamagedAction) onDamagedAction(hit, dealt);
    if (character->skillSystem && actionBelongs == Side::Hero) {
        if (ComboPanel::instance) ComboPanel::instance->AddCombo();
        InputController::RepelHaptic(repelForceRate);
    }
    return true;
}

// --- What content says of them ---

void CharactorAction::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, repelRate, critalRateMultiplier, isSkill, isAttack, friendlyFire, actionRange, canTargetImmune, actionRangeCollider,
           blockFromAOECenter, forwardVectorRatio, passiveSkill, extraPassiveSkill, willTriggerPassive, spRate, ActionSpRate,
           SPAddFixedAmount, StopAddSPDuringAction, actionAreaPreviewGO, castEffects, castEffectKeys, onHitParticleEffect, soundName,
           chainAction, onTrigger, onCast, onCastEnd);
}

void SingleActionRateAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(singleActionRate, followSpecialAttackRate, multiplySpecialAttackRate);
}

}  // namespace game
