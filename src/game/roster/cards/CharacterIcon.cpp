#include "game/roster/cards/CharacterIcon.h"

#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/heroes/HeroViewController.h"

namespace game {

REGISTER(CharacterIcon);

void CharacterIcon::Init(int heroId, bool showType, bool onClickHandle) {
    heroID = heroId;
    Init(PartyManager::instance->heroDatabase->datas[heroId], showType);
    if (onClickHandle) HeroCardOnClickHandleSetUp();
}

void CharacterIcon::Init(const std::shared_ptr<HeroScriptData>& data, bool showType) {
    cardData = data;
    PortraitImage->SetPicture(data ? "Icon_" + data->Name : "");
    if (data && data->CellBGSprite) BGImage->picture = data->CellBGSprite;
    SetEnableView();
    if (!TypeBaseImage) return;
    TypeBaseImage->color = TypeIconImage->color = glm::vec4(0);
    if (!showType || !data) return;
    TypeBaseImage->color = EntryOr(ReferenceAssets::instance->CharacterTypeColors, data->characterType);
    TypeIconImage->color = glm::vec4(1);
    TypeIconImage->picture = EntryOr(ReferenceAssets::instance->characterTypeSprites, data->characterType);
}

void CharacterIcon::HeroCardOnClickHandleSetUp() {
    const Ref<Button> button = BorderImage->GetComponent<Button>();
    button->solid = true;
    button->click.RemoveAll();
    button->click.Add(this, [this] { HeroViewController::instance->ShowDetailView(heroID, /*isUnlocked=*/false, /*forceReload=*/false); });
}

void CharacterIcon::SetDisableView() {
    BGImage->color *= 0.38f;
    PortraitImage->color = {0.368f, 0.368f, 0.368f, 1};
    BorderImage->color = {0, 0, 0, 1};
}

void CharacterIcon::SetEnableView() {
    BGImage->color = cardData ? cardData->CellBGColor : glm::vec4(1);
    PortraitImage->color = glm::vec4(1);
    BorderImage->color = CharacterColour(cardData ? cardData->rare : CharacterRarity::Normal);
}

void CharacterIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BGImage, PortraitImage, BorderImage, TypeBaseImage, TypeIconImage, TimeLimitObj);
}

}  // namespace game
