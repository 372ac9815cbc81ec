#include "game/events/pass/BattlePassRewardInfo.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(BattlePassRewardInfo);

static std::string ItemInfo(int id, int rarity) {
    const std::shared_ptr<EquipmentDataTree> item = PartyManager::instance->equipmentDatabase->data[id];
    const glm::ivec4 colour = glm::round(ReferenceAssets::instance->EquipmentRareColors.at(rarity) * 255.f);
    char hex[8];
    std::snprintf(hex, sizeof hex, "%02X%02X%02X", colour.r & 255, colour.g & 255, colour.b & 255);
    const std::string powers = item->Part == Equipment::Part::Breakthrough ? item->GetBreakthroughAbilityList()
                                                                           : item->GetAbilityDescriptions(/*level=*/0, rarity);
    return ReplaceAll(Format("<color=#{0}>{1}</color> \n \n{2}", hex, Translations::Get("EQ_" + item->Name), powers), "#00FF00", "#28C028");
}

std::string BattlePassRewardInfo::TextFor(const BundleContent& content) {
    switch (content.contentType) {
        case BundleContent::ContentType::EpicMinionUpgradeItem:
            return Format("<color=#D662FF>{0}</color> \n \n{1}", Translations::Get("EpicMinionUpgradeItem"),
                          Translations::Get("EpicMinionUpgradeItem_info"));
        case BundleContent::ContentType::MinionUpgradeItem:
            return Format("<color=#FF8A00>{0}</color> \n \n{1}", Translations::Get("MinionUpgradeItem"),
                          Translations::Get("MinionUpgradeItem_info"));
        case BundleContent::ContentType::Equipment: return ItemInfo(content.firstValue, content.secondValue);
        default: return {};
    }
}

void BattlePassRewardInfo::ShowInfo(const glm::vec2& position, int passType, const std::string& content) {
    const Ref<Rect> page = GetComponent<Rect>(), box = InfoBoxes.at(passType)->GetComponent<Rect>();
    object->SetActive(true);
    ShowOnly(InfoBoxes, passType);
    box->GetComponentInChildren<Text>()->text = content;
    page->LayOut();
    const float room = std::max(page->Size().y - box->Size().y, 0.f) / 2;  // it stays on the page
    const Box onScreen = page->ScreenBox();
    InfoBoxesHolder->SetPosition(
        {InfoBoxesHolder->Position().x, std::clamp(position.y - (onScreen.min.y + onScreen.max.y) / 2, -room, room)});
}

void BattlePassRewardInfo::CloseInfo() { object->SetActive(false); }

void BattlePassRewardInfo::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(InfoBoxesHolder, InfoBoxes);
    CALLS(CloseInfo);
}

}  // namespace game
