// What fires a unit's situations, and the way from a trigger to its cast.
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/moves/DashAttack.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

// Counts the triggers and casts that run within each other, so that actions which lead back to themselves come to an end.
class ActionManager::Nesting {
public:
    explicit Nesting(ActionManager& owner) : manager(&owner) { ++manager->nestedCasts; }
    ~Nesting() { --manager->nestedCasts; }

    bool IsTooDeep() const {
        constexpr int DEEPEST = 8;
        if (manager->nestedCasts <= DEEPEST) return false;
        Log::Fault("The actions of " + manager->character->object->name + " fire each other without end");
        return true;
    }

private:
    Ref<ActionManager> manager;
};

namespace {

std::optional<float> StatusOf(Character& subject, ActionSituation::ConditionStatusTarget what, BuffType buffType) {
    using Status = ActionSituation::ConditionStatusTarget;
    switch (what) {
        case Status::HP: return subject.HP / subject.Final(BuffType::MaxHP);
        case Status::SP:
            if (!subject.skillSystem) return std::nullopt;
            return subject.skillSystem->currSP / subject.skillSystem->maxSP;
        case Status::BuffPercentage:
            return subject.CalculatePropertyValue(buffType, /*baseProperty=*/false, /*primaryBuff=*/true, /*secondaryBuff=*/true) - 1;
    }
    return std::nullopt;
}

std::vector<Ref<ActionManager>> ManagersOfGroup(const Ref<Character>& unit) {
    std::vector<Ref<ActionManager>> managers;
    for (const Ref<Character>& member : ActionUtility::GroupMembers(unit))
        if (member->actionManager) managers.push_back(member->actionManager);
    return managers;
}

}  // namespace

// --- Standing ready ---

void ActionManager::CheckCondition() {
    if (GameManager::instance->currGameState != GameManager::GameState::Playing) return;
    for (const SituationRef& situation : Listed(Condition::OnCD))
        if (CheckCoolDown(situation)) return Trigger(character->currTarget, situation);
    if (operatedByPanda || !CharacterIsReady() || ActionUtility::IsAhead(checkConditionTimer)) return;
    checkConditionTimer = Time::now + CHECK_CONDITION_PERIOD;

    if (AllianceHPFallAction && FireAt(GetWeakestAllience(), AllianceHPFallAction)) return;
    if (FireAtOpponentInRange()) return;
    if (InGroupRangeAction && FireAt(GetNearestOpponentInGroupRange(/*canTargetImmune=*/false), InGroupRangeAction)) return;
    AimAt(nullptr);
    if (!character->isAutoFollowing) BackToIdle();
}

bool ActionManager::FireAt(const Ref<Character>& target, const SituationRef& situation) {
    if (!target || !CheckCoolDown(situation)) return false;
    Trigger(target, situation);
    return true;
}

bool ActionManager::FireAtOpponentInRange() {
    const Situations attacks = Listed(Condition::OpponentInRange);
    if (attacks.empty() || !attacks.back()->action) return false;
    const Ref<Character> target = GetNearestOpponentInRange(attacks.back()->action, /*canTargetImmune=*/false);
    if (!target) return false;
    bool hasFired = false;
    for (const SituationRef& attack : attacks) {
        const bool canPay = !character->skillSystem || character->skillSystem->currSP >= attack->SPPerCost;
        if (!canPay || !attack->action || DistanceTo(target) >= attack->action->actionRange || !CheckCoolDown(attack)) continue;
        if (attack == attacks.front())
            for (const SituationRef& along : Situations(Listed(Condition::OnAttack)))
                if (IsDue(along)) Trigger(target, along);
        Trigger(target, attack);
        hasFired = true;
    }
    return hasFired;
}

// --- HP, SP and stats ---

void ActionManager::CheckCharacterStatus(Condition condition, ActionSituation::ConditionStatusTarget paramType, BuffType buffType) {
    if (condition < Condition::SelfStatus || condition > Condition::LeaderStatusAlways) return;
    if (Listed(condition).empty() || character->isDying) return;
    const Ref<Character> leader = GetPlayerCharacter();
    const bool ofLeader = condition == Condition::LeaderStatus || condition == Condition::LeaderStatusAlways;
    const Ref<Character> subject = ofLeader ? leader : character;
    const std::optional<float> status = subject ? StatusOf(*subject, paramType, buffType) : std::nullopt;
    if (!status) return;
    for (const SituationRef& situation : Situations(Listed(condition))) {
        if (situation->conditionStatusTarget != paramType || situation->conditionStatusBuffType != buffType) continue;
        if (situation->actionTarget == ActionSituation::ActionTarget::Leader && !leader) continue;
        if (situation->actionTarget == ActionSituation::ActionTarget::Enemy && !character->currTarget) continue;
        FollowStatus(situation, subject, *status);
    }
}

// A buff that a status gives is given once, and taken away with the status.
void ActionManager::FollowStatus(const SituationRef& situation, const Ref<Character>& subject, float status) {
    const Ref<AddBuff> giver = situation->action.As<AddBuff>();
    const std::shared_ptr<Buff> buff = giver && giver->buffScriptObject ? giver->buffScriptObject->buff : nullptr;
    const bool holdsBuff = buff && subject->CheckContainBuff(buff);
    if (!situation->CheckFulfillCondition(status)) {
        if (holdsBuff) subject->RemoveBuff(buff, /*skipVisualRemove=*/false);
    } else if (!holdsBuff && CheckCoolDown(situation)) {
        Trigger(character->currTarget, situation);
    }
}

// --- The player's finger ---

// A hold asks for each skill's own cost and begins silently; the others ask for what the bar shows as needed.
bool ActionManager::FireSkills(Condition condition) {
    const Ref<SkillSystem> bar = character->skillSystem;
    if (!bar) return false;
    const bool isHold = condition == Condition::OnHold;
    const Situations skills = Listed(condition);
    bool hasFired = false;
    for (auto skill = skills.rbegin(); skill != skills.rend(); ++skill) {
        const float needed = isHold ? (*skill)->SPPerCost : bar->skillRequireSP;
        if (needed > bar->currSP || !CheckCoolDown(*skill)) continue;
        if (!hasFired) {
            bar->isUsingSkill = true;
            if (!isHold) AudioManager::Play("Skill");
        }
        hasFired = true;
        Trigger(character->currTarget, *skill);
    }
    return hasFired;
}

void ActionManager::TriggerOnClickAction() {
    if (!FireSkills(Condition::OnClick) || GetPlayerCharacter() != character) return;
    for (const Ref<ActionManager>& member : ManagersOfGroup(character)) member->TriggerFollowPlayerSkillActions();
}

bool ActionManager::TriggerOnHoldAction() { return FireSkills(Condition::OnHold); }
void ActionManager::TriggerOnHoldReleaseAction() { FireSkills(Condition::OnHoldRelease); }
bool ActionManager::CheckCanHold() const { return !actionSituations[static_cast<std::size_t>(Condition::OnHold)].empty(); }

void ActionManager::TriggerPartyOnClickAction() {
    const Situations skills = Listed(Condition::OnClick);
    for (auto skill = skills.rbegin(); skill != skills.rend(); ++skill)
        if ((*skill)->SPPerCost <= 0 && CheckCoolDown(*skill)) Trigger(character->currTarget, *skill);
    for (const Ref<ActionManager>& member : ManagersOfGroup(character)) {
        member->TriggerFollowPlayerSkillActions();
        member->TriggerOnHoldReleaseAction();
    }
}

// --- What happens to the unit ---

void ActionManager::FireAll(Condition condition) {
    for (const SituationRef& situation : Situations(Listed(condition)))
        if (CheckCoolDown(situation)) Trigger(character->currTarget, situation);
}

void ActionManager::TriggerFollowPlayerSkillActions() { FireAll(Condition::FollowPlayerSkill); }
void ActionManager::OnDeath() { FireAll(Condition::OnDead); }
void ActionManager::OnHPBarBreak() { FireAll(Condition::BossOnHPBarBreak); }

void ActionManager::OnHeal() {
    for (const SituationRef& situation : Situations(Listed(Condition::OnHeal)))
        if (IsDue(situation)) Trigger(character->currTarget, situation);
}

void ActionManager::TriggerOnMinionDeadAction() {
    if (OnMinionDeadAction && CheckCoolDown(OnMinionDeadAction)) Trigger(character->currTarget, OnMinionDeadAction);
}

// An attack fires one of them, which then lets the others go first: a hero who strikes slowly would never get to the last.
void ActionManager::CheckOnAttackCondition() {
    Situations& waiting = Listed(Condition::OnAttackReal);
    const auto due = std::ranges::find_if(waiting, [this](const SituationRef& situation) { return IsDue(situation); });
    if (due == waiting.end()) return;
    std::rotate(due, due + 1, waiting.end());
    Trigger(character->currTarget, waiting.back());
}

// --- Triggers. Their arguments are copies: what they cast may change the target and the lists. ---

void ActionManager::Trigger(Ref<Character> target, SituationRef situation) {
    const Nesting nesting(*this);
    const Ref<CharactorAction> action = situation ? situation->action : nullptr;
    if (!action || nesting.IsTooDeep()) return;
    AimAt(target);
    character->isAutoFollowing = false;
    action->ActionBeforeCast();
    if (character->agent && character->agent->Enabled() && !character->isForceBacking && !character->isForceMoving) {
        character->agent->Stop();
        UpdateCachedPosition();
    }
    StartAnimation(target, *situation);
    currPlayingAction = situation;
    action->ActionAfterCast();
}

void ActionManager::StartAnimation(const Ref<Character>& target, const ActionSituation& situation) {
    const std::string& animation = situation.animationName;
    if (animation.empty() || animation == "DirectCast") {
        const bool isFree = situation.SPPerCost == 0 || !character->skillSystem;
        if (!isFree && !Pay(situation)) return;
        if (!isFree) Log::Info(character->object->name + ": cast skill");
        situation.action->Cast(target);
    } else if (character->charAnim && animation == "Attack") {
        character->charAnim->SetBool(animation, true);
    } else if (character->charAnim) {
        if (!character->charAnim->Has(animation)) Log::Fault(object->Path() + ": no state of its animator is called " + animation);
        character->charAnim->SetTrigger(animation);
    }
}

bool ActionManager::Pay(const ActionSituation& situation) {
    if (situation.SPPerCost <= 0 || !character->skillSystem) return false;
    return character->skillSystem->ReduceSPByAnimation(situation.SPPerCost, situation.SPDropTime, /*forceReduce=*/false,
                                                       situation.action->StopAddSPDuringAction);
}

// --- Casts ---

void ActionManager::Cast(int index) {
    const Nesting nesting(*this);
    const SituationRef situation = SituationAt(index);
    const Ref<CharactorAction> action = situation ? situation->action : nullptr;
    if (!action || nesting.IsTooDeep()) return;
    Pay(*situation);
    action->Cast(Ref<Character>(character->currTarget));
    CastChainSkills(index);
    RememberDash(action);
    if (action->CheckIsAttack()) {
        CheckOnAttackCondition();
        character->UpdateNonAttackTimer(/*isSkill=*/situation->SPPerCost > 0);
    }
    action->ActionAfterCast();
}

void ActionManager::CastChainSkills(int index) {
    const SituationRef situation = SituationAt(index);
    if (!situation) return;
    for (const int next : std::vector(situation->chainSkills))
        if (const SituationRef chained = SituationAt(next); chained && IsDue(chained)) Cast(next);
}

void ActionManager::CastPassive(const std::string& identifier) {
    Log::Warning("Cast : " + identifier);
    const auto found = OnAttackPassive.find(identifier);
    if (found == OnAttackPassive.end()) return;
    Log::Warning("Cast Success");
    const Nesting nesting(*this);
    const SituationRef situation = found->second;
    const Ref<CharactorAction> action = situation->action;
    if (!action || nesting.IsTooDeep() || !IsDue(situation)) return;
    Pay(*situation);
    action->Cast(Ref<Character>(character->currTarget));
    RememberDash(action);
    character->UpdateNonAttackTimer(/*isSkill=*/situation->SPPerCost > 0);
    action->ActionAfterCast();
}

void ActionManager::ForceCast(int index) { ForceCast(character->currTarget, index); }

void ActionManager::ForceCast(Ref<Character> target, int index) {
    const SituationRef situation = SituationAt(index);
    if (!situation) return;
    BackToIdle();
    Trigger(target, situation);
    CastChainSkills(index);
    RememberDash(situation->action);
    character->UpdateNonAttackTimer(/*isSkill=*/situation->SPPerCost > 0);
}

void ActionManager::RememberDash(const Ref<CharactorAction>& action) {
    if (const Ref<DashAttack> dash = action.As<DashAttack>()) lastDash = dash;
}

void ActionManager::AutoApplyPassive(int skillno) {
    const SituationRef situation = SituationAt(skillno);
    const Ref<Character> target = character->currTarget;
    if (situation && situation->action && target) situation->action->ApplyPassives(target, situation->action->passives);
}

}  // namespace game
