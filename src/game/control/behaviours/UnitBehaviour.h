#pragma once

// What the behaviours of units' animator states are built from. The behaviours themselves lie in files by family.

#include "engine/motion/Animator.h"
#include "engine/motion/StateBehaviour.h"
#include "game/Prelude.h"

namespace game {

class ActionManager;
class Character;

// The moment at which a behaviour acts.
enum class TriggerState { OnEnter, OnExit, OnUpdate };

// A behaviour that needs something beside its animator. Where that is missing, as on a model that is only shown, or
// has been destroyed, the behaviour ends for good.
class BoundBehaviour : public StateBehaviour {
public:
    void OnEnter(Animator& animator, const StateInfo&) override;
    void OnUpdate(Animator& animator, const StateInfo& state) override;
    void OnExit(Animator& animator, const StateInfo&) override;

protected:
    virtual bool Bind(Animator&) { return true; }  // before each of the three below
    virtual void Enter(Animator&) {}
    virtual void Update(Animator&, float /*plays*/) {}  // of the state's clip so far
    virtual void Exit(Animator&) {}

private:
    bool IsBound(Animator& animator);
};

// Works through a component on the animator's object, or above it.
template <class T> class BehaviourOf : public BoundBehaviour {
protected:
    bool Bind(Animator& animator) override {
        if (!owner) owner = animator.GetComponentInParent<T>();
        return bool(owner);
    }

    Ref<T> owner;
};

// Works through the unit whose ActionManager is on the animator's object.
class UnitBehaviour : public BoundBehaviour {
protected:
    bool Bind(Animator& animator) override;
    Character& Unit() const;
    Ref<Character> UnitOrLeader(bool leader) const;  // the party's, which is none after a defeat
    void EndSkill() const;                           // of a unit with an SP bar

    Ref<ActionManager> actionManager;
};

// Lets its unit walk again when the state ends, in case its action has stopped it.
class CastingBehaviour : public UnitBehaviour {
public:
    bool SetMoveWhenExit = true;

    void Describe(Fields& f) override;

protected:
    void Exit(Animator&) override;
};

// Is this game time over? Strictly: not in the frame that reaches it.
bool HasPassed(double moment);
float HealthShare(Character& unit);                                         // 0 to 1
bool CarriesBuff(const Ref<Character>& unit, const std::string& buffName);  // false for no unit

// Acts once in each visit of its state, some time after it began.
template <class Base> class Delayed : public Base {
public:
    float Delay = 0;  // seconds

    void Describe(Fields& f) override {
        Base::Describe(f);
        FIELDS(Delay);
    }

protected:
    virtual bool Act(Animator& animator) = 0;  // false: tries again in the next frame

    void Enter(Animator&) override {
        startTime = Time::now + Delay;
        casted = false;
    }
    void Update(Animator& animator, float) override {
        if (!casted && HasPassed(startTime)) casted = Act(animator);
    }

    double startTime = 0;
    bool casted = false;
};

// The same, but without a delay it acts as the state begins instead of a frame later.
template <class Base> class DelayedOrAtOnce : public Delayed<Base> {
protected:
    void Enter(Animator& animator) override {
        Delayed<Base>::Enter(animator);
        if (this->Delay == 0) this->casted = this->Act(animator);
    }
};

// Acts when its state begins, or when it ends.
template <class Base> class AtMoment : public Base {
public:
    TriggerState triggerState = TriggerState::OnEnter;

    void Describe(Fields& f) override {
        Base::Describe(f);
        FIELDS(triggerState);
    }

protected:
    virtual void Act(Animator& animator) = 0;

    void Enter(Animator& animator) override {
        if (triggerState == TriggerState::OnEnter) Act(animator);
    }
    void Exit(Animator& animator) override {
        if (triggerState == TriggerState::OnExit) Act(animator);
    }
};

}  // namespace game
