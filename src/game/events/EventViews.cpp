// The live events' views and leaderboards, until they are built.
#include "game/NotBuilt.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/raid/RaidBossLeaderboardRecordPopUpView.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/RankingEvent.h"

namespace game {

REGISTER(RaidBossInGameViewController);
REGISTER(RaidBossLeaderboardRecordPopUpView);

void RaidBossInGameViewController::OnCreate() { instance = this; }
void RaidBossInGameViewController::StartTimer() { NotBuilt("RaidBossInGameViewController.StartTimer"); }
void RaidBossInGameViewController::UpdateBossTakenDamage(float) { NotBuilt("RaidBossInGameViewController.UpdateBossTakenDamage"); }
void RaidBossInGameViewController::SetUpFromRestartData(float) { NotBuilt("RaidBossInGameViewController.SetUpFromRestartData"); }
void RaidBossInGameViewController::PauseGameMenuUpdate() { NotBuilt("RaidBossInGameViewController.PauseGameMenuUpdate"); }
void RaidBossInGameViewController::GameEnd() { NotBuilt("RaidBossInGameViewController.GameEnd"); }

void RaidBossLeaderboardRecordPopUpView::OnCreate() { instance = this; }

void RankingEventManager::ClearAllCached() { NotBuilt("RankingEventManager.ClearAllCached"); }
void RankingEventManager::UploadRecord(std::int64_t, RankingEvent::EventType, const std::string&, std::function<void(bool)>, int) {
    NotBuilt("RankingEventManager.UploadRecord");
}

void RankingEventManager::UploadEditedName(const std::string&, int) { NotBuilt("RankingEventManager.UploadEditedName"); }
void RankingEventManager::UpdateAvatorIndex(const std::string&, int, int) { NotBuilt("RankingEventManager.UpdateAvatorIndex"); }

void RaidBossViewController::GenerateInstance() { NotBuilt("RaidBossViewController.GenerateInstance"); }
void RaidBossViewController::EventDifficultyUpdate(int) { NotBuilt("RaidBossViewController.EventDifficultyUpdate"); }

Ref<LeaderboardPopUpView> LeaderboardPopUpView::Opened() { return FindAny<LeaderboardPopUpView>(); }

Ref<LeaderboardCell> LeaderboardPopUpView::GetCell(int) {
    NotBuilt("LeaderboardPopUpView.GetCell");
    return nullptr;
}

}  // namespace game
