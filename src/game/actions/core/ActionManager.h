#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/ActionSituation.h"

namespace game {

class Character;
class CharactorAction;
class HeroScriptData;

// Holds a unit's actions and fires them; sets its stats when it enters play.
class ActionManager : public Component {
public:
    using SituationRef = std::shared_ptr<ActionSituation>;

    Ref<Character> character;
    std::vector<SituationRef> actions;  // an action's number is its place here
    std::vector<SituationRef> priorityActions;
    Ref<Object> AbilityUpgradeContainer;  // holds replacement actions
    int actionBelongs = 0;                // Side, but 0 for bosses, too
    int layerMask = 0;                    // the unit's opponents
    float attackFloatingRate = 0;
    float basicCriticalRate = 0.05f;
    float basicCriticalDamage = 1.75f;

    // --- State ---
    SituationRef currPlayingAction;
    bool isTakingAction = false;
    bool isLookActionTarget = false;
    bool isLockingRotation = false;
    bool operatedByPanda = false;  // driven by a behaviour tree
    bool isMoveImmediately = false;
    glm::vec3 targetCachedPosition{0};
    Ref<CharactorAction> minionSpecialAttack;
    float specialAtkProb = 0;
    float currRequireSP = 0;
    float OverrideHoldTime = 0;
    float ForceMoveIndex = 5;

    // --- Entering play ---
    // Level -1 of a hero or minion: the owned one.
    void InitActionData(int level, bool skipInitAtk = false);
    void CopyDetailFrom(const Ref<Character>& from);  // a summon takes over its summoner's stats
    void CopySingleProperty(const Ref<Character>& from, BuffType buffType, float multiplyValue);
    void InitActionSituations();
    void InitPriorityActionSituations();
    void AdditionalAddActionSituations(const SituationRef& situation, bool isInit);
    void AdditionalAddAttackSkillPassive(const SituationRef& situation, const std::string& identifier);
    void RssetRepelValue();
    void ResetAttackValue();

    // --- Firing ---
    void Trigger(const Ref<Character>& target, const SituationRef& situation);
    void Cast(int index);
    void CastPassive(const std::string& identifier);
    void CheckCondition();
    void CheckCharacterStatus(ActionSituation::Condition condition, ActionSituation::ConditionStatusTarget paramType, BuffType buffType);
    void TriggerOnMinionDeadAction();
    void OnDeath();
    void OnHeal();
    void OnHPBarBreak();
    bool CharacterIsReady() const;
    void SetMoveEnable(int isEnable);           // 1 lets the unit walk
    void UpdateCachedPosition();                // remembers where the target is
    void UpdateCurrentTarget(bool forcePanda);  // after an action: drops a dead one, and goes back to idle without any
    void BackToIdle();
    void DisplayRequireSP(float amount);
    void DisplayRequireSP(float amount, bool canCastWithoutTarget);
    int GetActionNumber(const Ref<CharactorAction>& action) const;

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void InitEnemyStats(bool skipInitAtk);
    void InitPartyStats(int level, bool skipInitAtk);
    bool CheckCoolDown(const SituationRef& situation);
    bool CheckStack(const SituationRef& situation);
    std::vector<SituationRef> Listed(ActionSituation::Condition condition) const;
    bool FireFirst(ActionSituation::Condition condition);
    void FireAll(ActionSituation::Condition condition);
    void AimAt(const Ref<Character>& target);
    Ref<Character> NearestOpponent(float range) const;
    std::optional<float> StatusOf(const Ref<Character>& subject, ActionSituation::ConditionStatusTarget what, BuffType buffType) const;

    std::unordered_map<int, std::vector<SituationRef>> actionSituations;  // by condition
    std::unordered_map<std::string, SituationRef> OnAttackPassive;
    std::unordered_map<SituationRef, double> actionCDDict;  // game time from which each is ready
    SituationRef OnMinionDeadAction;
    double checkConditionTimer = 0;  // game time of the next search for a target
};

}  // namespace game
