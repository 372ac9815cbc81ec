#include "game/run/items/LootCard.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/data/abilities/Attaching.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(LootCard);

void LootCard::Init(const LootData& data) {
    lootData = data;
    Clear();
    switch (data.type) {
        case LootData::Type::Minion:
            if (const auto& row = PartyManager::instance->minionDatabase->datas[data.value]) ShowUnit(*row, static_cast<int>(row->rare));
            break;
        case LootData::Type::Hero:
            if (const auto& row = PartyManager::instance->heroDatabase->datas[data.value])
                ShowUnit(*row, static_cast<int>(CharacterRarity::Heroic));
            break;
        case LootData::Type::Equipment: return ShowEquipment();
        case LootData::Type::Stone: return ShowStones();
        case LootData::Type::Coin: return ShowCurrency(CoinImageObj);
        case LootData::Type::Gem: return ShowCurrency(GemImageObj);
        case LootData::Type::Ruby: return ShowCurrency(RubyImageObj);
        case LootData::Type::Amethyst: return ShowCurrency(AmethystImageObj);
        case LootData::Type::Emerald: return ShowCurrency(EmeraldImageObj);
    }
}

// Back to how its template looks.
void LootCard::Clear() {
    if (!blank) blank = {EquipmentImage ? EquipmentImage->picture : nullptr, CardBG->picture, CardBG->color, CardFrameImage->color};
    for (const Ref<Object>& image : {CoinImageObj, GemImageObj, RubyImageObj, AmethystImageObj, EmeraldImageObj})
        if (image) image->SetActive(false);
    MinionImage->object->SetActive(false);
    DisplayAmountText(0);
    CardBG->picture = blank->ground;
    CardBG->color = blank->groundColour;
    CardFrameImage->color = blank->frameColour;
    if (!EquipmentImage) return;
    EquipmentImage->object->SetActive(false);
    EquipmentImage->picture = blank->stones;
    EquipmentImage->GetComponent<Rect>()->SetAnchor("fill");
    EquipmentImage->GetComponent<Rect>()->SetMargin(glm::vec4(0));
}

void LootCard::ShowUnit(const HeroScriptData& row, int frameColour) {
    MinionImage->object->SetActive(true);
    Content::Load<Picture>("Icon_" + row.Name, this, [this, showing = ++shownCount](const ContentHandle& icon) {
        if (icon.Failed()) return;
        ReleaseWithScene(icon);
        if (showing == shownCount) MinionImage->picture = icon.Get<Picture>();
    });
    CardBG->color = row.CellBGColor;
    CardBG->picture = row.CellBGSprite;
    CardFrameImage->color = ReferenceAssets::instance->RareBorderColors.at(static_cast<std::size_t>(frameColour));
}

void LootCard::ShowEquipment() {
    const auto& row = PartyManager::instance->equipmentDatabase->data[lootData.value];
    if (!row) return;
    EquipmentImage->object->SetActive(true);
    if (DefaultEquipmentBG) {
        CardBG->picture = DefaultEquipmentBG;
        CardBG->color = {0.65f, 0.65f, 0.65f, 1};
    }
    EquipmentImage->picture = row->Icon;
    CardFrameImage->color = ReferenceAssets::instance->EquipmentRareColors.at(static_cast<std::size_t>(lootData.secondValue));
}

void LootCard::ShowStones() {
    ShowCurrency(EquipmentImage->object);
    Rect& place = *EquipmentImage->GetComponent<Rect>();
    place.SetAnchor("center");
    if (TitleViewMenuManager::instance) return place.SetSize({50, 65});
    place.SetPosition({0, 10});
    place.SetSize({80, 100});
}

void LootCard::ShowCurrency(const Ref<Object>& image) {
    image->SetActive(true);
    DisplayAmountText(lootData.value);
}

std::string LootCard::AmountAsText(int amount) {
    if (amount < 1000) return "x" + ToText(amount);
    return ToText(static_cast<float>(RoundToInt(static_cast<float>(amount) / 100)) / 10) + "k";
}

void LootCard::DisplayAmountText(int amount) {
    if (!AmountText) return;
    AmountText->object->SetActive(amount > 0);
    AmountText->text = AmountAsText(amount);
}

void LootCard::ShowLootDetail() {
    if (lootData.type == LootData::Type::Equipment)
        return ReferenceAssets::instance->DisplayNewEquipmentView(lootData.value, lootData.secondValue, /*showNewLabel=*/false);
    if (lootData.type != LootData::Type::Minion) return;
    if (const auto& row = PartyManager::instance->minionDatabase->datas[lootData.value])
        ReferenceAssets::instance->DisplayNewCardView(row, /*showNewLabel=*/false, /*level=*/0, /*playerLevel=*/-1);
}

void LootCard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(anim, AmountText, MinionImage, EquipmentImage, CardFrameImage, CardBG, DefaultEquipmentBG);
    FIELDS(CoinImageObj, GemImageObj, RubyImageObj, AmethystImageObj, EmeraldImageObj);
    CALLS(ShowLootDetail);
}

}  // namespace game
