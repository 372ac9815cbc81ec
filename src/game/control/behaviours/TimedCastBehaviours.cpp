// Behaviours that cast an action so many seconds into their state.
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/enemies/BasicAI.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

class TimedCaster : public Delayed<CastingBehaviour> {
public:
    int skillNo = 0;  // place in ActionManager::actions

    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(skillNo);
    }

protected:
    bool Act(Animator&) override {
        actionManager->Cast(skillNo);
        return true;
    }
};

// With a delay above 99 s it casts when the state ends.
class CastBehaviour : public TimedCaster {
    void Exit(Animator& animator) override {
        constexpr float AT_THE_END = 99;
        TimedCaster::Exit(animator);
        if (Delay > AT_THE_END && !casted) casted = Act(animator);
    }
};
REGISTER(CastBehaviour);

// Only prepares the action, which shows its warning.
class BeforeCastBehaviour : public TimedCaster {
    bool Act(Animator&) override {
        casted = true;  // even if there is no such action
        actionManager->actions.at(skillNo)->action->ActionBeforeCast();
        return true;
    }
};
REGISTER(BeforeCastBehaviour);

// Waits while the animator's "Timer" is too high.
class CastIfTimeBehaviour : public TimedCaster {
public:
    float canCastTimer = 0.5f;  // seconds

    bool Act(Animator& animator) override { return animator.GetFloat("Timer") < canCastTimer && TimedCaster::Act(animator); }
    void Describe(Fields& f) override {
        TimedCaster::Describe(f);
        FIELDS(canCastTimer);
    }
};
REGISTER(CastIfTimeBehaviour);

// Again and again, with the delay between.
class LoopCastBehaviour : public TimedCaster {
    bool Act(Animator& animator) override {
        startTime = Time::now + Delay;
        TimedCaster::Act(animator);
        return false;
    }
};
REGISTER(LoopCastBehaviour);

// Waits until the unit is enraged.
class RageCastBehaviour : public TimedCaster {
public:
    int CastDifficulty = 0;  // only on levels of this BasicAI::GetLevelDifficulty; 0: on all

    bool Bind(Animator& animator) override {
        return (CastDifficulty == 0 || CastDifficulty == BasicAI::GetLevelDifficulty()) && TimedCaster::Bind(animator);
    }
    bool Act(Animator& animator) override { return Unit().charAnim->GetBool("Rage") && TimedCaster::Act(animator); }
    void Describe(Fields& f) override {
        TimedCaster::Describe(f);
        FIELDS(CastDifficulty);
    }
};
REGISTER(RageCastBehaviour);

struct CastChanceSet {
    int skillNo = 0;
    float chance = 0;  // a weight

    void Describe(Fields& f) { FIELDS(skillNo, chance); }
};

// One of several actions, by their weights.
class RandomCastBehaviour : public Delayed<CastingBehaviour> {
public:
    std::vector<CastChanceSet> castChanceSet;

    bool Act(Animator&) override {
        float totalChance = 0, reached = 0;
        for (const CastChanceSet& entry : castChanceSet) totalChance += entry.chance;
        const float drawn = Random::Range(0.f, totalChance);
        for (const CastChanceSet& entry : castChanceSet) {
            reached += entry.chance;
            if (drawn >= reached) continue;
            actionManager->Cast(entry.skillNo);
            return true;
        }
        return false;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(castChanceSet);
    }
};
REGISTER(RandomCastBehaviour);

// One action with a buff, another one without.
class CheckBuffCastBehaviour : public TimedCaster {
public:
    bool isHeroOnly = false;   // the party's leader has the buff, not the unit
    int skillNoIfNoBuff = -1;  // -1: nothing
    std::shared_ptr<BuffScriptableObject> buffToCheck;

    bool Act(Animator&) override {
        const int chosen = CarriesBuff(UnitOrLeader(isHeroOnly), buffToCheck->buff->buffName) ? skillNo : skillNoIfNoBuff;
        if (chosen >= 0) actionManager->Cast(chosen);
        return true;
    }
    void Describe(Fields& f) override {
        TimedCaster::Describe(f);
        FIELDS(isHeroOnly, skillNoIfNoBuff, buffToCheck);
    }
};
REGISTER(CheckBuffCastBehaviour);

// Makes all that the unit has summoned cast their action of that number.
class ForceSonCastBehaviour : public Delayed<BehaviourOf<SummonController>> {
public:
    int skillNo = 0;

    bool Act(Animator&) override {
        owner->ForceSonCast(skillNo);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(skillNo);
    }
};
REGISTER(ForceSonCastBehaviour);

}  // namespace game
