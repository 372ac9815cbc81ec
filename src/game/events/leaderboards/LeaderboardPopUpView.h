#pragma once

#include "game/events/leaderboards/LeaderboardCell.h"

namespace game {

// The ranks of an event, inside a pop-up or on a page.
class LeaderboardPopUpView : public Component {
public:
    Ref<Object> CellContainer;
    std::vector<Ref<LeaderboardCell>> cellTemplates;  // by rank; the last one serves the rest
    Ref<Object> EmptyListObject;
    Ref<Text> EmptyListText;
    Ref<Object> LoadingObject;
    Ref<LeaderboardCell> SelfLeaderboardCell;       // may be none
    std::vector<Ref<Object>> heroRankButtonCovers;  // by hero, with gaps; empty where ranks have no heroes

    static Ref<LeaderboardPopUpView> Opened();  // none while no list is shown

    void Init();                               // the current event's
    void Init(const std::string& rankingKey);  // any, for the operators
    void AwaitList();                          // shows that another one is on its way
    void UpdateLeaderboardFromCachedList();
    void ForceReloadLeaderboard();
    Ref<LeaderboardCell> GetCell(int index);  // none for a rank that isn't listed

    void EditProfileButtonOnClick();
    void ShowRankingRewardPopUp();
    void SwitchHeroRank(int heroID);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void RequestList();
    std::string EventKey() const;
    void InitAfterLoadingLeaderboard();
    void Clear();

    std::string namedKey;                     // empty: the current event
    std::shared_ptr<class UIHold> reloading;  // until the first answer
    std::vector<Ref<LeaderboardCell>> cells;
};

}  // namespace game
