// Behaviours that draw lots and look around, and write what they find for the transitions to choose by.
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/combat/units/Minion.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

// --- Chance: a transition on "Random < 0" is taken with the chance `reduce` ---

class ChanceBehaviour : public UnitBehaviour {
public:
    float reduce = 0;  // a minion's chance of its special attack takes its place

protected:
    float Reduction() const { return actionManager->specialAtkProb > 0 ? actionManager->specialAtkProb : reduce; }
};

class RandomChanceBehaviour : public ChanceBehaviour {
public:
    float scale = 1;

    void Enter(Animator& animator) override { animator.SetFloat("Random", Random::Value() * scale - Reduction()); }
    void Describe(Fields& f) override { FIELDS(scale, reduce); }
};
REGISTER(RandomChanceBehaviour);

enum class HPReference { Average, Max, Min };

// The healthier the unit and its leader, the lower the number.
class HPDependsRandom : public ChanceBehaviour {
public:
    bool checkLeader = true;
    float hpScale = 1;
    HPReference hpReference = HPReference::Average;

    void Enter(Animator& animator) override {
        if (!std::exchange(isPrepared, true) && checkLeader && Unit().group && Unit().group->Leader() != &Unit())
            leader = Unit().group->Leader();
        animator.SetFloat("Random", Random::Value() - Health() * hpScale - Reduction());
    }
    void Describe(Fields& f) override { FIELDS(reduce, checkLeader, hpScale, hpReference); }

private:
    float Health() const {
        const float own = HealthShare(Unit());
        if (!leader.IsSet()) return own;
        if (!leader || leader->isDying) return hpReference == HPReference::Average ? own / 2 : own;
        const float other = HealthShare(*leader);
        if (hpReference == HPReference::Average) return (own + other) / 2;
        return hpReference == HPReference::Max ? std::max(own, other) : std::min(own, other);
    }

    bool isPrepared = false;
    Ref<Character> leader;
};
REGISTER(HPDependsRandom);

// "Count" starts so many attacks below 0.
class SetSpecialAtkProbBehaviour : public UnitBehaviour {
    void Enter(Animator& animator) override { animator.SetInteger("Count", -static_cast<int>(actionManager->specialAtkProb)); }
};
REGISTER(SetSpecialAtkProbBehaviour);

// --- Checks ---

// Writes which of the listed kinds of model the animator moves.
class CheckAvatarBehaviour : public Delayed<BoundBehaviour> {
public:
    std::vector<std::string> avatars;
    std::string intName;

    bool Act(Animator& animator) override {
        for (int i = 0; i < std::ssize(avatars); ++i)
            if (avatars[i] == animator.avatar) avatarIndex = i;
        animator.SetInteger(intName, avatarIndex);
        return true;
    }
    void Describe(Fields& f) override {
        Delayed::Describe(f);
        FIELDS(avatars, intName);
    }

private:
    int avatarIndex = 0;
};
REGISTER(CheckAvatarBehaviour);

class CheckSetBoolBehaviour : public UnitBehaviour {
public:
    bool isHeroOnly = false;  // looks at the party's leader, not at the unit
    std::string BoolName;
    bool OnOff = false;  // what it writes when it finds it

    void Enter(Animator&) override {
        const Ref<Character> inspected = UnitOrLeader(isHeroOnly);
        Unit().charAnim->SetBool(BoolName, (inspected && IsFoundOn(inspected)) == OnOff);
    }
    void Describe(Fields& f) override { FIELDS(isHeroOnly, BoolName, OnOff); }

protected:
    virtual bool IsFoundOn(const Ref<Character>& unit) const = 0;
};

class CheckBuffSetBoolBehaviour : public CheckSetBoolBehaviour {
public:
    std::shared_ptr<BuffScriptableObject> buffToCheck;

    bool IsFoundOn(const Ref<Character>& unit) const override { return CarriesBuff(unit, buffToCheck->buff->buffName); }
    void Describe(Fields& f) override {
        CheckSetBoolBehaviour::Describe(f);
        FIELDS(buffToCheck);
    }
};
REGISTER(CheckBuffSetBoolBehaviour);

class CheckShieldSetBoolBehaviour : public CheckSetBoolBehaviour {
public:
    std::string ShieldName;

    bool IsFoundOn(const Ref<Character>& unit) const override {
        return std::ranges::any_of(unit->damageReductionShield,
                                   [&](const auto& shield) { return shield && shield->ShieldName == ShieldName; });
    }
    void Describe(Fields& f) override {
        CheckSetBoolBehaviour::Describe(f);
        FIELDS(ShieldName);
    }
};
REGISTER(CheckShieldSetBoolBehaviour);

// "BeingTargeted": by the party's leader.
class CheckHeroTargetBehaviour : public UnitBehaviour {
    void Enter(Animator& animator) override {
        const Ref<Character> leader = InputController::Leader();
        if (leader && !leader->isDying) animator.SetBool("BeingTargeted", leader->currTarget == &Unit());
    }
};
REGISTER(CheckHeroTargetBehaviour);

// Sets a trigger when no way leads a minion to its leader.
class CheckCanFollowBehaviour : public BehaviourOf<Minion> {
public:
    std::string TriggerName;

    bool Bind(Animator& animator) override { return !TitleViewMenuManager::instance && BehaviourOf::Bind(animator) && owner->agent; }
    void Enter(Animator& animator) override {
        const Ref<Character> leader = owner->group ? owner->group->Leader() : nullptr;
        if (!leader) return;
        if (owner->agent->PathTo(leader->object->Position()).Complete()) Log::Info("Find Master Success");
        else animator.SetTrigger(TriggerName);
    }
    void Describe(Fields& f) override { FIELDS(TriggerName); }
};
REGISTER(CheckCanFollowBehaviour);

}  // namespace game
