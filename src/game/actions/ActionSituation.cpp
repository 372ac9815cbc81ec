#include "game/actions/ActionSituation.h"

#include "engine/text/Numbers.h"
#include "game/actions/CharactorAction.h"

namespace game {

bool ActionSituation::CheckFulfillCondition(float value) const {
    constexpr float TOLERANCE = 0.001f;
    bool holds = false;
    switch (conditionOperator) {
        case Operator::Larger: holds = value >= conditionValue - TOLERANCE; break;
        case Operator::Smaller: holds = value <= conditionValue + TOLERANCE; break;
        case Operator::Equal: holds = Approximately(value, conditionValue); break;
        default: return false;
    }
    return holds != OppositeSkill;
}

void ActionSituation::Describe(Fields& f) {
    f("condition", condition);
    f("conditionStatusTarget", conditionStatusTarget);
    f("conditionStatusBuffType", conditionStatusBuffType);
    f("conditionOperator", conditionOperator);
    f("conditionValue", conditionValue);
    f("actionTarget", actionTarget);
    f("animationName", animationName);
    f("action", action);
    f("CDTime", CDTime);
    f("chainSkills", chainSkills);
    f("SPPerCost", SPPerCost);
    f("SPDropTime", SPDropTime);
    f("OppositeSkill", OppositeSkill);
    f("AddSkillWithStack", AddSkillWithStack);
    f("AddSkillCurrentSkill", AddSkillCurrentSkill);
}

} // namespace game
