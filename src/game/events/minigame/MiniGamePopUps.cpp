#include "game/events/minigame/MiniGamePopUps.h"

#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/pass/BattlePassPlayerProgressBar.h"
#include "game/events/pass/BattlePassRewardViewController.h"

namespace game {

REGISTER(MiniGamePersonalRewardPopUp);
REGISTER(MiniGameLeaderboardPopUpView);

void MiniGamePersonalRewardPopUp::Init() {
    PopUpViewBase::Init();
    ProgressBar->Init(*MiniGameScoreManager::instance->ProgressBar);
    RewardView->Init(MiniGameScoreManager::instance->cachedEvent);
}

void MiniGamePersonalRewardPopUp::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(ProgressBar, RewardView);
}

void MiniGameLeaderboardPopUpView::Init() {
    PopUpViewBase::Init();
    leaderboard->Init();
}

void MiniGameLeaderboardPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(leaderboard);
}

}  // namespace game
