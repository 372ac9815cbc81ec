#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class BattlePassPlayerProgressBar;
class BattlePassRewardViewController;
class LeaderboardPopUpView;

// The mini-game's pass.
class MiniGamePersonalRewardPopUp : public PopUpViewBase {
public:
    Ref<BattlePassPlayerProgressBar> ProgressBar;
    Ref<BattlePassRewardViewController> RewardView;

    void Init() override;
    void Describe(Fields& f) override;
};

// The mini-game's ranking.
class MiniGameLeaderboardPopUpView : public PopUpViewBase {
public:
    Ref<LeaderboardPopUpView> leaderboard;

    void Init() override;
    void Describe(Fields& f) override;
};

}  // namespace game
