// Behaviours that cast when their state's clip gets to a point, and so keep step with it at any speed.
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/SkillSystem.h"

namespace game {

struct SkillInfo {
    int skillNo = 0;           // place in ActionManager::actions
    float normalizedTime = 0;  // plays of the clip
    bool casted = false;

    bool Holds(Animator&, Character&) const { return true; }
    void Describe(Fields& f) { FIELDS(skillNo, normalizedTime); }
};

// Casts each entry once in a visit of its state, as soon as its time has come and it holds.
template <class Info> class ClipCaster : public CastingBehaviour {
public:
    std::vector<Info> skillInfos;

    void Enter(Animator&) override {
        for (Info& info : skillInfos) info.casted = false;
    }
    void Update(Animator& animator, float plays) override {
        for (Info& info : skillInfos) {
            if (info.casted || plays <= info.normalizedTime || !actionManager || !info.Holds(animator, Unit())) continue;
            info.casted = true;
            actionManager->Cast(info.skillNo);
        }
    }
    void Describe(Fields& f) override {
        CastingBehaviour::Describe(f);
        FIELDS(skillInfos);
    }
};

class CastNormalizedBehaviour : public ClipCaster<SkillInfo> {};
REGISTER(CastNormalizedBehaviour);

// Holds by a whole number of the animator.
struct CountSkillInfo : SkillInfo {
    std::string variableName = "Count";
    ActionSituation::Operator conditionOperator = ActionSituation::Operator::Larger;
    int count = 0;

    bool Holds(Animator& animator, Character&) const {
        const int value = animator.GetInteger(variableName);
        if (conditionOperator == ActionSituation::Operator::Larger) return value > count;
        return conditionOperator == ActionSituation::Operator::Smaller ? value < count : value == count;
    }
    void Describe(Fields& f) {
        SkillInfo::Describe(f);
        FIELDS(variableName, conditionOperator, count);
    }
};

class CastNormalizedCountBehaviour : public ClipCaster<CountSkillInfo> {};
REGISTER(CastNormalizedCountBehaviour);

// Holds by the unit's health.
struct HealthBasedSkillInfo : SkillInfo {
    float minHpPercent = 0, maxHpPercent = 0;  // 0 to 1, both included

    bool Holds(Animator&, Character& unit) const { return minHpPercent <= HealthShare(unit) && HealthShare(unit) <= maxHpPercent; }
    void Describe(Fields& f) {
        SkillInfo::Describe(f);
        FIELDS(minHpPercent, maxHpPercent);
    }
};

class CastHealthBasedNormalizedBehaviour : public ClipCaster<HealthBasedSkillInfo> {};
REGISTER(CastHealthBasedNormalizedBehaviour);

enum class CastConditionType {
    HealthLessThan,
    HealthHigherThan,
    ManaHigherThan,
    ManaLessThan,
    ComboMoreThan,
    ComboLessThan,
    CountBuffMoreThan,
};

struct CastCondition {
    CastConditionType castConditionType = CastConditionType::HealthLessThan;
    std::string stringValue;  // part of the names of the buffs to count
    float value = 0;          // health and mana from 0 to 1

    bool Holds(Character& unit) const {
        const auto mana = [&] { return unit.skillSystem->currSP / unit.skillSystem->maxSP; };
        const auto combo = [] { return static_cast<float>(ComboPanel::instance->combo); };
        const auto isCounted = [&](const auto& buff) { return buff->buffName.find(stringValue) != std::string::npos; };
        switch (castConditionType) {
            case CastConditionType::HealthLessThan: return HealthShare(unit) < value;
            case CastConditionType::HealthHigherThan: return HealthShare(unit) > value;
            case CastConditionType::ManaHigherThan: return unit.skillSystem && mana() > value;
            case CastConditionType::ManaLessThan: return unit.skillSystem && mana() < value;
            case CastConditionType::ComboMoreThan: return combo() > value;
            case CastConditionType::ComboLessThan: return combo() < value;
            default: return static_cast<float>(std::ranges::count_if(unit.buffs, isCounted)) > value;
        }
    }
    void Describe(Fields& f) { FIELDS(castConditionType, stringValue, value); }
};

// Casts as soon as its time has come and all its conditions hold.
class CastConditionBehaviour : public CastingBehaviour {
public:
    SkillInfo skill;
    std::vector<CastCondition> castConditions;

    CastConditionBehaviour() { SetMoveWhenExit = false; }
    void Enter(Animator&) override { skill.casted = false; }
    void Update(Animator&, float plays) override {
        if (skill.casted || plays <= skill.normalizedTime) return;
        skill.casted = std::ranges::all_of(castConditions, [&](const CastCondition& each) { return each.Holds(Unit()); });
        if (skill.casted) actionManager->Cast(skill.skillNo);
    }
    void Describe(Fields& f) override {
        CastingBehaviour::Describe(f);
        skill.Describe(f);
        FIELDS(castConditions);
    }
};
REGISTER(CastConditionBehaviour);

}  // namespace game
