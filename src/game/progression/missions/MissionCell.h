#pragma once

#include "game/progression/missions/Mission.h"

namespace game {

class LootCard;

// The row of one mission.
class MissionCell : public Component {
public:
    Ref<Image> missionIcon;
    Ref<Text> MissionDescriptionText;
    Ref<Image> MissionCompleteBarImage;
    Ref<Text> progressText;
    Ref<Image> rewardContainerImage;
    std::vector<glm::vec4> rewardContainerBGColors;  // not clear, clear
    std::vector<Ref<Object>> RewardDisplayObjects;   // by Mission::RewardType; an item and a minion are a LootCard
    Ref<Text> RewardAmountText;
    Ref<Object> rewardLock;  // on a card that is not earned yet
    Ref<Object> redeemButtonObject;
    Ref<Object> clearCover;

    std::shared_ptr<Mission> mission;

    void Init(const std::shared_ptr<Mission>& shown);
    void SetUpText();
    void Refresh();
    void RedeemOnClick();
    void PreviewRewardData();

    void Describe(Fields& f) override;

private:
    Ref<LootCard> RewardCard() const;  // none for gems and experience
    void SetUpReward();
};

}  // namespace game
