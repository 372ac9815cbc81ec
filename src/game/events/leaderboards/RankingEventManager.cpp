#include "game/events/leaderboards/RankingEventManager.h"

#include "game/NotBuilt.h"

namespace game {

void RankingEventManager::SwitchHeroRank(int) { NotBuilt("RankingEventManager.SwitchHeroRank"); }
void RankingEventManager::ShowRankingRewardPopUp() { NotBuilt("RankingEventManager.ShowRankingRewardPopUp"); }
void RankingEventManager::PassBought(int) { NotBuilt("BattlePassRewardViewController.UnlockPass"); }

void RankingEventManager::ClearAllCached() {
    ++logOuts;
    currLoadedEvent = nullptr;
    myScoreData = nullptr;
    myRanking = -1;
    cachedShortScoreList.clear();
    myRecords.clear();
    cachedPreviousRecords.clear();
}

}  // namespace game
