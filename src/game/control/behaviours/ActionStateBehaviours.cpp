// The loop of a fight: a unit stands ready, acts, and stands ready again.
#include "game/actions/core/ActionManager.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Minion.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/PuppetSkillSystem.h"
#include "game/run/flow/QuestManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// Frees a unit whose tree tells it what to do next.
class EnemyDefaultBehaviour : public UnitBehaviour {
protected:
    void Enter(Animator&) override {
        EndSkill();
        actionManager->BackToIdle();
        actionManager->SetMoveEnable(true);
    }
};
REGISTER(EnemyDefaultBehaviour);

// Frees a unit, which then looks for something to do in every frame.
class DefaultBehaviour : public EnemyDefaultBehaviour {
public:
    float Delay = 0;  // seconds

    bool Bind(Animator& animator) override { return !TitleViewMenuManager::instance && UnitBehaviour::Bind(animator); }
    void Enter(Animator& animator) override {
        casted = Delay <= 0;
        if (casted) EnemyDefaultBehaviour::Enter(animator);
        else startTime = Time::now + Delay;
    }
    void Update(Animator& animator, float) override {
        if (!HasPassed(startTime)) return;
        actionManager->CheckCondition();
        if (!std::exchange(casted, true)) EnemyDefaultBehaviour::Enter(animator);
    }
    void Describe(Fields& f) override { FIELDS(Delay); }

private:
    double startTime = 0;
    bool casted = false;
};
REGISTER(DefaultBehaviour);

// Keeps a unit busy, and checks its target afterwards.
class FightingBehaviour : public UnitBehaviour {
    void Enter(Animator&) override {
        actionManager->isTakingAction = true;
        actionManager->UpdateCachedPosition();
    }
    void Exit(Animator&) override { actionManager->UpdateCurrentTarget(/*forcePanda=*/false); }
};
REGISTER(FightingBehaviour);

class UpdateStateBehaviour : public UnitBehaviour {
public:
    ActionState actionState = ActionState::Idle;

    void Enter(Animator& animator) override {
        actionManager->actionState = actionState;
        if (actionState == ActionState::Idle || actionState == ActionState::UseSkill)
            animator.SetBool("IsUsingSkill", actionState == ActionState::UseSkill);
    }
    void Describe(Fields& f) override { FIELDS(actionState); }
};
REGISTER(UpdateStateBehaviour);

// --- What a state stops or holds ---

class SetMoveBehaviour : public UnitBehaviour {
public:
    bool canMove = false;

    void Enter(Animator&) override { actionManager->SetMoveEnable(canMove); }
    void Describe(Fields& f) override { FIELDS(canMove); }
};
REGISTER(SetMoveBehaviour);

class StopDashBehaviour : public AtMoment<UnitBehaviour> {
    void Act(Animator&) override {
        EndSkill();
        actionManager->ForceStopDashing();
    }
};
REGISTER(StopDashBehaviour);

class StopBuffBehaviour : public AtMoment<UnitBehaviour> {
public:
    std::string buffName;
    bool isTeam = false;      // of the whole party, when the state begins
    bool isHeroOnly = false;  // of its leader alone, then

    void Act(Animator&) override {
        if (!isTeam || triggerState == TriggerState::OnExit) return Unit().RemoveBuff(buffName);
        const Ref<Character> leader = InputController::Leader();
        if (!leader) return;
        leader->RemoveBuff(buffName);
        if (isHeroOnly) return;
        for (const Ref<Character>& follower : InputController::instance->players->Followers()) follower->RemoveBuff(buffName);
    }
    void Describe(Fields& f) override {
        AtMoment::Describe(f);
        FIELDS(buffName, isTeam, isHeroOnly);
    }
};
REGISTER(StopBuffBehaviour);

// Keeps the party's health out of the stored run. As a component it lets go when its unit is destroyed, too.
class PartyHPLock : public Component {
public:
    void OnEnable() override { Lock(true); }
    void OnDisable() override { Lock(false); }

private:
    static void Lock(bool isLocked) {
        if (QuestManager::instance) QuestManager::instance->lockUpdatePartyHP = isLocked;
    }
};
REGISTER(PartyHPLock);

class LockPartyHPUpdateBehaviour : public BoundBehaviour {
    void Enter(Animator& animator) override {
        if (lock) lock->SetEnabled(true);
        else lock = animator.object->AddComponent<PartyHPLock>();
    }
    void Exit(Animator&) override { lock->SetEnabled(false); }

    Ref<PartyHPLock> lock;
};
REGISTER(LockPartyHPUpdateBehaviour);

// --- Puppets ---

// On the puppet: takes its master's aim, and tells the strings where it is.
class PuppetBehaviour : public UnitBehaviour {
public:
    bool SetMinionFollowing = false;  // keeps to its master in a fight, too

    bool Bind(Animator& animator) override {
        if (!puppetSkillSystem) puppetSkillSystem = animator.GetComponentInParent<PuppetSkillSystem>();
        return !TitleViewMenuManager::instance && puppetSkillSystem && UnitBehaviour::Bind(animator);
    }
    void Enter(Animator& animator) override {
        if (const Ref<SkillSystem> master = puppetSkillSystem->masterSkillSystem())
            actionManager->targetCachedPosition = master->hero->actionManager->targetCachedPosition;
        puppetSkillSystem->SetTempPos(animator.object->Position());
        if (const Ref<Minion> puppet = actionManager->character.As<Minion>()) puppet->ignoreFollowingPointWhenBattle = !SetMinionFollowing;
    }
    void Update(Animator& animator, float) override { puppetSkillSystem->SetTempPos(animator.object->Position()); }
    void Describe(Fields& f) override { FIELDS(SetMinionFollowing); }

private:
    Ref<PuppetSkillSystem> puppetSkillSystem;
};
REGISTER(PuppetBehaviour);

// On the master: writes "SummonDistance".
class CheckSummonDistanceBehaviour : public BehaviourOf<SummonController> {
public:
    bool UpdatedPos = false;  // to where the puppet is, not to where it was last said to be

    void Enter(Animator& animator) override {
        if (!puppetSkillSystem && !owner->sons.empty() && owner->sons.front())
            puppetSkillSystem = owner->sons.front()->GetComponentInParent<PuppetSkillSystem>();
        if (!puppetSkillSystem) return;
        const glm::vec3 place = UpdatedPos ? puppetSkillSystem->UpdateTempPos() : puppetSkillSystem->TempPos;
        animator.SetFloat("SummonDistance", glm::distance(animator.object->Position(), place));
    }
    void Describe(Fields& f) override { FIELDS(UpdatedPos); }

private:
    Ref<PuppetSkillSystem> puppetSkillSystem;
};
REGISTER(CheckSummonDistanceBehaviour);

// --- Effects ---

class ShakeCameraBehaviour : public Delayed<CastingBehaviour> {
public:
    float shakeIntensity = 0;

    bool Act(Animator&) override {
        actionManager->ShakeCamera(shakeIntensity);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(shakeIntensity);
    }
};
REGISTER(ShakeCameraBehaviour);

class SpwanEffectBehaviour : public UnitBehaviour {
    void Enter(Animator&) override { actionManager->PlaySpawnEffect(); }
};
REGISTER(SpwanEffectBehaviour);

}  // namespace game
