#include "game/tools/gifts/RankingRewardSceneManager.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/tools/gifts/RedeemUploadManager.h"
#include "game/tools/operator/Form.h"
#include "services/Services.h"

namespace game {

using services::Snapshot;

REGISTER(RankingRewardSceneManager);

namespace {
// Its lists have a level of heroes above the players.
bool IsRankedByHero(const Snapshot& event) {
    for (const char* tag : {"0", "1", "2"})
        if (const std::vector<Snapshot> entries = event.Child("ScoreList").Child(tag).Children(); !entries.empty())
            return ParseInt(entries.front().Key()).has_value();
    return false;
}
}  // namespace

void RankingRewardSceneManager::OnCreate() {
    instance = this;
    RankingEventManager::rewardTool = this;
    playersTag = RankingEventManager::PLAYER_TAG_INT;
}

void RankingRewardSceneManager::OnDestroy() { RankingEventManager::PLAYER_TAG_INT = playersTag; }

void RankingRewardSceneManager::ShowRankings() {
    ResultView->SetActive(true);
    RewardView->SetActive(false);
    if (EventKeyDropdown->options.empty()) RefreshLoadRankingList();
}

void RankingRewardSceneManager::ShowGift() {
    GiftTab->SetOn(true);
    RewardView->SetActive(true);
    ResultView->SetActive(false);
}

void RankingRewardSceneManager::RefreshLoadRankingList() {
    EventKeyDropdown->options = {"==== Loading ===="};
    EventKeyDropdown->SelectQuietly(0);
    StopRoutine(listing);
    listing = StartRoutine(List());
}

Routine RankingRewardSceneManager::List() {
    constexpr int DEEPEST = 10;
    co_await Seconds(1);
    const auto show = [this](const services::Answer& answer, const Snapshot& tree) {
        EventKeyDropdown->options = GetLeaderboardPathList(tree, "", DEEPEST);
        EventKeyDropdown->options.insert(EventKeyDropdown->options.begin(),
                                         answer ? "---- Select Ranking Event ----" : Form::Reason(answer));
        EventKeyDropdown->SelectQuietly(0);
    };
    services::Get().database->Read("Leaderboard/" + TreeName(), {this, show});
}

std::vector<std::string> RankingRewardSceneManager::GetLeaderboardPathList(const Snapshot& data, const std::string& path, int tryCount) {
    const std::string here = path + "/" + data.Key();
    if (data.Child("Record").Exists()) {
        if (IsRankedByHero(data)) EventKeysWithHeroID.push_back(here.substr(here.find('/', 1) + 1));
        return {here};
    }
    std::vector<std::string> found;
    if (tryCount <= 0) return found;
    for (const Snapshot& child : data.Children())
        std::ranges::move(GetLeaderboardPathList(child, here, tryCount - 1), std::back_inserter(found));
    return found;
}

void RankingRewardSceneManager::LoadButtonOnClick() {
    const std::string option = EventKeyDropdown->options.at(static_cast<std::size_t>(EventKeyDropdown->Selected())),
                      tree = "/" + TreeName() + "/";
    if (option.starts_with(tree)) SetUpEvent(option.substr(tree.size()));
}

void RankingRewardSceneManager::LoadKeyFromInputField() {
    const std::string& key = EventKeyInputField->text;
    if (key.empty()) return;
    if (!std::ranges::all_of(Split(key, '/'), &Form::IsKey)) return RedeemUploadManager::instance->ShowFailure("That is no ranking's key");
    EventKeysWithHeroID.push_back(key);
    SetUpEvent(key);
}

void RankingRewardSceneManager::SetUpEvent(const std::string& RankingKey) {
    const bool isByHero = std::ranges::count(EventKeysWithHeroID, RankingKey) > 0;
    RankingEventManager::ForgetList();
    RankingEventManager::PLAYER_TAG_INT = PlayerTarget;
    RankingEventManager::currRankHeroID = isByHero ? 1 : 0;
    currKey = RankingKey;
    HeroRankingPanel->SetActive(isByHero);
    leaderboardView->Init(RankingKey);
}

void RankingRewardSceneManager::RewardButtonOnClick() {
    RedeemUploadManager::instance->UserIdInput->text = "Rank@1-50";
    RedeemUploadManager::instance->OnUserIDInputChange();
    ShowGift();
}

std::vector<std::string> RankingRewardSceneManager::UsersRanked(const GiftTarget& target) const {
    const auto& list = RankingEventManager::cachedShortScoreList;
    if (currKey.empty() || !RankingEventManager::HasListOf(currKey)) throw Form::Mistake("Load a ranking first");
    if (target.lastRank > RankingEventManager::LEADERBOARD_MAX_DISPLAY_COUNT)
        throw Form::Mistake("Only the ranks that are shown can be rewarded");
    std::vector<std::string> users;
    for (int rank = target.firstRank; rank <= std::min<int>(target.lastRank, std::ssize(list)); ++rank)
        users.push_back(list[rank - 1].userID);
    return users;
}

void RankingRewardSceneManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PlayerTarget, IsLoadLiveVersion, ResultView, RewardView, leaderboardView, HeroRankingPanel, GiftTab, EventKeyDropdown,
           EventKeyInputField);
    CALLS(ShowRankings, ShowGift, RefreshLoadRankingList, LoadButtonOnClick, LoadKeyFromInputField, RewardButtonOnClick);
}

}  // namespace game
