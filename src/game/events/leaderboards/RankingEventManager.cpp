#include "game/events/leaderboards/RankingEventManager.h"

#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventRewardPopUpView.h"
#include "game/events/pass/BattlePassRewardViewController.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/RankingEvent.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

bool RankingEventManager::HasListOf(const std::string& EventKey) { return cachedListPath == GetScoreListKey(EventKey); }

void RankingEventManager::ForgetList() {
    cachedListPath.clear();
    cachedShortScoreList.clear();
}

void RankingEventManager::ShowRankingOf(const std::shared_ptr<RankingEvent>& event, int heroID) {
    currLoadedEvent = event;
    currRankHeroID = heroID;
    ForgetList();
    cachedPreviousRecords.clear();
    myScoreData = nullptr;
    myRanking = -1;
}

void RankingEventManager::SwitchHeroRank(int heroID) {
    ShowRankingOf(currLoadedEvent, heroID);
    if (RaidBossViewController::instance) RaidBossViewController::instance->RefreshData();
    if (const Ref<LeaderboardPopUpView> board = LeaderboardPopUpView::Opened()) board->AwaitList();
}

void RankingEventManager::ShowRankingRewardPopUp() {
    OpenPopUp<RankingEventRewardPopUpView>("PopUpBase_RankRewardInfo", ReferenceAssets::instance);
}

// A purchase that was delivered late may be another event's.
void RankingEventManager::PassBought(int track) {
    if (battlePassView && battlePassView->cachedEvent->IsTrackOpen(track)) battlePassView->UnlockPass(track);
    if (RaidBossViewController::instance) RaidBossViewController::instance->RefreshRewardNoti();
}

void RankingEventManager::ClearAllCached() {
    ++logOuts;
    awaited.clear();
    RaidBossViewController::cachedEvent = nullptr;
    ShowRankingOf(nullptr, currRankHeroID);
    myRecords.clear();
}

}  // namespace game
