#include "game/progression/draws/odds/ChestProbViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/Equipment.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(ChestProbViewController);

std::vector<ChestProbViewController::Line> ChestProbViewController::LinesOf(const LuckyDrawData& pool, bool skipRarityProb) {
    constexpr int ALWAYS_LISTED = 3;  // rarities
    std::vector<Line> odds;
    if (!skipRarityProb || pool.pickUpData.empty()) {
        for (int rarity = 0; rarity < Equipment::RARE_COUNT; ++rarity) {
            const float share = rarity < std::ssize(pool.rarityProbabilities) ? pool.rarityProbabilities[rarity] : 0;
            if (rarity < ALWAYS_LISTED || share > 0)
                odds.push_back({"Rarity_" + NameOf(static_cast<Equipment::Rare>(rarity)), share, rarity});
        }
    }

    std::array<float, Equipment::RARE_COUNT> subIDPickUpRates{};
    for (const PickUpContent& entry : pool.pickUpData) {
        if (!skipRarityProb && std::ranges::count(pool.subIDs, entry.ID)) subIDPickUpRates.at(entry.rareInt) += entry.percentage;
        else odds.push_back({pool.PickUpTerm(entry.ID), entry.percentage, entry.rareInt, /*isPickUp=*/!skipRarityProb});
    }
    for (int rarity = 0; rarity < Equipment::RARE_COUNT; ++rarity)
        if (subIDPickUpRates[rarity] > 0) odds.push_back({"OtherPickUpItem", subIDPickUpRates[rarity], rarity, /*isPickUp=*/true});
    return odds;
}

void ChestProbViewController::Init(const std::shared_ptr<LuckyDrawData>& pool, const std::string& titleString, bool skipRarityProb) {
    Init();
    titleText->text = titleString;
    for (const Line& line : LinesOf(*pool, skipRarityProb)) SetTextContent(line);
}

void ChestProbViewController::SetTextContent(const Line& line) {
    const Ref<Text> name = Instantiate(ProbTextObj, lines);
    const Ref<Text> percentage = name->object->Child("percentage")->GetComponent<Text>();
    name->SetTerm(line.term);
    percentage->text = ToText(line.share * 100, "0.####") + "%";
    name->color = percentage->color = ReferenceAssets::instance->EquipmentRareColors.at(line.rarity);
    name->object->Child("mark")->SetActive(line.isPickUp);
}

void ChestProbViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(titleText, lines, ProbTextObj);
}

}  // namespace game
