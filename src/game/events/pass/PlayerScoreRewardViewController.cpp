#include "game/events/pass/PlayerScoreRewardViewController.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(PlayerScoreRewardViewController);

void PlayerScoreRewardViewController::Init(const std::shared_ptr<RankingEvent>& rankingEvent, bool toLeaderBoard) {
    instance = this;
    ShopViewController::instance->AddEventTimerText(rankingEvent, RemainTimeText);
    Init();
    battlePassView->Init(rankingEvent);
    SwitchPageOnClick(toLeaderBoard);
}

void PlayerScoreRewardViewController::SwitchPageOnClick(bool toLeaderboard) {
    constexpr double REST = 0.5;  // seconds
    if (Time::now < switchWaitingTime || toLeaderboard == isDisplayLeaderboard) return;
    switchWaitingTime = Time::now + REST;
    isDisplayLeaderboard = toLeaderboard;
    SwitchPageAnimation->Play("PageSwap_Anim", toLeaderboard ? 1 : -1);
    if (!std::exchange(leaderboardInited, true)) leaderboardView->Init();
    leaderboardView->SelfLeaderboardCell->HidePastRecords();
}

// Also when the event ends: nothing of it may stay on sale.
void PlayerScoreRewardViewController::ClosePopUp() {
    battlePassView->ClosePurchasePopUp();
    PopUpViewBase::ClosePopUp();
    const bool isLeaders = RankingEventManager::currRankHeroID == Save().h_leader;
    if (RaidBossViewController::instance && !isLeaders) RankingEventManager::SwitchHeroRank(Save().h_leader);  // whose rank stands there
}

void PlayerScoreRewardViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(SwitchPageAnimation, RemainTimeText, battlePassView, leaderboardView);
    CALLS(SwitchPageOnClick);
}

}  // namespace game
