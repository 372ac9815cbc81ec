// Behaviours that start skills, end them, and show or change what they cost.
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/displays/MageSkillDisplay.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

// Starts another action, with its own motion.
class TriggerSkillsBehaviour : public UnitBehaviour {
public:
    int skillNo = 0;

    void Enter(Animator&) override {
        Log::Info("TriggerSkillsBehaviour");
        actionManager->Trigger(Unit().currTarget, actionManager->actions.at(skillNo));
    }
    void Describe(Fields& f) override { FIELDS(skillNo); }
};
REGISTER(TriggerSkillsBehaviour);

// Fires the party's tap skills that cost nothing.
class MinionEquipmentSkillTriggerBehaviour : public UnitBehaviour {
    void Enter(Animator&) override { actionManager->TriggerPartyOnClickAction(); }
};
REGISTER(MinionEquipmentSkillTriggerBehaviour);

// Marks a skill as running: no SP is gained, and a tap cancels it.
class isUseSkillBehaviour : public UnitBehaviour {
public:
    bool update = false;  // again in every frame

    void Enter(Animator&) override {
        if (Unit().skillSystem) Unit().skillSystem->isUsingSkill = true;
    }
    void Update(Animator& animator, float) override {
        if (update) Enter(animator);
    }
    void Describe(Fields& f) override { FIELDS(update); }
};
REGISTER(isUseSkillBehaviour);

class EndSkillBehaviour : public UnitBehaviour {
    void Exit(Animator&) override { EndSkill(); }
};
REGISTER(EndSkillBehaviour);

class HoldActionEndBehaviour : public BoundBehaviour {
    void Enter(Animator&) override {
        if (InputController::instance) InputController::instance->OnHoldSkillEndHandle();
    }
};
REGISTER(HoldActionEndBehaviour);

// Tells the bar what the next skill costs.
class SetCharacterSPBehaviour : public UnitBehaviour {
public:
    float requireSP = 0;
    bool canCastWithoutTarget = false;

    void Enter(Animator&) override { actionManager->DisplayRequireSP(requireSP, canCastWithoutTarget); }
    void Describe(Fields& f) override { FIELDS(requireSP, canCastWithoutTarget); }
};
REGISTER(SetCharacterSPBehaviour);

// Gives SP, also while a skill runs; a negative amount takes it.
class SPAddBehaviour : public DelayedOrAtOnce<UnitBehaviour> {
public:
    float sp = 0;
    bool playSound = false;

    bool Act(Animator&) override {
        if (const Ref<SkillSystem> bar = Unit().skillSystem)
            bar->ReduceSPByAnimation(-sp, 0.5f, /*forceReduce=*/true, /*StopAddSpWithinPeriod=*/false);
        if (playSound) AudioManager::instance->PlaySound("Skill");
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(sp, playSound);
    }
};
REGISTER(SPAddBehaviour);

}  // namespace game
