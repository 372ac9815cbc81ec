// What a unit is, its stat layers and its frame. Its other subjects have source files of their own.
#include "game/combat/units/Character.h"

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/explosives/Totem.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"

namespace game {

REGISTER(Character);

void Character::OnCreate() {
    if (!modelTrans) modelTrans = object->FindDeep("ModelContainer");
    if (!actionManager) actionManager = GetComponentInChildren<ActionManager>();
    if (!stateEffectControl) stateEffectControl = GetComponentInChildren<CharacterStateEffectControl>();
    if (!charAnim) charAnim = GetComponentInChildren<Animator>();
    if (Ref<BasicAI> ai = GetComponent<BasicAI>()) ai->character = this;
    if (!actionManager) return;
    actionManager->character = this;
    for (const auto& situation : actionManager->actions)
        if (situation && situation->action) situation->action->character = this;
}

void Character::Init() {
    agent = GetComponent<Agent>();
    if (agent) {
        InitProperty(BuffType::MovingSpeed, agent->speed);
        finalMovingSpeed = Final(BuffType::MovingSpeed);
    }
    rb = GetComponent<Body>();
    isAutoFollowing = true;
    if (modelTrans) OScale = modelTrans->LocalScale();
    if (shieldOnRadius > 0) {
        characterCollider = GetComponent<CapsuleCollider>();
        if (characterCollider) originalColliderRadius = characterCollider->Radius();
    }
    InitProperty(BuffType::ActionSpeed, 1);
    InitProperty(BuffType::SkillPower, 1);
}

// --- Stats ---

namespace {

enum class Rule { Flat, Percent, InversePercent, Reduction, Product };

Rule RuleOf(BuffType type) {
    switch (type) {
        case BuffType::Attack:
        case BuffType::MaxHP:
        case BuffType::Repel:
        case BuffType::ActionSpeed:
        case BuffType::MovingSpeed: return Rule::Percent;
        case BuffType::RepelResist: return Rule::InversePercent;
        case BuffType::MeleeAttackReceiveRate:
        case BuffType::RangeAttackReceiveRate: return Rule::Reduction;
        case BuffType::SPRate: return Rule::Product;
        default: return Rule::Flat;
    }
}

// The layers of one stat, as they are put together.
struct StatLayers {
    Rule rule;
    float sum = 1;  // the base, and what is added to it
    float factor = 1;

    void Add(PropertyContainer& sheet, BuffType type) {
        const float amount = sheet.GetTypeValue(type);
        switch (rule) {
            case Rule::Flat: sum += amount; break;
            case Rule::Percent:
            case Rule::InversePercent: factor += amount; break;
            case Rule::Reduction: factor *= 1 - amount; break;
            case Rule::Product:
                if (sheet.IsContainBuffType(type)) factor *= amount;
                break;
        }
    }
    float Result() const {
        const float share = std::max(factor, 0.1f);  // many slows leave a crawl, no way back
        return rule == Rule::InversePercent ? sum / share : sum * (rule == Rule::Percent ? share : factor);
    }
};

}  // namespace

float Character::CalculatePropertyValue(BuffType type, bool baseProperty, bool primaryBuff, bool secondaryBuff) {
    StatLayers layers{RuleOf(type)};
    if (baseProperty) layers.sum = selfBaseProperties.GetTypeValue(type);
    CharacterGroup* party = group.Get();
    if (primaryBuff) {
        layers.Add(selfPrimaryBuff, type);
        if (party) layers.Add(party->buffProperties, type);
    }
    if (secondaryBuff && selfSecondaryBuff.GetTypeValue(type) > 0) layers.Add(selfSecondaryBuff, type);
    if (primaryBuff) {
        layers.Add(selfIndependentBuff, type);
        if (party) layers.Add(party->buffIndependentProperties, type);
    }
    return layers.Result();
}

void Character::InitProperty(BuffType type, float value) {
    selfBaseProperties.SetTypeValue(type, value);
    selfFinalBuff.SetTypeValue(type, CalculatePropertyValue(type, /*baseProperty=*/true, /*primaryBuff=*/true, /*secondaryBuff=*/true));
}

void Character::BuffMultipliersCalculateApply(const std::vector<BuffType>& types) {
    for (BuffType type : types) RefreshStat(type);
}

void Character::CopyStatFrom(const Ref<Character>& from, BuffType type, float factor) {
    std::vector<std::pair<PropertyContainer*, PropertyContainer*>> sheets = {{&from->selfPrimaryBuff, &selfPrimaryBuff}};
    // The independent sheet undoes on a leader what only minions get. His puppet gets their haste, if not their strength.
    if (type != BuffType::ActionSpeed) sheets.emplace_back(&from->selfIndependentBuff, &selfIndependentBuff);
    ledger.CopyFrom(from->ledger, type, factor, sheets);
    const float whole = from->selfSecondaryBuff.GetTypeValue(type) * factor;
    copiedBonuses[type] = {whole, from->MultiplierBonus(from->buffsMultipliers, type) * factor};
    selfSecondaryBuff.SetTypeValue(type, whole);
    InitProperty(type, from->selfBaseProperties.GetTypeValue(type) * factor);
}

// --- Its frame ---

void Character::CharacterUpdate() { BasicUpdate(); }

void Character::BasicUpdate() {
    CheckFalling();
    ExternalForceApply();
    if (!isDying) DataUpdate();
}

void Character::DataUpdate() {
    CheckBuffExpire();
    CheckSpecialState();
    CheckHealPeriod();
    CheckAlwaysStatus();
}

void Character::CheckSpecialState() {
    if (immuneTimer > 0 && !isAlwaysImmune) immuneTimer -= Time::delta;
    if (stunTimer > 0) stunTimer -= Time::delta;
}

void Character::CheckAlwaysStatus() {
    if (!actionManager) return;
    using Condition = ActionSituation::Condition;
    using Status = ActionSituation::ConditionStatusTarget;
    actionManager->CheckCharacterStatus(Condition::SelfStatusAlways, Status::HP, BuffType::None);
    actionManager->CheckCharacterStatus(Condition::LeaderStatusAlways, Status::HP, BuffType::None);
    if (skillSystem) actionManager->CheckCharacterStatus(Condition::SelfStatusAlways, Status::SP, BuffType::None);
    if (group && !group->characters.empty() && group->characters.front()->skillSystem)
        actionManager->CheckCharacterStatus(Condition::LeaderStatusAlways, Status::SP, BuffType::None);
}

void Character::SetWalkAnimation() {
    if (charAnim && agent) charAnim->SetFloat("WalkSpeed", agent->Enabled() ? glm::length(agent->velocity) : 0);
}

void Character::OnLateUpdate() {
    SetHPBarPosition(/*forceSet=*/false);
    if (!rotateImmediatedly || !InputController::instance) return;
    const glm::vec3 steering = InputController::instance->currDir;
    if (glm::length(steering) <= std::numeric_limits<float>::min()) return;
    const float share = static_cast<float>(Time::STEP) * 4;
    object->LookAt(object->Position() + glm::mix(object->Forward(), steering, share));
}

// --- Its end ---

void Character::GiveBack() {
    ReleaseHpBar();
    for (const Ref<Totem>& totem : std::exchange(totems, {}))
        if (totem && totem->object->Active()) totem->hideCoroutine = totem->StartRoutine(totem->HideSelf());
    if (group) group->RemoveMember(this);
    if (followingPoint) engine::Destroy(followingPoint);
}

void Character::OnDestroy() { GiveBack(); }

void Character::Destroy() {
    StopAllRoutines();
    for (const Ref<Object>& child : dontDestroyTrans)
        if (child) child->SetParent(nullptr);
    GiveBack();  // not only at the frame's end: its group counts it no more
    if (!Content::ReleaseInstance(object)) engine::Destroy(object);
}

void Character::Describe(Fields& f) {
    IDamagable::Describe(f);
    FIELDS(ID, cannotMove, modelTrans, actionManager, stateEffectControl, charAnim, unFallable, ignoreFollowingPoint, isActionFreezing,
           isEliteRepel, shieldOnRadius, shieldAngle, shieldRadio, shieldMaxCapacity, shieldForce, ShieldWorldDisplay, canPrefectBlock,
           HPBarYOffset, HideHPBar, hideHealingText, antiHealing, antiPositiveHealing, ignoreBuff, deathAnimationTime, spawnParticlePrefab,
           overrideDeathEffect, dontDestroyTrans, onInitHPBar, onTeleportedEvent);
    CALLS(Damage);
    f.Call("Executed", static_cast<void (Character::*)()>(&Character::Executed));
}

}  // namespace game
