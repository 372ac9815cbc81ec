// Behaviours that count, time and switch the parameters of their animator.
#include "game/actions/extensions/SkillAnimator.h"
#include "game/combat/units/Character.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/input/SkillSystem.h"

namespace game {

// --- Counters ---

class AnimatorAddCountBehaviour : public Delayed<BoundBehaviour> {
public:
    std::string CountName;
    int AddAmount = 1;

    bool Act(Animator& animator) override {
        animator.SetInteger(CountName, animator.GetInteger(CountName) + AddAmount);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(CountName, AddAmount);
    }
};
REGISTER(AnimatorAddCountBehaviour);

// Counts the visits of its state.
class CountBehaviour : public UnitBehaviour {
public:
    std::string variableName = "Count";

    void Enter(Animator& animator) override { animator.SetInteger(variableName, animator.GetInteger(variableName) + 1); }
    void Describe(Fields& f) override { FIELDS(variableName); }
};
REGISTER(CountBehaviour);

// Writes the stacks of a buff.
class CountBuffBehaviour : public UnitBehaviour {
public:
    std::string buffName;
    std::string variableName = "Count";

    void Enter(Animator& animator) override { animator.SetInteger(variableName, Unit().GetBuffStackCountByBuffName(buffName)); }
    void Describe(Fields& f) override { FIELDS(buffName, variableName); }
};
REGISTER(CountBuffBehaviour);

// In every frame from a point of the clip on.
class SetCountBehaviour : public UnitBehaviour {
public:
    std::string variableName = "Count";
    int count = 0;
    float normalizedTime = 0;

    void Update(Animator& animator, float plays) override {
        if (plays > normalizedTime) animator.SetInteger(variableName, count);
    }
    void Describe(Fields& f) override { FIELDS(variableName, count, normalizedTime); }
};
REGISTER(SetCountBehaviour);

// --- Flags, triggers and layers ---

class SetBoolBehaviour : public AtMoment<BoundBehaviour> {
public:
    std::string boolName;
    bool SetTrue = false;

    void Act(Animator& animator) override { animator.SetBool(boolName, SetTrue); }
    void Describe(Fields& f) override {
        AtMoment::Describe(f);
        FIELDS(boolName, SetTrue);
    }
};
REGISTER(SetBoolBehaviour);

// False as the state begins, true after the delay.
class SetBoolTimerBehaviour : public Delayed<BoundBehaviour> {
public:
    std::string boolName;

    void Enter(Animator& animator) override {
        Delayed::Enter(animator);
        animator.SetBool(boolName, false);
    }
    bool Act(Animator& animator) override {
        animator.SetBool(boolName, true);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(boolName);
    }
};
REGISTER(SetBoolTimerBehaviour);

class SetAnimationTriggerBehaviour : public Delayed<BoundBehaviour> {
public:
    std::string trigger;

    bool Act(Animator& animator) override {
        animator.SetTrigger(trigger);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(trigger);
    }
};
REGISTER(SetAnimationTriggerBehaviour);

class ClearTriggerBehaviour : public AtMoment<BoundBehaviour> {
public:
    std::string triggerName;

    void Enter(Animator& animator) override {
        Log::Info("ClearTriggerBehaviour: " + triggerName + " " + std::string(NameOf(triggerState)));
        AtMoment::Enter(animator);
    }
    void Act(Animator& animator) override { animator.ResetTrigger(triggerName); }
    void Describe(Fields& f) override {
        AtMoment::Describe(f);
        FIELDS(triggerName);
    }
};
REGISTER(ClearTriggerBehaviour);

class SetAnimatorLayerWeightBehaviour : public BoundBehaviour {
public:
    int LayerIndex = 0;
    float Weight = 0;

    void Enter(Animator& animator) override { animator.SetLayerWeight(LayerIndex, Weight); }
    void Describe(Fields& f) override { FIELDS(LayerIndex, Weight); }
};
REGISTER(SetAnimatorLayerWeightBehaviour);

// Sets a trigger of a part that has an animator of its own.
class SubAnimatorTriggerBehaviour : public DelayedOrAtOnce<BehaviourOf<SubAnimator>> {
public:
    std::string trigger;

    bool Act(Animator&) override {
        owner->Trigger(trigger);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(trigger);
    }
};
REGISTER(SubAnimatorTriggerBehaviour);

// --- Values ---

// "Timer": seconds in this state.
class TimerBehaviour : public BoundBehaviour {
    void Enter(Animator&) override { timer = Time::now; }
    void Update(Animator& animator, float) override { animator.SetFloat("Timer", static_cast<float>(Time::now - timer)); }

    double timer = 0;
};
REGISTER(TimerBehaviour);

class SetLevelBehaviour : public UnitBehaviour {
    void Enter(Animator& animator) override { animator.SetInteger("Level", Unit().level); }
};
REGISTER(SetLevelBehaviour);

class SPUpdateBehaviour : public UnitBehaviour {
    void Update(Animator& animator, float) override {
        if (Unit().skillSystem) animator.SetFloat("CurrentSP", Unit().skillSystem->currSP);
    }
};
REGISTER(SPUpdateBehaviour);

// Placeholders in a state: they do nothing.
class DebugBehaviour : public StateBehaviour {};
REGISTER(DebugBehaviour);
class LockRotation : public StateBehaviour {};
REGISTER(LockRotation);

}  // namespace game
