#pragma once

#include "game/Prelude.h"

namespace game {

// What a box of the hero's page says instead, while he wears an item of that definition.
struct HeroInfoReplace {
    int EquipmentDataTreeID = 0;
    bool IsSkillPanel = false;  // else one of the page's own two boxes
    int ReplaceIndex = 0;
    std::string TitleI2Key, DescriptionI2Key;  // terms
    std::shared_ptr<Picture> IconSprite;

    // The first one for that box; none when there is none.
    static const HeroInfoReplace* Find(const std::vector<HeroInfoReplace>& list, bool isSkillPanel, int index);
    void Describe(Fields& f);
};

// A file of content/hero_info.
struct HeroInfoReplaceSetting : Asset {
    std::vector<HeroInfoReplace> data;

    void Describe(Fields& f);
};

// A title, an icon and a text. With a title but no term for it, it is seen only when something replaces it.
class HeroDetailInfoBox : public Component {
public:
    std::string DefaultTitleI2Key, DefaultDescriptionI2Key;
    Ref<Text> TitleText;        // may be none
    Ref<Image> SkillIconImage;  // may be none
    Ref<Text> DescriptionText;

    void Init(const HeroInfoReplace* data);  // none: its defaults

    void Describe(Fields& f) override;
};

// What one hero can do: the view "SkillInfo_" + his name.
class HeroSkillPanel : public Component {
public:
    std::vector<Ref<HeroDetailInfoBox>> DetailInfoBoxes;

    void Init(const std::vector<HeroInfoReplace>& replaceInfoList);

    void Describe(Fields& f) override;
};

}  // namespace game
