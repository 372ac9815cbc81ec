#pragma once

#include "game/roster/heroes/HeroSkillPanel.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

// The page that tells who a hero is and how he fights.
class HeroDetailView : public Component {
public:
    Ref<Text> HeroNameText, HeroTitleText, HeroDescriptionText;
    Ref<Object> HeroImageContainer;  // a child for each hero, of his name
    Ref<Image> BGImage;
    std::vector<Ref<HeroDetailInfoBox>> BasicDetailInfoBoxes;  // attack, defence
    Ref<Object> SkillContainer;

    // By the heroes' IDs.
    std::vector<glm::vec4> HeroNameColors;
    std::vector<std::shared_ptr<Picture>> BGSprites;
    std::vector<std::shared_ptr<HeroInfoReplaceSetting>> HeroInfoReplaces;

    void Init(int id, bool considerEquipment);
    std::vector<HeroInfoReplace> CurrHeroReplaceInfo(int id) const;  // by what he wears, in the order of the slots
    void CloseView();

    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
