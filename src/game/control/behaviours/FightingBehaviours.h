#pragma once

#include "engine/motion/StateBehaviour.h"
#include "game/Prelude.h"

namespace game {

class ActionManager;

// What a state of a unit's animator does with the unit.
class UnitBehaviour : public StateBehaviour {
protected:
    // The unit's; none, and this behaviour ends: the animator belongs to no unit.
    Ref<ActionManager> Find(Animator& animator);

    Ref<ActionManager> actionManager;
};

// Stands ready: looks for something to do in every frame.
class DefaultBehaviour : public UnitBehaviour {
public:
    float Delay = 0;  // seconds

    void OnEnter(Animator& animator, const StateInfo&) override;
    void OnUpdate(Animator& animator, const StateInfo&) override;
    void Describe(Fields& f) override;

private:
    void ReturnToIdle();

    double startTime = 0;
    bool casted = false;
};

// Is busy with an action.
class FightingBehaviour : public UnitBehaviour {
public:
    void OnEnter(Animator& animator, const StateInfo&) override;
    void OnExit(Animator& animator, const StateInfo&) override;
};

// Casts one of the unit's actions when its motion gets there.
class CastBehaviour : public UnitBehaviour {
public:
    int skillNo = 0;  // place in ActionManager::actions
    float Delay = 0;  // seconds; above 99: when the state ends
    bool SetMoveWhenExit = true;

    void OnEnter(Animator& animator, const StateInfo&) override;
    void OnUpdate(Animator& animator, const StateInfo&) override;
    void OnExit(Animator& animator, const StateInfo&) override;
    void Describe(Fields& f) override;

private:
    void Cast();

    double startTime = 0;
    bool casted = false;
};

}  // namespace game
