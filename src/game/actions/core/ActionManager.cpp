// Which situations a unit has, and when each is ready.
#include "game/actions/core/ActionManager.h"

#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/displays/LightningManager.h"
#include "game/actions/moves/DashAttack.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

REGISTER(ActionManager);

namespace {

using SituationRef = ActionManager::SituationRef;

float RangeOf(const SituationRef& situation) { return situation->action ? situation->action->actionRange : 0; }
float CostOf(const SituationRef& situation) { return situation->SPPerCost; }

// Of one pair of minions the second is called by the first one's shots, and then no longer answers the player's tap.
bool IsCalledByPartner(const Character& unit) {
    constexpr int CALLER = 88, CALLED = 89;
    return unit.ID == CALLED && std::ranges::count(Save().p_usingMinion, CALLER) > 0;
}

}  // namespace

void ActionManager::OnCreate() {
    if (!character) character = GetComponentInParent<Character>();
    actionBelongs = character.IsSet() ? std::max(character->OwnSide(), Side::Enemy) : Side::Hero;
    layerMask = actionBelongs == Side::Enemy ? CharactorAction::PARTY_MASK : CharactorAction::ENEMY_MASK;
    if (character && !character->actionManager) character->actionManager = this;
}

// --- Registration ---

void ActionManager::InitActionSituations() {
    if (operatedByPanda) return;
    for (const SituationRef& situation : Situations(actions)) {
        if (!situation) continue;
        if (situation->condition == Condition::OnClick && IsCalledByPartner(*character)) situation->condition = Condition::None;
        AdditionalAddActionSituations(situation, /*isInit=*/true);
    }
    for (const Condition condition : {Condition::OpponentInRange, Condition::OnClick, Condition::OnHold})
        std::ranges::stable_sort(Listed(condition), {}, RangeOf);
    if (instantiateLightningManager) LightningManager::Make();
}

void ActionManager::InitPriorityActionSituations() {
    if (operatedByPanda) return;
    Log::Info("~~init priority action");
    for (const SituationRef& situation : Situations(priorityActions)) AdditionalAddActionSituations(situation, /*isInit=*/true);
}

void ActionManager::AdditionalAddActionSituations(const SituationRef& situation, bool isInit) {
    if (!situation || std::ranges::count(AddedActions, situation) > 0) return;
    AddedActions.push_back(situation);  // first: what fires at once may ask for its own situation
    Hold(situation);
    if (!isInit) SortAfterAdding(situation->condition);
}

void ActionManager::Hold(const SituationRef& situation) {
    const Condition condition = situation->condition;
    if (condition <= Condition::None || condition > Condition::OnAttackReal) return;
    switch (condition) {
        case Condition::AllianceHPFall: AllianceHPFallAction = situation; return;
        case Condition::OpponentInGroupRange: InGroupRangeAction = situation; return;
        case Condition::OnMinionDead: OnMinionDeadAction = situation; return;
        case Condition::Start: Trigger(nullptr, situation); return;
        case Condition::OnAttackPassive:
            AdditionalAddAttackSkillPassive(situation, situation->animationName);
            Log::Error((situation->action ? situation->action->object->name : "") +
                       " : It should not be used like this a string is needed, Use AdditionalAddAttackSkillPassive()");
            return;
        case Condition::OnClickOrHoldRelease:
            Listed(Condition::OnClick).push_back(situation);
            Listed(Condition::OnHoldRelease).push_back(situation);
            return;
        default:
            Listed(condition).push_back(situation);
            CheckCharacterStatus(condition, situation->conditionStatusTarget, situation->conditionStatusBuffType);
    }
}

void ActionManager::SortAfterAdding(Condition condition) {
    switch (condition) {
        case Condition::OpponentInRange: std::ranges::stable_sort(Listed(condition), {}, RangeOf); return;
        case Condition::OnClick:
        case Condition::OnHold:
        case Condition::OnHoldRelease: std::ranges::stable_sort(Listed(condition), {}, CostOf); return;
        case Condition::OnClickOrHoldRelease:
            SortAfterAdding(Condition::OnClick);
            SortAfterAdding(Condition::OnHoldRelease);
            return;
        default: return;
    }
}

void ActionManager::AdditionalAddAttackSkillPassive(const SituationRef& situation, const std::string& identifier) {
    OnAttackPassive.try_emplace(identifier, situation);
}

// --- Lookups ---

SituationRef ActionManager::SituationAt(int index) const {
    return index >= 0 && index < std::ssize(actions) ? actions[static_cast<std::size_t>(index)] : nullptr;
}

SituationRef ActionManager::GetAddedSituation(const Ref<CharactorAction>& action) const {
    for (const SituationRef& situation : AddedActions)
        if (situation->action == action) return situation;
    return nullptr;
}

Ref<CharactorAction> ActionManager::HasActionInAddedAction(const std::string& actionName) const {
    for (const SituationRef& situation : AddedActions) {
        if (!situation->action) continue;
        const std::string& name = situation->action->object->name;
        if (name == actionName || name == actionName + "(Clone)") return situation->action;
    }
    return nullptr;
}

int ActionManager::GetActionNumber(const Ref<CharactorAction>& action) const {
    for (std::size_t i = 0; i < actions.size(); ++i)
        if (actions[i] && actions[i]->action == action) return static_cast<int>(i);
    Log::Error("CannotFind");
    return 0;
}

// --- Cooldowns and counts ---

bool ActionManager::CheckCoolDown(const SituationRef& situation) {
    if (situation->CDTime <= 0) return true;
    double& ready = actionCDDict[situation];
    if (ActionUtility::IsAhead(ready)) return false;
    ready = Time::now + situation->CDTime;
    return true;
}

void ActionManager::SetCoolDown(const SituationRef& situation) { SetCoolDown(situation, situation->CDTime); }

void ActionManager::SetCoolDown(const SituationRef& situation, float cd) {
    const auto ready = actionCDDict.find(situation);
    if (ready == actionCDDict.end() || ActionUtility::IsAhead(ready->second)) actionCDDict[situation] = Time::now + cd;
}

bool ActionManager::CheckStack(const SituationRef& situation) {
    const int needed = situation->AddSkillWithStack;
    int& count = situation->AddSkillCurrentSkill;
    if (needed <= 0) return true;
    if (count < needed && ++count < needed) return false;
    const auto ready = actionCDDict.find(situation);
    if (ready == actionCDDict.end() || ActionUtility::IsAhead(ready->second)) count = 0;
    return true;
}

void ActionManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, actions, priorityActions, AbilityUpgradeContainer, minionSpecialAttack);
    FIELDS(attackFloatingRate, basicCriticalRate, basicCriticalDamage, currRequireSP, OverrideHoldTime, isMoveImmediately);
    FIELDS(instantiateLightningManager);
    CALLS(Cast, BackToIdle, SetMoveEnable, SetAnimatorBoolTrue, SetAnimatorBoolFalse, SetStopAddSp, EndOnClickSkill);
    CALLS(ShakeCamera, ShakeCameraLong, AutoApplyPassive, ForceStopDashing, ResetAttackValue);
    f.Call("SetIsTakeAction", &ActionManager::BeginAction);  // content calls it without an argument
}

}  // namespace game
