#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace services {
class Snapshot;
}

namespace game {

class LeaderboardPopUpView;
struct GiftTarget;

// Shows an operator the leaderboards that there are, to reward the best of one with a gift.
class RankingRewardSceneManager : public Component {
public:
    static inline Ref<RankingRewardSceneManager> instance;

    int PlayerTarget = 0;  // the tag of the players who are listed
    bool IsLoadLiveVersion = true;
    Ref<Object> ResultView, RewardView, HeroRankingPanel;
    Ref<LeaderboardPopUpView> leaderboardView;
    Ref<Toggle> GiftTab;
    Ref<Dropdown> EventKeyDropdown;
    Ref<TextField> EventKeyInputField;
    std::vector<std::string> EventKeysWithHeroID;

    void RefreshLoadRankingList();
    void LoadButtonOnClick();
    void LoadKeyFromInputField();
    void RewardButtonOnClick();
    void SetUpEvent(const std::string& RankingKey);
    // The events of a leaderboard tree, at most `tryCount` levels below `data`.
    std::vector<std::string> GetLeaderboardPathList(const services::Snapshot& data, const std::string& path, int tryCount);
    // The user ids at those places, as far as the shown list goes. Throws a Form::Mistake without a list, and for places beyond any.
    std::vector<std::string> UsersRanked(const GiftTarget& target) const;

    void OnCreate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    Routine List();
    void ShowRankings();
    void ShowGift();
    std::string TreeName() const { return IsLoadLiveVersion ? "Live" : "Editor"; }

    std::string currKey;
    int playersTag = 0;  // as it was before
    Routine listing;
};

}  // namespace game
