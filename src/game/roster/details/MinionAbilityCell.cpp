#include "game/roster/details/MinionAbilityCell.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MinionAbilityCell);

void MinionAbilityCell::Init(const MinionPassive& _data, int _level, bool _showUpgrade, int _maxLevel) {
    data = _data;
    level = _level;
    showUpgrade = _showUpgrade;
    maxLevel = _maxLevel;
    SkillNameText->SetTerm("MBUFF_" + data.skillBuff->skillName);
    SkillNameText->color = ReferenceAssets::instance->CharacterSkillTypeColors.at(static_cast<std::size_t>(data.skillType));
    SkillIcon->picture = data.skillBuff->skillIcon;
}

void MinionAbilityCell::Refresh(int _level) {
    level = _level;
    SkillCurrValue->text = ValueAt(level);
    SkillNextValue->text = ValueAt(level + 1);
    SkillDescriptionText->SetTerm(Format("MBUFF_{0}_DES", data.skillBuff->skillName), {SkillCurrValue->text});
    SkillMaxTextObject->SetActive(!data.hideUpgradeValue && level == maxLevel);
    SkillValueUpgradeContainer->SetActive(!data.hideUpgradeValue && level < maxLevel && showUpgrade);
}

std::string MinionAbilityCell::ValueAt(int atLevel) const {
    return MinionSkillValueString(data.skillType, MinionScriptData::MinionSkillDisplayValue(atLevel, data), atLevel);
}

std::string MinionAbilityCell::MinionSkillValueString(MinionSkillType skillType, float value, int level) {
    using Type = MinionSkillType;
    if (skillType == Type::SummonMinion && Approximately(value, static_cast<float>(level)))
        return Format("Lv.{0}", ToText(value + 1, "0.#"));
    if (skillType == Type::SummonTotem || skillType == Type::ActionCoolDown)
        return Format(Translations::Get("Minion_Seconds"), ToText(value, "0.##"));
    if (skillType == Type::AttackCount) return ToText(value, "N0");
    return Format("{0}%", ToText(std::abs(value * 100), "0.##"));
}

void MinionAbilityCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(SkillIcon, SkillNameText, SkillDescriptionText, SkillCurrValue, SkillNextValue, SkillValueUpgradeContainer, SkillMaxTextObject);
}

}  // namespace game
