#include "game/run/items/LootCard.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(LootCard);

void LootCard::Init(const LootData& loot) { Init(loot.ToReward()); }

void LootCard::Init(const BundleContent& given) {
    reward = std::make_shared<BundleContent>(given);
    if (!blank) blank = {CardBG->picture, CardBG->color, CardFrameImage->color};
    const RewardLook look = LookOf(given);
    const bool isUnit = look.shape == RewardLook::Shape::Unit, isItem = look.shape == RewardLook::Shape::Item;
    const bool isStone = given.contentType == BundleContent::ContentType::EnhancementStone;
    const Ref<Image> image = isUnit ? MinionImage : isItem || isStone ? EquipmentImage : CurrencyImage;
    for (const Ref<Image>& each : {MinionImage, EquipmentImage, CurrencyImage}) each->object->SetActive(each == image && look.picture);
    image->picture = look.picture;
    if (isItem || isStone) PlaceItem(isStone);
    CardBG->picture = isUnit ? look.ground : blank->ground;
    CardBG->color = isUnit ? look.groundColour : blank->groundColour;
    CardFrameImage->color = isUnit || isItem ? look.frame.value_or(blank->frameColour) : blank->frameColour;
    DisplayAmountText(isUnit || isItem || !look.picture ? 0 : given.firstValue);
}

// It fills the card. Stones leave room for their amount.
void LootCard::PlaceItem(bool isStone) {
    Rect& place = *EquipmentImage->rect;
    place.SetAnchor(isStone ? "center" : "fill");
    if (!isStone) return place.SetMargin(glm::vec4(0));
    if (TitleViewMenuManager::instance) return place.SetSize({50, 65});
    place.SetPosition({0, 10});
    place.SetSize({80, 100});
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

void LootCard::ShowLootDetail() { reward->ShowDetail(); }

void LootCard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(anim, AmountText, MinionImage, EquipmentImage, CurrencyImage, CardFrameImage, CardBG);
    CALLS(ShowLootDetail);
}

}  // namespace game
