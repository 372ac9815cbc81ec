#include "game/progression/missions/MissionCell.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/run/items/LootCard.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(MissionCell);

void MissionCell::Init(const std::shared_ptr<Mission>& shown) {
    mission = shown;
    object->name = mission->key;
    if (mission->missionIconSprite) missionIcon->picture = mission->missionIconSprite;
    SetUpText();
    SetUpReward();
    Refresh();
}

void MissionCell::SetUpText() {
    Text& text = *MissionDescriptionText;
    const std::string& description = mission->missionDescription;
    const std::string term = "Mission_" + NameOf(mission->missionType);
    if (mission->isDailyMission) return text.SetTerm(description.empty() ? term : "Mission_" + description);
    switch (mission->missionType) {
        case Mission::MissionType::ClearHeroTrialMode: {
            const auto& hero = PartyManager::instance->heroDatabase->datas[mission->additionalRequireAmount];
            return text.SetTerm(term, {Translations::Get("C_" + hero->Name)});
        }
        case Mission::MissionType::DescendedDungeon:
            return text.SetTerm(term, {Translations::Get(mission->stringKey + "_Title"),
                                       Translations::Get("Difficulty_" + ToText(mission->requireAmount))});
        case Mission::MissionType::ClearOtherMissions:
            return text.SetTerm(term + "_" + description, {Translations::Get(mission->stringKey + "_Title")});
        default: return text.SetTerm(term, {Translations::Has(description) ? Translations::Get(description) : description});
    }
}

Ref<LootCard> MissionCell::RewardCard() const {
    return RewardDisplayObjects.at(static_cast<std::size_t>(mission->rewardType))->GetComponent<LootCard>();
}

void MissionCell::SetUpReward() {
    ShowOnly(RewardDisplayObjects, static_cast<int>(mission->rewardType));
    const Ref<LootCard> card = RewardCard();
    RewardAmountText->object->SetActive(!card);
    RewardAmountText->text = (mission->rewardType == Mission::RewardType::Diamond ? "x" : "") + ToText(mission->rewardAmount);
    if (!card) return;
    const bool isMinion = mission->rewardType == Mission::RewardType::Minion;
    card->Init({isMinion ? LootData::Type::Minion : LootData::Type::Equipment, mission->rewardAmount, mission->rewardSubAmount});
    if (isMinion) card->CardFrameImage->color = ReferenceAssets::instance->CharacterRareColors.at(mission->rewardSubAmount);
}

void MissionCell::Refresh() {
    object->SetActive(!mission->isHidden);
    const bool isDungeon = mission->missionType == Mission::MissionType::DescendedDungeon;
    const int done = isDungeon ? mission->isClear : mission->currValue, target = isDungeon ? 1 : mission->requireAmount;
    progressText->text = Format("{0}/{1}", std::min(done, target), target);
    MissionCompleteBarImage->fill = mission->isClear ? 1 : static_cast<float>(done) / static_cast<float>(target);
    rewardContainerImage->color = rewardContainerBGColors.at(mission->isClear);
    rewardLock->SetActive(RewardCard() && !mission->isClear);
    redeemButtonObject->SetActive(mission->IsReady());
    clearCover->SetActive(mission->isRedeemed);
}

void MissionCell::RedeemOnClick() { MissionViewController::instance->Redeem(*mission); }

void MissionCell::PreviewRewardData() {
    if (mission->rewardType == Mission::RewardType::Minion) RewardCard()->ShowLootDetail();
    else if (mission->rewardType == Mission::RewardType::Equipment)
        ReferenceAssets::instance->DisplayNewEquipmentView(mission->rewardAmount, mission->rewardSubAmount, /*showNewLabel=*/false);
}

void MissionCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(missionIcon, MissionDescriptionText, MissionCompleteBarImage, progressText, rewardContainerImage, rewardContainerBGColors,
           RewardDisplayObjects, RewardAmountText, rewardLock, redeemButtonObject, clearCover);
    CALLS(RedeemOnClick, PreviewRewardData);
}

}  // namespace game
