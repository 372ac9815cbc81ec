// The live events' views and leaderboards, until they are built.
#include "game/NotBuilt.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/raid/RaidBossEventButton.h"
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

void RaidBossViewController::ShowDetailPopUp(const Ref<RaidBossEventButton>&) { NotBuilt("RaidBossViewController.ShowDetailPopUp"); }
void RaidBossViewController::CloseEventView(const Ref<RaidBossEventButton>&) { NotBuilt("RaidBossViewController.CloseEventView"); }
void RaidBossViewController::GenerateInstance(const Ref<RaidBossEventButton>&) { NotBuilt("RaidBossViewController.GenerateInstance"); }
void RaidBossViewController::EventDifficultyUpdate(int) { NotBuilt("RaidBossViewController.EventDifficultyUpdate"); }

Ref<LeaderboardPopUpView> LeaderboardPopUpView::Opened() { return FindAny<LeaderboardPopUpView>(); }

Ref<LeaderboardCell> LeaderboardPopUpView::GetCell(int) {
    NotBuilt("LeaderboardPopUpView.GetCell");
    return nullptr;
}

}  // namespace game
