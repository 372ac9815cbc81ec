#pragma once

#include "game/data/tables/MinionScriptData.h"

namespace game {

// One passive skill on a minion's card.
class MinionAbilityCell : public Component {
public:
    Ref<Image> SkillIcon;
    Ref<Text> SkillNameText, SkillDescriptionText;
    Ref<Text> SkillCurrValue, SkillNextValue;
    Ref<Object> SkillValueUpgradeContainer;  // of those two
    Ref<Object> SkillMaxTextObject;

    void Init(const MinionPassive& _data, int _level, bool _showUpgrade, int _maxLevel);
    void Refresh(int _level);
    static std::string MinionSkillValueString(MinionSkillType skillType, float value, int level);

    void Describe(Fields& f) override;

private:
    std::string ValueAt(int atLevel) const;

    MinionPassive data;
    int level = 0, maxLevel = 0;
    bool showUpgrade = false;
};

}  // namespace game
