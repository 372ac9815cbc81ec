// Behaviours that start skills, end them, and show or change what they cost.
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/displays/MageSkillDisplay.h"
#include "game/actions/explosives/RemoteBomb.h"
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

// Fires the unit's tap skills that cost nothing, and what its party does along with a skill and after a hold.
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
        if (playSound) AudioManager::Play("Skill");
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(sp, playSound);
    }
};
REGISTER(SPAddBehaviour);

// Shows a mage's orbs.
class SkillsBallBehaviour : public BehaviourOf<MageSkillDisplay> {
public:
    int no = 0;
    float castTime = 0;  // seconds

    void Enter(Animator&) override { owner->ShowBall(no, castTime); }
    void Describe(Fields& f) override { FIELDS(no, castTime); }
};
REGISTER(SkillsBallBehaviour);

// Disarms the arrows in flight, and a moment later sets off all bombs, for as long as the state lasts.
class TriggerRemoteBombBehaviour : public DelayedOrAtOnce<BoundBehaviour> {
    bool Act(Animator& animator) override {
        if (!summonController) summonController = animator.GetComponent<SummonControllerWithRemoteBomb>();
        if (!summonController) {
            Log::Error("Summon Controller should be in the same gameObject with animator!");
            return false;
        }
        for (const Ref<RemoteBombArrow>& arrow : summonController->bombArrows)
            if (arrow) arrow->canLeaveBomb = false;
        std::erase_if(summonController->bombArrows, [](const auto& arrow) { return !arrow || !arrow->object->Active(); });
        triggerTime = Time::now;
        return true;
    }

    void Update(Animator& animator, float plays) override {
        constexpr double FUSE = 0.1;  // seconds
        Delayed::Update(animator, plays);
        if (casted && summonController && HasPassed(triggerTime + FUSE)) Detonate();
    }

    void Detonate() {
        std::unordered_set<Ref<CharactorAction>> refreshed;
        const std::vector<Ref<RemoteBomb>> bombs(summonController->bombs.rbegin(), summonController->bombs.rend());
        for (const Ref<RemoteBomb>& bomb : bombs) {
            if (!bomb) continue;
            if (bomb->OnHitCheckCurrentAtk && refreshed.insert(bomb->characterAction).second)
                bomb->characterAction->UpdateActionValue(/*isSkill=*/false);
            bomb->ForceExplosion();
        }
        summonController->ForceRemoteBombExplode();
    }

    Ref<SummonControllerWithRemoteBomb> summonController;
    double triggerTime = 0;
};
REGISTER(TriggerRemoteBombBehaviour);

class SummonProjectileHideBehaviour : public AtMoment<BehaviourOf<SummonController>> {
    void Act(Animator&) override { owner->HideProjectiles(); }
};
REGISTER(SummonProjectileHideBehaviour);

}  // namespace game
