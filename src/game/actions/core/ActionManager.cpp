#include "game/actions/core/ActionManager.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(ActionManager);

void ActionManager::OnCreate() {
    if (!character) character = GetComponentInParent<Character>();
    const bool isEnemy = bool(character.As<Enemy>());
    actionBelongs = isEnemy ? Side::Enemy : character.As<Minion>() ? Side::Minion : Side::Hero;
    layerMask = isEnemy ? CharactorAction::PARTY_MASK : CharactorAction::ENEMY_MASK;
    if (character && !character->actionManager) character->actionManager = this;
}

// --- Registration ---

void ActionManager::InitActionSituations() {
    if (operatedByPanda) return;
    for (const SituationRef& situation : std::vector(actions))
        if (situation) AdditionalAddActionSituations(situation, true);
}

void ActionManager::InitPriorityActionSituations() {
    if (operatedByPanda) return;
    for (const SituationRef& situation : std::vector(priorityActions)) AdditionalAddActionSituations(situation, true);
}

void ActionManager::AdditionalAddActionSituations(const SituationRef& situation, bool) {
    using Condition = ActionSituation::Condition;
    const Condition condition = situation->condition;
    switch (condition) {
        case Condition::None: return;
        case Condition::Start: Trigger(nullptr, situation); return;
        case Condition::OnMinionDead: OnMinionDeadAction = situation; return;
        case Condition::OnAttackPassive: AdditionalAddAttackSkillPassive(situation, situation->animationName); return;
        case Condition::OnClickOrHoldRelease:
            actionSituations[static_cast<int>(Condition::OnClick)].push_back(situation);
            actionSituations[static_cast<int>(Condition::OnHoldRelease)].push_back(situation);
            return;
        default: actionSituations[static_cast<int>(condition)].push_back(situation);
    }
    if (condition >= Condition::SelfStatus && condition <= Condition::LeaderStatusAlways)
        CheckCharacterStatus(condition, situation->conditionStatusTarget, situation->conditionStatusBuffType);
}

void ActionManager::AdditionalAddAttackSkillPassive(const SituationRef& situation, const std::string& identifier) {
    OnAttackPassive.try_emplace(identifier, situation);
}

// --- Cooldowns and stacks. A check that passes starts them anew. ---

bool ActionManager::CheckCoolDown(const SituationRef& situation) {
    if (situation->CDTime <= 0) return true;
    double& ready = actionCDDict[situation];
    if (ready > Time::now) return false;
    ready = Time::now + situation->CDTime;
    return true;
}

bool ActionManager::CheckStack(const SituationRef& situation) {
    const int needed = situation->AddSkillWithStack;
    int& count = situation->AddSkillCurrentSkill;
    if (needed <= 0) return true;
    if (count < needed && ++count < needed) return false;
    const auto ready = actionCDDict.find(situation);
    if (ready == actionCDDict.end() || ready->second > Time::now) count = 0;
    return true;
}

// --- Firing ---

bool ActionManager::CharacterIsReady() const {
    return character->stunTimer <= 0 && character->isReady && !character->isDying && !character->isRepeling && !isTakingAction;
}

void ActionManager::AimAt(const Ref<Character>& target) {
    if (character->currTarget == target) return;
    if (actionBelongs == Side::Hero) {
        if (character->currTarget && character->currTarget->stateEffectControl) character->currTarget->stateEffectControl->HideEnemyRing();
        if (target && target->stateEffectControl) target->stateEffectControl->DisplayEnemyRing();
    }
    character->currTarget = target;
}

void ActionManager::Trigger(const Ref<Character>& target, const SituationRef& situation) {
    AimAt(target);
    character->isAutoFollowing = false;
    const Ref<CharactorAction> action = situation->action;
    if (!action) return;
    action->ActionBeforeCast();
    if (character->agent && character->agent->IsActive() && !character->isForceBacking && !character->isForceMoving)
        character->agent->Stop();
    UpdateCachedPosition();

    const std::string& animation = situation->animationName;
    const Ref<Animator> animator = character->charAnim;
    if (animation.empty() || animation == "DirectCast") {
        const Ref<SkillSystem> skills = character->skillSystem;
        const bool isFree = situation->SPPerCost == 0 || !skills;
        if (isFree || (situation->SPPerCost > 0 &&
                       skills->ReduceSPByAnimation(situation->SPPerCost, situation->SPDropTime, false, action->StopAddSPDuringAction)))
            action->Cast(target);
    } else if (animator && animation == "Attack") {
        animator->SetBool(animation, true);
    } else if (animator) {
        animator->SetTrigger(animation);
    }
    currPlayingAction = situation;
    action->ActionAfterCast();
}

void ActionManager::Cast(int index) {
    if (index < 0 || index >= static_cast<int>(actions.size())) return;
    const SituationRef situation = actions[static_cast<std::size_t>(index)];
    const Ref<CharactorAction> action = situation->action;
    if (!action) return;
    if (situation->SPPerCost > 0 && character->skillSystem)
        character->skillSystem->ReduceSPByAnimation(situation->SPPerCost, situation->SPDropTime, false, action->StopAddSPDuringAction);
    action->Cast(character->currTarget);
    for (int chained : situation->chainSkills)
        if (chained >= 0 && chained < static_cast<int>(actions.size()) && CheckStack(actions[chained]) && CheckCoolDown(actions[chained]))
            Cast(chained);
    if (action->CheckIsAttack()) {
        FireFirst(ActionSituation::Condition::OnAttackReal);
        character->UpdateNonAttackTimer(situation->SPPerCost > 0);
    }
    action->ActionAfterCast();
}

void ActionManager::CastPassive(const std::string& identifier) {
    Log::Warning("Cast : " + identifier);
    const auto found = OnAttackPassive.find(identifier);
    if (found == OnAttackPassive.end()) return;
    const SituationRef situation = found->second;
    if (!CheckStack(situation) || !CheckCoolDown(situation) || !situation->action) return;
    Log::Warning("Cast Success");
    if (situation->SPPerCost > 0 && character->skillSystem)
        character->skillSystem->ReduceSPByAnimation(situation->SPPerCost, situation->SPDropTime, false,
                                                    situation->action->StopAddSPDuringAction);
    situation->action->Cast(character->currTarget);
    character->UpdateNonAttackTimer(situation->SPPerCost > 0);
    situation->action->ActionAfterCast();
}

std::vector<ActionManager::SituationRef> ActionManager::Listed(ActionSituation::Condition condition) const {
    const auto found = actionSituations.find(static_cast<int>(condition));
    return found == actionSituations.end() ? std::vector<SituationRef>() : found->second;
}

bool ActionManager::FireFirst(ActionSituation::Condition condition) {
    for (const SituationRef& situation : Listed(condition))
        if (CheckStack(situation) && CheckCoolDown(situation)) {
            Trigger(character->currTarget, situation);
            return true;
        }
    return false;
}

void ActionManager::FireAll(ActionSituation::Condition condition) {
    for (const SituationRef& situation : Listed(condition))
        if (CheckStack(situation) && CheckCoolDown(situation)) Trigger(character->currTarget, situation);
}

void ActionManager::OnDeath() { FireAll(ActionSituation::Condition::OnDead); }
void ActionManager::OnHeal() { FireAll(ActionSituation::Condition::OnHeal); }
void ActionManager::OnHPBarBreak() { FireAll(ActionSituation::Condition::BossOnHPBarBreak); }

void ActionManager::TriggerOnMinionDeadAction() {
    if (OnMinionDeadAction && CheckCoolDown(OnMinionDeadAction)) Trigger(character->currTarget, OnMinionDeadAction);
}

Ref<Character> ActionManager::NearestOpponent(float range) const {
    constexpr float WEIGHT = 15;  // degrees that a metre counts
    Ref<Character> best;
    float bestScore = NEVER;
    for (const Ref<Collider>& collider : Physics::OverlapSphere(object->Position(), range, layerMask)) {
        const Ref<Character> unit = collider->GetComponentInParent<Character>();
        if (!unit || unit->isDying || unit->immuneTimer > 0) continue;
        const glm::vec3 way = unit->object->Position() - character->object->Position();
        const float distance = glm::length(way);
        const float turn =
            distance < 1e-5f ? 0 : glm::degrees(std::acos(glm::clamp(glm::dot(way / distance, character->object->Forward()), -1.f, 1.f)));
        if (turn + WEIGHT * distance >= bestScore) continue;
        bestScore = turn + WEIGHT * distance;
        best = unit;
    }
    return best;
}

void ActionManager::CheckCondition() {
    constexpr double PERIOD = 0.25;  // seconds between two searches
    if (!GameManager::instance || GameManager::instance->currGameState != GameManager::GameState::Playing) return;
    if (FireFirst(ActionSituation::Condition::OnCD)) return;
    if (operatedByPanda || !CharacterIsReady() || checkConditionTimer > Time::now) return;
    checkConditionTimer = Time::now + PERIOD;
    bool hasFired = false;
    const std::vector<SituationRef> attacks = Listed(ActionSituation::Condition::OpponentInRange);
    float range = 0;
    for (const SituationRef& attack : attacks) range = std::max(range, attack->action->actionRange);
    const Ref<Character> target = attacks.empty() ? nullptr : NearestOpponent(range);
    for (std::size_t i = 0; target && i < attacks.size(); ++i) {
        const bool canPay = !character->skillSystem || character->skillSystem->currSP >= attacks[i]->SPPerCost;
        const bool isNear = glm::distance(target->object->Position(), character->object->Position()) < attacks[i]->action->actionRange;
        if (!canPay || !isNear || !CheckCoolDown(attacks[i])) continue;
        if (i == 0) FireAll(ActionSituation::Condition::OnAttack);
        Trigger(target, attacks[i]);
        hasFired = true;
    }
    if (hasFired) return;
    AimAt(nullptr);
    if (!character->isAutoFollowing) BackToIdle();
}

void ActionManager::BackToIdle() {
    if (const Ref<Animator> animator = character->charAnim) {
        animator->SetBool("Attack", false);
        if (currPlayingAction && !currPlayingAction->animationName.empty()) animator->ResetTrigger(currPlayingAction->animationName);
    }
    isTakingAction = isLookActionTarget = false;
    character->isRepelDisable = false;
    character->isAutoFollowing = true;
}

void ActionManager::SetMoveEnable(int isEnable) { character->TryToSetAgent(isEnable == 1, true); }

void ActionManager::UpdateCachedPosition() {
    if (character->currTarget && !isLockingRotation) targetCachedPosition = character->currTarget->object->Position();
}

void ActionManager::UpdateCurrentTarget(bool forcePanda) {
    if ((operatedByPanda && !forcePanda) || character->stunTimer > 0 || !character->isReady || character->isDying) return;
    const Ref<Character> target = character->currTarget;
    const Ref<CharactorAction> action = currPlayingAction ? currPlayingAction->action : nullptr;
    const bool isLost = !target || target->isDying || (target->immuneTimer > 0 && !(action && action->canTargetImmune));
    const bool isFar = target && action && glm::distance(target->object->Position(), character->object->Position()) >= action->actionRange;
    if (isLost || isFar) AimAt(action ? NearestOpponent(action->actionRange) : nullptr);
    if (!character->currTarget) BackToIdle();
}

// --- Actions that follow a status ---

std::optional<float> ActionManager::StatusOf(const Ref<Character>& subject, ActionSituation::ConditionStatusTarget what,
                                             BuffType buffType) const {
    using Status = ActionSituation::ConditionStatusTarget;
    switch (what) {
        case Status::HP: return subject->HP / subject->Final(BuffType::MaxHP);
        case Status::SP:
            if (!subject->skillSystem) return std::nullopt;
            return subject->skillSystem->currSP / subject->skillSystem->maxSP;
        case Status::BuffPercentage: return subject->CalculatePropertyValue(buffType, false, true, true) - 1;
    }
    return std::nullopt;
}

void ActionManager::CheckCharacterStatus(ActionSituation::Condition condition, ActionSituation::ConditionStatusTarget paramType,
                                         BuffType buffType) {
    const auto listed = actionSituations.find(static_cast<int>(condition));
    if (listed == actionSituations.end() || listed->second.empty() || character->isDying) return;
    using Condition = ActionSituation::Condition;
    const Ref<Character> leader =
        character->group && !character->group->characters.empty() ? character->group->characters.front() : nullptr;
    const bool ofLeader = condition == Condition::LeaderStatus || condition == Condition::LeaderStatusAlways;
    const Ref<Character> subject = ofLeader ? leader : character;
    const std::optional<float> status = subject ? StatusOf(subject, paramType, buffType) : std::nullopt;
    if (!status) return;
    for (const SituationRef& situation : std::vector(listed->second)) {
        if (situation->conditionStatusTarget != paramType || situation->conditionStatusBuffType != buffType) continue;
        if (situation->actionTarget == ActionSituation::ActionTarget::Leader && !leader) continue;
        if (situation->actionTarget == ActionSituation::ActionTarget::Enemy && !character->currTarget) continue;
        const Ref<AddBuff> giver = situation->action.As<AddBuff>();
        const std::shared_ptr<Buff> buff = giver && giver->buffScriptObject ? giver->buffScriptObject->buff : nullptr;
        const bool holdsBuff = buff && subject->CheckContainBuff(buff);
        if (!situation->CheckFulfillCondition(*status)) {
            if (holdsBuff) subject->RemoveBuff(buff, false);
        } else if (!holdsBuff && CheckCoolDown(situation)) {
            Trigger(character->currTarget, situation);
        }
    }
}

// --- The skill bar ---

void ActionManager::DisplayRequireSP(float amount) {
    currRequireSP = amount;
    if (character->skillSystem) character->skillSystem->UpdateSkillPanel(amount);
}

void ActionManager::DisplayRequireSP(float amount, bool canCastWithoutTarget) {
    if (character->skillSystem) character->skillSystem->canCastWithoutTarget = canCastWithoutTarget;
    DisplayRequireSP(amount);
}

int ActionManager::GetActionNumber(const Ref<CharactorAction>& action) const {
    for (std::size_t i = 0; i < actions.size(); ++i)
        if (actions[i] && actions[i]->action == action) return static_cast<int>(i);
    Log::Error("CannotFind");
    return 0;
}

void ActionManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, actions, priorityActions, AbilityUpgradeContainer, attackFloatingRate, basicCriticalRate, basicCriticalDamage,
           isMoveImmediately, minionSpecialAttack, OverrideHoldTime);
    CALLS(Cast, BackToIdle, SetMoveEnable);
}

}  // namespace game
