#include "game/actions/core/CharactorAction.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/physics/Collider.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(CharactorAction);

void CharactorAction::OnCreate() { Init(); }

void CharactorAction::OnStart() {
    if (sound && AudioManager::instance && (!sound->name.empty() || sound->clip)) soundName = AudioManager::instance->InitSound(sound);
}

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
    if (character.IsSet()) SetActionBelongs(character->OwnSide());
}

void CharactorAction::SetActionBelongs(Side side) {
    actionBelongs = friendlyFire ? Side::FriendlyFire : side;
    layerMask = friendlyFire ? PARTY_MASK | ENEMY_MASK : character->IsEnemy() ? PARTY_MASK : ENEMY_MASK;
}

Ref<Character> CharactorAction::ValueSource() const {
    return character->isSummoned && character->summonedBy ? character->summonedBy : character;
}

void CharactorAction::UpdateActionValue(bool needSP) {
    actionValue = ValueSource()->Final(BuffType::Attack);
    if (actionValueDebug) Log::Error(object->name + "actionValue:" + ToText(actionValue));
    ActionValueCommonCalculate(needSP);
}

void CharactorAction::ActionValueCommonCalculate(bool needSP) {
    const Ref<Character> source = ValueSource();
    isSkill = isSkill || needSP;
    actionValue *= HiddenActionValueCalculate();
    if (isSkill) {
        actionValue *= source->Final(BuffType::SkillPower);
        if (actionValueDebug) Log::Error(object->name + "actionValueUpdate as Skill:" + ToText(actionValue));
    }
    actionValue *= SpeedFactor(*source);
}

float CharactorAction::SpeedFactor(Character& source) {
    const float share = source.Final(BuffType::MovingSpeedMultiplyAttack);
    if (Approximately(share, 0)) return 1;
    const auto bonus = [&](BuffType type) {
        return source.CalculatePropertyValue(type, /*baseProperty=*/false, /*primaryBuff=*/true, /*secondaryBuff=*/true) - 1;
    };
    return std::max((bonus(BuffType::MovingSpeed) + 0.2f * bonus(BuffType::AgentSpeed)) * share + 1, 1.f);
}

float CharactorAction::HiddenActionValueCalculate() { return std::exchange(hiddenActionValue, 1.f); }
float CharactorAction::RepelForce() const { return repelRate * character->Final(BuffType::Repel); }

void SingleActionRateAction::UpdateActionValue(bool needSP) {
    CharactorAction::UpdateActionValue(needSP);
    UpdateSingleActionRate();
    actionValue *= singleActionRate;
}

void SingleActionRateAction::UpdateSingleActionRate() {
    if (!backUpedSingleActionRate) _cachedsingleActionRate = singleActionRate;
    backUpedSingleActionRate = true;
    const Ref<ActionManager> manager = character->actionManager;
    const Ref<SingleActionRateAction> special = manager ? manager->minionSpecialAttack.As<SingleActionRateAction>() : nullptr;
    if (special && followSpecialAttackRate) singleActionRate = special->singleActionRate;
    else if (special && multiplySpecialAttackRate) singleActionRate = special->singleActionRate * _cachedsingleActionRate;
}

// --- The cast ---

void CharactorAction::ActionBeforeCast() {
    if (actionAreaPreviewGO) actionAreaPreviewGO->SetActive(true);
    onTrigger.Invoke();
}

void CharactorAction::Cast(const Ref<Character>&) { SetUpWhenCast(); }
void CharactorAction::Cast(const glm::vec3&) { SetUpWhenCast(); }

void CharactorAction::SetUpWhenCast() {
    isCritical = Random::Value() < critalRateMultiplier * character->Final(BuffType::Crit);
    damagedCharacters.assign(1, character);
    PlayEffect();
    CheckTriggeredPassive();
    if (actionAreaPreviewGO) actionAreaPreviewGO->SetActive(false);
    UpdateActionValue(/*needSP=*/false);
    onCast.Invoke();
    ForgetBossDamage();
}

void CharactorAction::ForgetBossDamage() {
    const Ref<Boss> boss = QuestManager::instance ? QuestManager::instance->lastBoss : nullptr;
    if (boss && boss->damageReduceTriggerHPLine > 0 && character.As<Hero>()) boss->ReceivedDamages.erase(this);
}

void CharactorAction::CastAtCurrentTarget() {
    if (!character) return;
    Cast(Ref<Character>(character->currTarget));
    ActionAfterCast();
}

void CharactorAction::StandForMove() {
    character->actionManager->SetIsTakeAction();
    character->ForceStopRepel();
    character->actionManager->SetMoveEnable(0);
    CheckTriggeredPassive();
}

void CharactorAction::ActionAfterCast() { onCastEnd.Invoke(); }

void CharactorAction::ActionFinishHandle() {
    for (const PassiveRef& passive : std::vector(passives)) passive->EndTrigger();
}

bool CharactorAction::CheckIsAttack() const { return isAttack == IsAttack::Attack; }

void CharactorAction::PlayEffect() {
    for (const Ref<Particles>& effect : castEffects)
        if (effect) effect->Play();
    for (const std::string& key : castEffectKeys) {
        if (key.empty() || !castEffects.empty() || !PoolingManager::instance) continue;
        PoolingManager::instance->GetGameObject(key, [unit = character->object](const Ref<Object>& effect) {
            effect->SetPosition(unit->Position());
            effect->SetRotation(unit->Rotation());
            effect->SetActive(true);
        });
    }
    if (!soundName.empty()) AudioManager::Play(soundName);
}

// --- Passives ---

void CharactorAction::CheckTriggeredPassive() {
    passives.clear();
    const auto roll = [this](const PassiveRef& passive) {
        if (passive && passive->passivePercentage > 0 && passive->passivePercentage >= Random::Value()) passives.push_back(passive);
    };
    const auto rollHeld = [&roll](const std::vector<PassiveRef>& held) {
        for (const PassiveRef& passive : held)
            if (passive->IsTriggerByAttack()) roll(passive);
    };
    roll(passiveSkill);
    for (const PassiveRef& passive : extraPassiveSkill) roll(passive);
    if (!willTriggerPassive) return;
    rollHeld(character->passiveSkills);
    if (character->group) rollHeld(character->group->passiveSkills);
}

void CharactorAction::ApplyPassives(const Ref<Character>& target, std::vector<PassiveRef>& fired) {
    using Type = AdditionalPassiveSkill::Type;
    for (const PassiveRef& passive : std::vector(fired)) {
        passive->Trigger(character, target, this);
        if (passive->type == Type::Lightning || passive->type == Type::UseSkill) std::erase(fired, passive);
    }
}

// --- For content ---

void CharactorAction::CameraShake(float value) { character->actionManager->ShakeCamera(value > 0 ? value : repelRate); }
void CharactorAction::DebugTest(const std::string& debug) { Log::Error(object->name + " Said : " + debug); }

void CharactorAction::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, friendlyFire, repelRate, critalRateMultiplier, isSkill, isAttack, actionValueDebug, chainAction);
    FIELDS(actionRange, actionRangeCollider, canTargetImmune, blockFromAOECenter, forwardVectorRatio);
    FIELDS(passiveSkill, extraPassiveSkill, willTriggerPassive, spRate, ActionSpRate, SPAddFixedAmount, StopAddSPDuringAction);
    FIELDS(actionAreaPreviewGO, castEffects, castEffectKeys, onHitParticleEffect, sound, soundName, onTrigger, onCast, onCastEnd);
    CALLS(CameraShake, ClearAllCoroutine, DebugTest);
}

void SingleActionRateAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(singleActionRate, followSpecialAttackRate, multiplySpecialAttackRate);
}

}  // namespace game
