/*
 * Fills the page of one hero. His name is the key to nearly everything: the terms, the child with
 * his picture and the view with his skills; colours and backgrounds go by his ID. If his equipment
 * counts, CurrHeroReplaceInfo() gathers what his items change, and the page's own boxes and the
 * separately loaded skill panel both pick their part from that one list.
 */
#include "game/roster/heroes/HeroDetailView.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

REGISTER(HeroDetailView);

void HeroDetailView::Init(int id, bool considerEquipment) {
    // The place in this array is also the box's place on the page and its ReplaceIndex. The name
    // replaces {0}.
    constexpr std::array BASIC_TERMS{"hein_{0}_attack", "hein_{0}_defence"};
    back.Push(this, [this] { CloseView(); });
    const std::string& name = PartyManager::instance->heroDatabase->datas[id]->Name;
    HeroNameText->SetTerm("C_" + name);
    HeroNameText->color = HeroNameColors.at(id);
    HeroTitleText->SetTerm("hein_" + name + "_pro");
    HeroDescriptionText->SetTerm("C_" + name + "_DES");
    // Switches his picture on but none of the others off, so Init() expects a fresh page on which
    // they are still hidden.
    HeroImageContainer->Child(name)->SetActive(true);
    BGImage->picture = BGSprites.at(id);

    const std::vector<HeroInfoReplace> replaces = considerEquipment ? CurrHeroReplaceInfo(id) : std::vector<HeroInfoReplace>();
    for (int i = 0; i < std::ssize(BASIC_TERMS); ++i) {
        HeroDetailInfoBox& box = *BasicDetailInfoBoxes.at(i);
        // Set before the box's Init(), which falls back on it when nothing replaces the text.
        box.DefaultDescriptionI2Key = Format(BASIC_TERMS[i], name);
        box.Init(HeroInfoReplace::Find(replaces, /*isSkillPanel=*/false, i));
    }
    // The panel may be ready only after Init() has returned, so the callback keeps its own copy of
    // the list. If it fails to load, the page stays open without it.
    Content::Instantiate("SkillInfo_" + name, SkillContainer, this, [replaces](const ContentHandle& made) {
        if (!made.Failed()) made.GetObject()->GetComponent<HeroSkillPanel>()->Init(replaces);
    });
}

std::vector<HeroInfoReplace> HeroDetailView::CurrHeroReplaceInfo(int id) const {
    std::vector<HeroInfoReplace> replaces;
    // Heroes past the end of the list, or with an empty entry, simply have no replacements.
    if (id >= std::ssize(HeroInfoReplaces) || !HeroInfoReplaces[id]) return replaces;
    // The items are the outer loop, so the result follows the slots. Find() takes the first match:
    // if the items in slots 1 and 4 both replace box 0, slot 1 wins.
    for (const int itemID : Save().TryGetEquippings(id)) {
        // An ID of 0 is an empty slot.
        const std::shared_ptr<Equipment> item = itemID > 0 ? Save().eq_equipments.Get(itemID) : nullptr;
        for (const HeroInfoReplace& replace : HeroInfoReplaces[id]->data)
            if (item && replace.EquipmentDataTreeID == item->dataTreeID) replaces.push_back(replace);
    }
    return replaces;
}

void HeroDetailView::CloseView() {
    back.Pop();
    Content::ReleaseInstance(object);
}

void HeroDetailView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HeroNameText, HeroTitleText, HeroDescriptionText, HeroImageContainer, BGImage, BasicDetailInfoBoxes, SkillContainer,
           HeroNameColors, BGSprites, HeroInfoReplaces);
    CALLS(CloseView);
}

}  // namespace game
