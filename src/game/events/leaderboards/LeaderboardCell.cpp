#include "game/events/leaderboards/LeaderboardCell.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/raid/RaidBossLeaderboardRecordPopUpView.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(LeaderboardCell);
REGISTER(PreviousRecordCell);

// Of an entry in the list, or of one of the player's own runs.
template <class T> static void OpenLineUp(const Ref<Entity>& owner, const T& whose) {
    OpenPopUp<RaidBossLeaderboardRecordPopUpView>("LeaderboardRecordPopUpView", owner, [whose](RaidBossLeaderboardRecordPopUpView& view) {
        view.Init(RaidBossViewController::cachedEvent->EventKey, whose);
    });
}

void LeaderboardCell::Init(const RankingEventManager::ScoreData& scoreData, int rank) {
    data = scoreData;
    Icon->Init(&data, rank, /*self=*/false);
    ScoreText->text = ToText(data.score, "N0");
    NameText->text = data.userName;
    ShowBuildButtonObj->SetActive(static_cast<bool>(RaidBossViewController::instance));
}

void LeaderboardCell::Init() {
    const std::shared_ptr<RankingEventManager::ScoreData> mine = RankingEventManager::myScoreData;
    const Ref<RaidBossViewController> raid = RaidBossViewController::instance;
    data = mine ? *mine : RankingEventManager::ScoreData();
    ScoreText->text = data.score == 0 ? "-" : ToText(data.score, "N0");
    NameText->text = RankingEventManager::MyName();
    ShowBuildButtonObj->SetActive(static_cast<bool>(raid));
    if (!raid) return Icon->Init(mine.get(), RankingEventManager::myRanking, /*self=*/true);
    if (RankingEventManager::HasListOf(raid->cachedEvent->EventKey)) raid->UpdateMyRank(RankingEventManager::myRanking);  // it may be newer
    Icon->Init(*raid->TopIcon);
    RankingEventManager::GetPreviousRecords(raid->cachedEvent->EventKey, RankingEventManager::currRankHeroID);
}

void LeaderboardCell::ShowRankPlayerDetail() {
    if (data.score == 0) ReferenceAssets::instance->DisplayFailureMessage("EndGame_NoRecord", /*isSuccess=*/false);
    else OpenLineUp(this, data);
}

void LeaderboardCell::ShowPastRecords() {
    if (isShowingPastRecords) return HidePastRecords();
    isShowingPastRecords = true;
    PastRecordsAnim->Play("RankPastRecords_open");
    pastRecordsBack.Push(this, [this] { ShowPastRecords(); });
    for (int i = 0; i < std::ssize(PastRecordsCell); ++i) PastRecordsCell[i]->Init(i);
}

void LeaderboardCell::HidePastRecords() {
    if (!std::exchange(isShowingPastRecords, false)) return;
    PastRecordsAnim->PlayBackwards("RankPastRecords_open");
    pastRecordsBack.Pop();
}

void LeaderboardCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Icon, ScoreText, NameText, ShowBuildButtonObj, PastRecordsAnim, PastRecordsCell);
    CALLS(ShowRankPlayerDetail, ShowPastRecords);
}

void PreviousRecordCell::Init(int index) {
    const RankingEventManager::Runs& runs = RankingEventManager::cachedPreviousRecords;
    data = index < std::ssize(runs) ? std::optional(runs[index]) : std::nullopt;
    ScoreText->text = data ? ToText(data->score, "N0") : "-";
    ShowBuildButtonObj->SetActive(data.has_value());
}

void PreviousRecordCell::ShowRankPlayerDetail() { OpenLineUp(this, data.value()); }

void PreviousRecordCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ScoreText, ShowBuildButtonObj);
    CALLS(ShowRankPlayerDetail);
}

}  // namespace game
