// Behaviours that change what their unit is and may do, and that hand news to its tree.
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/EnemyGenerateManager.h"

namespace game {

// --- The unit ---

template <bool Character::* flag> class SetFlagBehaviour : public UnitBehaviour {
public:
    bool set = false;

    void Enter(Animator&) override { Unit().*flag = set; }
    void Describe(Fields& f) override { FIELDS(set); }
};

class SetFlyBehaviour : public SetFlagBehaviour<&Character::flying> {};
REGISTER(SetFlyBehaviour);
class SetUnfallableBehaviour : public SetFlagBehaviour<&Character::unFallable> {};
REGISTER(SetUnfallableBehaviour);

class SetImmuneBehaviour : public UnitBehaviour {
public:
    bool isImmune = false;

    void Enter(Animator&) override {
        Unit().isAlwaysImmune = isImmune;
        Unit().immuneTimer = isImmune ? 100 : 0;
    }
    void Describe(Fields& f) override { FIELDS(isImmune); }
};
REGISTER(SetImmuneBehaviour);

// Of its first two actions.
class ChangeAttackRangeBehaviour : public UnitBehaviour {
public:
    int NewRange = 0;  // metres

    void Enter(Animator&) override {
        for (const std::size_t i : {0, 1}) actionManager->actions.at(i)->action->actionRange = static_cast<float>(NewRange);
    }
    void Describe(Fields& f) override { FIELDS(NewRange); }
};
REGISTER(ChangeAttackRangeBehaviour);

enum class EnterState { AutoInOut, ON, OFF };

// Lets a follower fight on its own, wherever the party goes.
class IgnoreFollowingPointBehaviour : public BehaviourOf<Character> {
public:
    EnterState BehaviourState = EnterState::AutoInOut;

    void Enter(Animator&) override { Ignore(BehaviourState != EnterState::OFF); }
    void Exit(Animator&) override {
        if (BehaviourState == EnterState::AutoInOut) Ignore(false);
    }
    void Describe(Fields& f) override { FIELDS(BehaviourState); }

private:
    void Ignore(bool ignores) {
        owner->ignoreFollowingPointWhenBattle = ignores;
        owner->allowForceBacking = owner->allowForceMoving = !ignores;
    }
};
REGISTER(IgnoreFollowingPointBehaviour);

template <auto list> class ClearListBehaviour : public UnitBehaviour {
public:
    bool SetWhenExit = false;

    void Enter(Animator&) override {
        if (!SetWhenExit) (Unit().*list).clear();
    }
    void Exit(Animator&) override {
        if (SetWhenExit) (Unit().*list).clear();
    }
    void Describe(Fields& f) override { FIELDS(SetWhenExit); }
};

class ClearBlockExtendBehaviour : public ClearListBehaviour<&Character::blockExtention> {};
REGISTER(ClearBlockExtendBehaviour);
class ClearDamageExtendBehaviour : public ClearListBehaviour<&Character::damageExtention> {};
REGISTER(ClearDamageExtendBehaviour);

// Holds the guard up, and raises it again when something has lowered it.
class DefenceBehaviour : public BehaviourOf<Character> {
public:
    float UntilLenght = 1;  // plays of the clip; 1: for as long as the state lasts

    void Enter(Animator&) override { Guard(true); }
    void Update(Animator&, float plays) override {
        const bool isWhole = UntilLenght == 1;
        if (!owner->isShieldOn && (isWhole || plays < UntilLenght)) Guard(true);
        if (shield && !isWhole && plays > UntilLenght) Guard(false);
    }
    void Exit(Animator&) override { Guard(false); }
    void Describe(Fields& f) override { FIELDS(UntilLenght); }

private:
    void Guard(bool isUp) {
        shield = isUp;
        owner->SetShield(isUp);
    }

    bool shield = false;
};
REGISTER(DefenceBehaviour);

// Lets go of the ground for a frame, so that the unit stands anew wherever it was put.
class RestartAgentBehaviour : public UnitBehaviour {
    void Enter(Animator&) override {
        Character& unit = Unit();
        unit.TryToSetAgent(/*isEnable=*/false, /*activeTrigger=*/false);
        unit.CallLater(static_cast<float>(Time::STEP), [&unit] { unit.TryToSetAgent(/*isEnable=*/true, /*activeTrigger=*/false); });
    }
};
REGISTER(RestartAgentBehaviour);

// --- Its tree ---

// Once in the unit's life.
class SetRageBehaviour : public Delayed<BehaviourOf<BasicAI>> {
    void Enter(Animator& animator) override {
        if (!std::exchange(isArmed, true)) Delayed::Enter(animator);
    }
    bool Act(Animator&) override {
        owner->SetRage();
        return owner->SetEnemyFactory();
    }

    bool isArmed = false;
};
REGISTER(SetRageBehaviour);

class SetAlertRangeBehaviour : public BehaviourOf<BasicAI> {
public:
    int alertRange = 0;  // metres

    void Enter(Animator&) override { owner->alertRange = static_cast<float>(alertRange); }
    void Describe(Fields& f) override { FIELDS(alertRange); }
};
REGISTER(SetAlertRangeBehaviour);

// The tree's WaitUntilCall ends with this state.
class EndWaitUntilBehaviour : public BehaviourOf<BasicAI> {
    void Exit(Animator&) override { owner->waitUntil = true; }
};
REGISTER(EndWaitUntilBehaviour);

class ResetPandaBehaviour : public BehaviourOf<BasicAI> {
    void Enter(Animator&) override { owner->panda->Succeed(); }
};
REGISTER(ResetPandaBehaviour);

// A treasure enemy counts from when this state ends.
class AddEnemyBehaviour : public UnitBehaviour {
    void Exit(Animator&) override {
        if (EnemyGenerateManager::instance && EnemyGenerateManager::instance->AddGroupOf(Unit())) Log::Info("Called");
    }
};
REGISTER(AddEnemyBehaviour);

}  // namespace game
