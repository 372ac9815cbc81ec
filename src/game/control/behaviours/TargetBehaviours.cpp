// Behaviours that choose a target, measure the way to it, and turn towards it.
#include "game/actions/core/ActionManager.h"
#include "game/actions/extensions/SkillAnimator.h"
#include "game/combat/units/Hero.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/enemies/HeadLook.h"
#include "game/control/input/InputController.h"

namespace game {

class FindNearestTarget : public UnitBehaviour {
public:
    float radius = 0;  // metres

    void Enter(Animator&) override { actionManager->SetNearestTarget(radius); }
    void Describe(Fields& f) override { FIELDS(radius); }
};
REGISTER(FindNearestTarget);

enum class TargetGroup { Enemy, Ally, LayerMask };

class ReTargetBehaviour : public UnitBehaviour {
public:
    TargetGroup targetGroup = TargetGroup::Enemy;
    int layerMask = 0;

    void Enter(Animator&) override {
        constexpr float OPPONENT_RANGE = 30, RANGE = 20;  // metres
        if (targetGroup == TargetGroup::Enemy) return actionManager->SetNearestTarget(OPPONENT_RANGE);
        if (targetGroup == TargetGroup::LayerMask) Log::Info(std::to_string(layerMask));
        const Ref<Character> found = targetGroup == TargetGroup::Ally
                                         ? actionManager->GetAllyInRange(RANGE, /*canTargetImmune=*/true)
                                         : actionManager->GetLayerMaskInRange(RANGE, layerMask, /*canTargetImmune=*/true);
        if (found) Unit().currTarget = found;
    }
    void Describe(Fields& f) override { FIELDS(targetGroup, layerMask); }
};
REGISTER(ReTargetBehaviour);

// Writes "Distance".
class DistanceBehaviour : public UnitBehaviour {
    void Update(Animator&, float) override { actionManager->DistanceUpdate(); }
};
REGISTER(DistanceBehaviour);

// Writes "TargetDistance", also on a part of a unit that has an animator of its own.
class UpdateTargetDistanceBehaviour : public UnitBehaviour {
public:
    TriggerState triggerState = TriggerState::OnEnter;

    bool Bind(Animator& animator) override {
        if (UnitBehaviour::Bind(animator)) return true;
        if (const Ref<SubAnimator> part = animator.GetComponent<SubAnimator>()) actionManager = part->actionManager;
        return bool(actionManager);
    }
    void Enter(Animator& animator) override {
        if (triggerState == TriggerState::OnEnter && Unit().currTarget) animator.SetFloat("TargetDistance", Measure(animator));
    }
    void Update(Animator& animator, float) override {
        if (triggerState != TriggerState::OnUpdate || !Unit().currTarget) return;
        animator.SetFloat("TargetDistance", Unit().currTarget.As<Hero>() ? Measure(animator) : 0);
    }
    void Describe(Fields& f) override { FIELDS(triggerState); }

private:
    float Measure(const Animator& animator) const {
        return glm::distance(animator.object->Position(), Unit().currTarget->object->Position());
    }
};
REGISTER(UpdateTargetDistanceBehaviour);

// --- Turning ---

// Turns in every frame of a state's first part.
template <class Base> class Turning : public Base {
public:
    float rotateSpeed = 2;  // degrees a frame; 999: at once
    float UntilLenght = 1;  // plays of the clip

    void Describe(Fields& f) override { FIELDS(rotateSpeed, UntilLenght); }

protected:
    virtual void Turn() = 0;

    void Enter(Animator&) override { stopped = false; }
    void Update(Animator&, float plays) override {
        if (stopped || Time::delta == 0) return;
        stopped = plays > UntilLenght;
        Turn();
    }

    bool stopped = false;
};

class LookTargetBehaviour : public Turning<UnitBehaviour> {
public:
    float shift = 0;            // metres that it looks beside; then it turns only once
    std::string LookAtObj;      // name of a place; empty: its target
    bool LookAtPlayer = false;  // the party's leader

    void Enter(Animator& animator) override {
        Turning::Enter(animator);
        const Ref<Character> leader = InputController::Leader();
        if (LookAtObj.empty() && LookAtPlayer && leader) LookAtObj = leader->object->name;
        actionManager->isLookActionTarget = true;
    }
    void Turn() override {
        if (shift == 0) return actionManager->LookUpdate(LookAtObj, rotateSpeed);
        actionManager->LookUpdate(LookAtObj, rotateSpeed, shift);
        stopped = true;
    }
    void Describe(Fields& f) override {
        Turning::Describe(f);
        FIELDS(shift, LookAtObj, LookAtPlayer);
    }
};
REGISTER(LookTargetBehaviour);

class SubLookTargetBehaviour : public Turning<BehaviourOf<SubAnimator>> {
    void Turn() override { owner->LookUpdate(rotateSpeed); }
};
REGISTER(SubLookTargetBehaviour);

class LookWorldDirectionBehaviour : public UnitBehaviour {
public:
    float angle = 0;  // degrees about the vertical

    void Enter(Animator&) override { Unit().modelTrans->SetEulerAngles({0, angle, 0}); }
    void Describe(Fields& f) override { FIELDS(angle); }
};
REGISTER(LookWorldDirectionBehaviour);

class HeadLookBehaviour : public UnitBehaviour {
    void Enter(Animator&) override {
        if (!look) look = Unit().GetComponentInChildren<HeadLook>();
    }
    void Update(Animator&, float) override {
        if (look && Unit().currTarget) look->target = Unit().currTarget->object->Position();
    }
    void Exit(Animator&) override {
        if (look) look->target = Unit().object->Position() + Unit().object->Forward() * 100.f;
    }

    Ref<HeadLook> look;
};
REGISTER(HeadLookBehaviour);

}  // namespace game
