#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/BuffType.h"

namespace game {

class CharactorAction;

// One of a unit's actions with what fires it, its cooldown, cost and animation. Known by identity.
class ActionSituation {
public:
    enum class Condition {
        None,
        OpponentInRange,
        AllianceHPFall,
        OpponentInGroupRange,
        FollowPlayerSkill,
        Start,
        OnClick,
        OnAttack,
        OnCD,
        OnAttackPassive,
        OnDead,
        OnHold,
        OnMinionDead,
        OnClickOrHoldRelease,
        OnHoldRelease,
        SelfStatus,
        LeaderStatus,
        SelfStatusAlways,
        LeaderStatusAlways,
        OnHeal,
        BossOnHPBarBreak,
        OnAttackReal,
    };
    static constexpr std::size_t CONDITION_COUNT = 22;
    enum class ConditionStatusTarget { HP, SP, BuffPercentage };
    enum class Operator { Larger, Smaller, Equal };
    enum class ActionTarget { Self, Leader, Enemy };

    Condition condition = Condition::None;
    ConditionStatusTarget conditionStatusTarget = ConditionStatusTarget::HP;
    BuffType conditionStatusBuffType = BuffType::None;
    Operator conditionOperator = Operator::Larger;
    float conditionValue = 0;
    ActionTarget actionTarget = ActionTarget::Self;  // who must be there
    std::string animationName = "Attack";            // empty or "DirectCast": at once; "Attack": the animator's flag; else a trigger
    Ref<CharactorAction> action;
    float CDTime = 0;              // seconds; 0: none
    std::vector<int> chainSkills;  // places in the unit's actions, cast after this one
    float SPPerCost = 0;           // above 0 it is a skill
    float SPDropTime = 0.5f;       // seconds in which the bar falls
    bool OppositeSkill = false;    // fires when the comparison fails
    int AddSkillWithStack = 0;     // above 0: only every so many attempts
    int AddSkillCurrentSkill = 0;  // attempts so far

    bool CheckFulfillCondition(float value) const;

    void Describe(Fields& f);
};

}  // namespace game
