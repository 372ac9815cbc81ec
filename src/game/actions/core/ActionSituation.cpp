#include "game/actions/core/ActionSituation.h"

#include "engine/text/Numbers.h"
#include "game/actions/core/CharactorAction.h"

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
    FIELDS(condition, conditionStatusTarget, conditionStatusBuffType, conditionOperator, conditionValue, actionTarget, animationName,
           action, CDTime, chainSkills, SPPerCost, SPDropTime, OppositeSkill, AddSkillWithStack, AddSkillCurrentSkill);
}

}  // namespace game
