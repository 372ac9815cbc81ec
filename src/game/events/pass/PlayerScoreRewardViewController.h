#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class BattlePassRewardViewController;
class LeaderboardPopUpView;
class RankingEvent;

// The raid's pass and its leaderboard, as two pages.
class PlayerScoreRewardViewController : public PopUpViewBase {
public:
    static inline Ref<PlayerScoreRewardViewController> instance;

    Ref<ClipPlayer> SwitchPageAnimation;
    Ref<Text> RemainTimeText;
    Ref<BattlePassRewardViewController> battlePassView;
    Ref<LeaderboardPopUpView> leaderboardView;

    using PopUpViewBase::Init;
    void Init(const std::shared_ptr<RankingEvent>& rankingEvent, bool toLeaderBoard);
    void SwitchPageOnClick(bool toLeaderboard);
    void ClosePopUp() override;

    void Describe(Fields& f) override;

private:
    bool isDisplayLeaderboard = false;
    bool leaderboardInited = false;
    double switchWaitingTime = 0;  // game time until which the page stays
};

}  // namespace game
