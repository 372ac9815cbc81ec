#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/units/IDamagable.h"

namespace game {

class Buff;
class Character;
class CharactorAction;
class DashAttack;

enum class ActionState { Idle, RangeAttack, MeleeAttack, UseSkill, Defence, Evade };

// Holds a unit's actions, finds their targets and fires them; sets the unit's stats when it enters play.
//
// It sits on the unit's model, beside the animator, and has no update of its own. An action goes: something fires its situation,
// `Trigger` starts the animation, a state of the animator calls `Cast` at the moment of impact, `BackToIdle` ends it.
class ActionManager : public Component {
public:
    using SituationRef = std::shared_ptr<ActionSituation>;
    using Condition = ActionSituation::Condition;

    static constexpr float AIMING_DISTANCE_WEIGHT = 15;     // degrees of turning that a metre counts in the choice of a target
    static constexpr double CHECK_CONDITION_PERIOD = 0.25;  // seconds between two searches for something to do

    // --- Authored ---
    Ref<Character> character;
    std::vector<SituationRef> actions;          // an action's number is its place here
    std::vector<SituationRef> priorityActions;  // the leader's are registered before those
    Ref<Object> AbilityUpgradeContainer;        // its children hold the actions that abilities swap in
    Ref<CharactorAction> minionSpecialAttack;
    float attackFloatingRate = 0;  // spread of the damage of every hit
    float basicCriticalRate = 0.05f;
    float basicCriticalDamage = 1.75f;
    float currRequireSP = 0;         // what the skill bar shows as needed
    float OverrideHoldTime = 0;      // seconds until a press is a hold; 0: the usual time
    bool isMoveImmediately = false;  // halves its speed while the party walks up to a boss
    bool instantiateLightningManager = false;

    // --- State ---
    Side actionBelongs = Side::Enemy;  // Enemy for bosses, too
    int layerMask = 0;                 // the unit's opponents
    bool Inited = false;               // InitActionData has run
    bool operatedByPanda = false;      // driven by a behaviour tree
    ActionState actionState = ActionState::Idle;
    SituationRef currPlayingAction;  // triggered last
    Ref<DashAttack> lastDash;
    bool isTakingAction = false;
    bool isLookActionTarget = false;    // faces the target itself, not where it was
    bool isLockingRotation = false;     // freezes the facing and `targetCachedPosition`
    glm::vec3 targetCachedPosition{0};  // where the target was when the action began
    float specialAtkProb = 0;
    float targetScore = 0;                   // of the winner of the last search; lower is better
    std::vector<SituationRef> AddedActions;  // all that were registered, in that order

    // --- Entering play ---
    void InitActionData(int level, bool skipInitAtk = false);  // level -1 of a hero or minion: the owned one
    void CopyDetailFrom(const Ref<Character>& from);           // a summon takes over its summoner's stats
    void CopySingleProperty(const Ref<Character>& from, BuffType buffType, float multiplyValue);
    void ResetAttackValue();
    static int GetLevelDifficulty();  // for an elite foe's powers: Hell counts as 5. Foes' habits go by BasicAI's, where it is 2

    // --- Registration. A situation that is registered already stays as it is. ---
    void InitActionSituations();
    void InitPriorityActionSituations();
    void AdditionalAddActionSituations(const SituationRef& situation, bool isInit);
    void AdditionalAddAttackSkillPassive(const SituationRef& situation, const std::string& identifier);
    SituationRef SituationAt(int index) const;  // none outside `actions`
    SituationRef GetAddedSituation(const Ref<CharactorAction>& action) const;
    Ref<CharactorAction> HasActionInAddedAction(const std::string& actionName) const;  // by its object's name
    int GetActionNumber(const Ref<CharactorAction>& action) const;

    // --- Cooldowns and counts. A check that passes starts them anew. ---
    bool CheckCoolDown(const SituationRef& situation);
    void SetCoolDown(const SituationRef& situation);
    void SetCoolDown(const SituationRef& situation, float cd);  // one that has run out stays so
    bool CheckStack(const SituationRef& situation);

    // --- What fires situations ---
    void CheckCondition();  // in every frame of standing ready
    void CheckCharacterStatus(Condition condition, ActionSituation::ConditionStatusTarget paramType, BuffType buffType);
    void CheckOnAttackCondition();
    void TriggerOnClickAction();
    bool TriggerOnHoldAction();  // true: something fired
    bool CheckCanHold() const;
    void TriggerOnHoldReleaseAction();
    void TriggerPartyOnClickAction();
    void TriggerFollowPlayerSkillActions();
    void TriggerOnMinionDeadAction();
    void OnDeath();
    void OnHeal();
    void OnHPBarBreak();

    // --- Triggers and casts. A number outside `actions` does nothing. ---
    void Trigger(Ref<Character> target, SituationRef situation);
    void Cast(int index);
    void CastChainSkills(int index);
    void CastPassive(const std::string& identifier);
    void ForceCast(int index);  // whatever the unit does, and whatever the cooldown
    void ForceCast(Ref<Character> target, int index);
    void AutoApplyPassive(int skillno);

    // --- Searches; none when nobody qualifies. The nearest is the best mix of near and straight ahead. ---
    Ref<Character> GetNearestOpponentInRange(float range, bool canTargetImmune, bool checkRayCast);
    Ref<Character> GetNearestOpponentInRange(const Ref<CharactorAction>& action, bool canTargetImmune);
    Ref<Character> GetNearestOpponentInGroupRange(bool canTargetImmune);
    Ref<Character> GetOpponentInRange(float range, bool canTargetImmune) const;  // this and the three below: the first found
    Ref<Character> GetLayerMaskInRange(float range, int lm, bool canTargetImmune) const;
    Ref<Character> GetAllyInRange(float range, bool canTargetImmune) const;
    Ref<Character> GetHeroOpponentInRange(float range, bool canTargetImmune) const;  // no minion; immune ones always count
    Ref<Character> GetWeakestAllience() const;                                       // the hurt member with the fewest HP
    Ref<Character> GetPlayerCharacter() const;                                       // the leader of the unit's group
    bool HasObstruction(const Ref<Object>& target) const;
    static bool HasObstruction(const Ref<Object>& from, const Ref<Object>& to);

    // --- The current target ---
    void SetNearestTarget(float radius);
    void UpdateCurrentTarget(bool forcePanda);  // after an action: replaces a lost one, and goes back to idle without any
    void CheckNextTargetSwitch();
    void UpdateCachedPosition();

    // --- Looking. `lookAt` names an object; empty: the target. `rotationSpeed`: degrees a call; 999 turns at once. ---
    Ref<Object> FindLookTransform(const std::string& lookAt) const;
    void LookUpdate(const std::string& lookAt, float rotationSpeed, float shift);  // at a point up to `shift` metres off in x and in z
    void LookUpdate(const std::string& lookAt, float rotationSpeed);
    void DistanceUpdate();

    // --- The unit's state ---
    bool CharacterIsReady() const;
    void BackToIdle();
    void SetMoveEnable(int isEnable);  // 1 lets the unit walk
    void SetIsTakeAction(bool isTake = true);
    void SetAnimatorBoolTrue(const std::string& name);
    void SetAnimatorBoolFalse(const std::string& name);
    void ForceStopDashing();
    void RemoveBuff(const std::shared_ptr<Buff>& buff);
    void RemoveBuff(const std::string& buffName);

    // --- A follower leaves its fight while the player steers ---
    float ForceMoveIndex = 5;  // rises from 0 to 5 in the first 1.7 s of that
    Routine forceMoveCoroutine;
    void WaitCancelAndMove();
    void StopForceMoveCountDown();

    // --- The skill bar ---
    void DisplayRequireSP(float amount);
    void DisplayRequireSP(float amount, bool canCastWithoutTarget);
    void SetStopAddSp(bool SetTrue);
    void EndOnClickSkill();

    // --- Camera and effects ---
    void ShakeCamera(float strength);
    void ShakeCameraLong(float strength);
    void ZoomSkill(float target);
    void PlaySpawnEffect();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    using Situations = std::vector<SituationRef>;
    class Nesting;
    struct Search;

    void InitEnemyStats();
    void InitPartyStats(int level, bool skipInitAtk);

    Situations& Listed(Condition condition) { return actionSituations[static_cast<std::size_t>(condition)]; }
    void Hold(const SituationRef& situation);
    void SortAfterAdding(Condition condition);

    bool IsDue(const SituationRef& situation) { return CheckStack(situation) && CheckCoolDown(situation); }
    void FireAll(Condition condition);
    bool FireSkills(Condition condition);
    bool FireAt(const Ref<Character>& target, const SituationRef& situation);
    bool FireAtOpponentInRange();
    void FollowStatus(const SituationRef& situation, const Ref<Character>& subject, float status);
    void StartAnimation(const Ref<Character>& target, const ActionSituation& situation);
    bool Pay(const ActionSituation& situation);
    void RememberDash(const Ref<CharactorAction>& action);

    Ref<Character> Nearest(const Search& search);
    void AimAt(const Ref<Character>& target);
    void ShowTargetRing(bool isShown) const;
    float DistanceTo(const Ref<Character>& other) const;
    Routine ForceMoveCountDown();
    void BeginAction() { SetIsTakeAction(); }

    std::array<Situations, ActionSituation::CONDITION_COUNT> actionSituations;  // by condition
    std::unordered_map<std::string, SituationRef> OnAttackPassive;
    std::unordered_map<SituationRef, double> actionCDDict;  // game time from which each is ready
    SituationRef AllianceHPFallAction;
    SituationRef InGroupRangeAction;
    SituationRef OnMinionDeadAction;
    double checkConditionTimer = 0;  // game time of the next search
    int nestedCasts = 0;
};

}  // namespace game
