/*
 * Chooses what the boxes on a hero's page say. A replacement is addressed by its kind of box and
 * an index; Find() looks it up, and the box shows either that or its own defaults. HeroSkillPanel
 * does this for the skill boxes, HeroDetailView for its own.
 */
#include "game/roster/heroes/HeroSkillPanel.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"

namespace game {

REGISTER(HeroDetailInfoBox);
REGISTER(HeroSkillPanel);
static const ContentType<HeroInfoReplaceSetting> heroInfoReplaceSettings("hero_info");

// The result points into the list, so it is good only while the list lives and doesn't change. The
// boxes use it at once and don't keep it.
const HeroInfoReplace* HeroInfoReplace::Find(const std::vector<HeroInfoReplace>& list, bool isSkillPanel, int index) {
    for (const HeroInfoReplace& replace : list)
        if (replace.IsSkillPanel == isSkillPanel && replace.ReplaceIndex == index) return &replace;
    return nullptr;
}

void HeroInfoReplace::Describe(Fields& f) {
    FIELDS(EquipmentDataTreeID, IsSkillPanel, ReplaceIndex, TitleI2Key, DescriptionI2Key, IconSprite);
}

void HeroInfoReplaceSetting::Describe(Fields& f) { FIELDS(data); }

void HeroDetailInfoBox::Init(const HeroInfoReplace* data) {
    // A box without a title text is always shown, since it has no title to miss.
    const bool hasNothingToSay = !data && TitleText && DefaultTitleI2Key.empty();
    // Set both ways, so a box that was hidden appears again if a later Init() brings a
    // replacement.
    object->SetActive(!hasNothingToSay);
    if (hasNothingToSay) return;
    if (TitleText) TitleText->SetTerm(data ? data->TitleI2Key : DefaultTitleI2Key);
    // There is no default icon: without a replacement the picture stays as it is.
    if (SkillIconImage && data) SkillIconImage->picture = data->IconSprite;
    DescriptionText->SetTerm(data ? data->DescriptionI2Key : DefaultDescriptionI2Key);
}

void HeroDetailInfoBox::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(DefaultTitleI2Key, DefaultDescriptionI2Key, TitleText, SkillIconImage, DescriptionText);
}

// Index 0 here is the first skill box, not the page's first box; the flag keeps the two apart.
void HeroSkillPanel::Init(const std::vector<HeroInfoReplace>& replaceInfoList) {
    for (int i = 0; i < std::ssize(DetailInfoBoxes); ++i)
        DetailInfoBoxes[i]->Init(HeroInfoReplace::Find(replaceInfoList, /*isSkillPanel=*/true, i));
}

void HeroSkillPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(DetailInfoBoxes);
}

}  // namespace game
