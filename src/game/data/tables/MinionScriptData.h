#pragma once

#include <memory>
#include <vector>

#include "game/data/tables/HeroScriptData.h"

namespace game {

class BuffScriptableObject;

enum class MinionSkillType {
    DropRate,
    PropertyBuff,
    AttackDebuff,
    AttackRandomDebuff,
    SummonMinion,
    SummonTotem,
    SpecialAttack,
    EXPIRED_TYPE,
    ActiveBuff,
    SummonStrongerTotem,
    InGameExp,
    AttackRandomTrigger,
    ActionCoolDown,
    AttackCount,
    SummonStrongerReductionShield,
};

// One passive skill of a minion.
struct MinionPassive {
    MinionSkillType skillType = MinionSkillType::DropRate;
    std::shared_ptr<BuffScriptableObject> skillBuff;
    float skillBaseValue = 0;  // at level 0
    float skillFinalValue = 0;
    float skillSingleValue = 0;
    float skillIncreaseRate = 0;  // a level
    float specialAttackValue = 0;
    float buffSkillValue = 0;
    int activeBuffApplyActionIndex = -1;  // the action that gives an active buff; -1: none
    bool hideUpgradeValue = false;
    bool levelAffectFirstPropertyOnly = false;

    void Describe(Fields& f);
};

// A row of the minion table.
class MinionScriptData : public HeroScriptData {
public:
    enum class Tag {
        Male,
        Female,
        Konoe,
        Ranger,
        Mage,
        Berserker,
        Healer,
        DropRate,
        Response,
        Support,
        DamageOutput,
        Weaken,
        Summon,
        Special,
    };
    enum class EthnicitySet { None, Konoe, Ranger, Mage, Berserker, Healer };

    std::vector<Tag> Tags;  // what expeditions ask for
    std::vector<MinionPassive> passives;
    float reliveTimeReducePercentage = 0;  // 0 to 1

    // With buffs of its own, so that a minion in a run can change them.
    std::shared_ptr<MinionScriptData> Clone() const;
    static float MinionSkillDisplayValue(int level, const MinionPassive& data);

    void Describe(Fields& f) override;
};

class MinionDatabase : public Asset {
public:
    IdTable<MinionScriptData> datas{"The minion table"};
};

}  // namespace game
