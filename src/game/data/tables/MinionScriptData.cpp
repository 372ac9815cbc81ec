#include "game/data/tables/MinionScriptData.h"

#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

std::shared_ptr<MinionScriptData> MinionScriptData::Clone() const {
    auto copy = std::make_shared<MinionScriptData>(*this);
    for (MinionPassive& passive : copy->passives)
        if (passive.skillBuff) passive.skillBuff = passive.skillBuff->Clone();
    return copy;
}

namespace {

float ValueOf(const MinionPassive& data, float level) {
    const float growth = data.skillIncreaseRate * level;
    const std::shared_ptr<Buff> buff = data.skillBuff ? data.skillBuff->buff : nullptr;
    const std::shared_ptr<AdditionalPassiveSkill> passive = buff ? buff->passiveSkill : nullptr;
    switch (data.skillType) {
        case MinionSkillType::DropRate: return (data.skillBuff ? data.skillBuff->dropItemRate : 0) + growth;
        case MinionSkillType::PropertyBuff: return (buff ? buff->GetMinionAbilityValue(data) : 0) + growth;
        case MinionSkillType::AttackDebuff:
            return (passive && passive->appliedDebuff ? passive->appliedDebuff->GetMinionAbilityValue(data) : 0) + growth;
        case MinionSkillType::AttackRandomDebuff: return (passive ? passive->passivePercentage : 0) + growth;
        case MinionSkillType::SummonMinion:
            return data.skillBaseValue == 0 && data.skillIncreaseRate == 0 ? level : data.skillBaseValue + growth;
        case MinionSkillType::EXPIRED_TYPE: return 0;
        case MinionSkillType::InGameExp: return (data.skillBuff ? data.skillBuff->inGameExpBonusRate : 0) + growth;
        default: return data.skillType > MinionSkillType::SummonStrongerReductionShield ? 0 : data.skillBaseValue + growth;
    }
}

}  // namespace

float MinionScriptData::MinionSkillDisplayValue(int level, const MinionPassive& data) {
    const float value = ValueOf(data, static_cast<float>(level));
    const std::shared_ptr<Buff> buff = data.skillBuff ? data.skillBuff->buff : nullptr;
    return buff && buff->ShouldApplyBuffMultiplier() ? value * (buff->GetMultiplierConvention() / 100) : value;
}

void MinionPassive::Describe(Fields& f) {
    FIELDS(skillType, skillBuff, skillBaseValue, skillFinalValue, skillSingleValue, skillIncreaseRate, specialAttackValue, buffSkillValue,
           activeBuffApplyActionIndex, hideUpgradeValue, levelAffectFirstPropertyOnly);
}

void MinionScriptData::Describe(Fields& f) {
    HeroScriptData::Describe(f);
    FIELDS(Tags, passives, reliveTimeReducePercentage);
}

}  // namespace game
