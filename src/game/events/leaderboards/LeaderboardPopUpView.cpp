#include "game/events/leaderboards/LeaderboardPopUpView.h"

#include "engine/views/Views.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(LeaderboardPopUpView);

Ref<LeaderboardPopUpView> LeaderboardPopUpView::Opened() { return FindAny<LeaderboardPopUpView>(/*inactiveToo=*/true); }

void LeaderboardPopUpView::OnCreate() {
    for (const Ref<Object>& cover : heroRankButtonCovers)
        if (cover) LongPressButton::Animate(cover->Parent());
}

void LeaderboardPopUpView::Init() { Init({}); }

void LeaderboardPopUpView::Init(const std::string& rankingKey) {
    namedKey = rankingKey;
    if (RankingEventManager::HasListOf(EventKey())) InitAfterLoadingLeaderboard();
    else RequestList();
}

std::string LeaderboardPopUpView::EventKey() const { return namedKey.empty() ? RankingEventManager::currLoadedEvent->EventKey : namedKey; }

void LeaderboardPopUpView::ForceReloadLeaderboard() {
    reloading = ReferenceAssets::instance->HoldUI(this);
    RequestList();
}

// Another hero's list is asked for by itself.
void LeaderboardPopUpView::RequestList() {
    const auto isShown = [hero = RankingEventManager::currRankHeroID] { return hero == RankingEventManager::currRankHeroID; };
    const auto ask = [this, isShown](const RankingEventManager::ListReply& reply) {
        if (!isShown()) return;
        AwaitList();
        if (namedKey.empty()) RankingEventManager::GetLeaderboardList(reply);
        else RankingEventManager::GetLeaderboardList(namedKey, reply, /*checkMyRank=*/false);
    };
    const auto answered = [this, isShown](const auto&, const auto&) {
        reloading.reset();
        if (isShown()) InitAfterLoadingLeaderboard();
    };
    UntilKnown<RankingEventManager::List>(ask, {this, answered});
}

void LeaderboardPopUpView::Clear() {
    CellContainer->DestroyChildren();
    cells.clear();
    if (SelfLeaderboardCell) SelfLeaderboardCell->HidePastRecords();
    for (int hero = 1; hero <= RankingEventManager::HERO_AMOUNT && hero < std::ssize(heroRankButtonCovers); ++hero)
        if (heroRankButtonCovers[hero]) heroRankButtonCovers[hero]->SetActive(hero == RankingEventManager::currRankHeroID);
}

void LeaderboardPopUpView::AwaitList() {
    Clear();
    EmptyListObject->SetActive(false);
    LoadingObject->SetActive(true);
}

void LeaderboardPopUpView::UpdateLeaderboardFromCachedList() { InitAfterLoadingLeaderboard(); }

void LeaderboardPopUpView::InitAfterLoadingLeaderboard() {
    Clear();
    if (SelfLeaderboardCell) SelfLeaderboardCell->Init();
    for (const RankingEventManager::ScoreData& entry : RankingEventManager::cachedShortScoreList) {
        const std::size_t rank = cells.size();
        cells.push_back(Instantiate(cellTemplates.at(std::min(rank, cellTemplates.size() - 1)), CellContainer));
        cells.back()->Init(entry, static_cast<int>(rank));
    }
    LoadingObject->SetActive(false);
    EmptyListObject->SetActive(cells.empty());
    const bool isOver = namedKey.empty() && RankingEventManager::currLoadedEvent->IsEventStopParticipating();
    const char* none = isOver ? "RankingEventEndedMessage" : "Ranking_Empty";
    EmptyListText->SetTerm(RankingEventManager::HasListOf(EventKey()) ? none : "Ranking_LoadingFailure");
}

Ref<LeaderboardCell> LeaderboardPopUpView::GetCell(int index) { return index >= 0 && index < std::ssize(cells) ? cells[index] : nullptr; }

void LeaderboardPopUpView::EditProfileButtonOnClick() { PlayerSaveDataManager::instance->ShowEditProfilePopUp(); }

void LeaderboardPopUpView::ShowRankingRewardPopUp() { RankingEventManager::ShowRankingRewardPopUp(); }

void LeaderboardPopUpView::SwitchHeroRank(int heroID) {
    RankingEventManager::SwitchHeroRank(heroID);
    if (!namedKey.empty()) RequestList();  // no raid screen reads it
}

void LeaderboardPopUpView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CellContainer, cellTemplates, EmptyListObject, EmptyListText, LoadingObject, SelfLeaderboardCell, heroRankButtonCovers);
    CALLS(ForceReloadLeaderboard, EditProfileButtonOnClick, ShowRankingRewardPopUp, SwitchHeroRank);
}

}  // namespace game
