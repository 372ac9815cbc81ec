#include "game/events/records/RankingEvent.h"

#include "engine/content/Content.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/pass/PlayerScoreRewardViewController.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

void RankingRewardData::Describe(Fields& f) { FIELDS(RankUpperBound, RankLowerBound, RewardContents); }

// --- Both kinds ---

int RankingEvent::ScoreCalculate(float rawData, EventType eventType, int levelDifficulty) {
    if (eventType == EventType::MiniGame) return RoundToInt(rawData);
    const int score = RoundToInt(std::ceil(std::pow(std::max(rawData, 0.f), 1 / RaidBossEvent::SCORE_CALCULATE_POWER_INDEX)));
    return RaidBossEvent::IsAtScoreLimit(score, levelDifficulty) ? RaidBossEvent::ScoreLimit.at(levelDifficulty) : score;
}

bool RankingEvent::IsEventStopParticipating() const { return FirebaseUtility::GetDateTime() >= EndDate; }

void RankingEvent::InitPersonalReward(std::function<void()> done) {
    if (PersonalReward) return done ? done() : void();
    const auto keep = [event = shared_from_this(), done = std::move(done)](const ContentHandle& loaded) {
        if (!loaded.Failed()) event->PersonalReward = loaded.Get<RankingEventRewardScriptableObject>();
        if (done) done();
    };
    Content::Load<RankingEventRewardScriptableObject>(PersonalRewardAddressableKey, nullptr, keep);
}

int RankingEvent::RowCount() const { return PersonalReward ? PersonalReward->GetLevelCount() : 0; }

void RankingEvent::ShowPersonalRewardView(bool toLeaderBoard) {
    OpenPopUp<PlayerScoreRewardViewController>(
        "RaidBossRankingRewardPopUp", ReferenceAssets::instance,
        [event = shared_from_this(), toLeaderBoard](PlayerScoreRewardViewController& view) { view.Init(event, toLeaderBoard); });
}

bool RankingEvent::IsTrackOpen(int track) const {
    constexpr std::array PRODUCTS{ProductKey::BattlePassA, ProductKey::BattlePassB};
    if (track == 0) return true;
    return track <= std::ssize(PRODUCTS) && PlayerSaveDataManager::instance->CheckBundleReachBoughtLimit(PRODUCTS.at(track - 1), EventKey);
}

bool RankingEvent::IsClaimed(int row, int track) const {
    const std::vector<int> claims = Save().rbb_redeemRecords.Get(EventKey);
    return row < std::ssize(claims) && (claims.at(row) & (1 << track)) != 0;
}

void RankingEvent::MarkClaimed(int row, int track) {
    std::vector<int>& claims = Save().rbb_redeemRecords[EventKey];
    if (std::ssize(claims) < RowCount()) claims.resize(RowCount());  // also when the table has grown since the first claim
    claims.at(row) |= 1 << track;
    SaveEntryChanged(Save().rbb_redeemRecords, EventKey);
}

void RankingEvent::GetPersonalRedeemableRewardCount(std::function<void(int)> cb, int) {
    if (!PersonalReward) return cb(0);
    const auto count = [event = shared_from_this(), cb = std::move(cb)](const auto&, const RankingEventManager::Record& record) {
        const int total = record ? record->totalRewardScore : 0;
        cb(total == 0 ? 0 : event->RedeemableRewardCount(event->GetPassLevel(total)));
    };
    RankingEventManager::GetMyRecord(EventKey, GetRankingEventType(), count, /*forceRefresh=*/false);
}

int RankingEvent::GetPersonalRedeemableRewardCountForRow(int index) const { return IsClaimed(index, 0) ? 0 : 1; }

int RankingEvent::RedeemableRewardCount(int rows) const {
    int count = 0;
    for (int row = 0; row < std::min(rows, RowCount()); ++row) count += GetPersonalRedeemableRewardCountForRow(row);
    return count;
}

void RankingEvent::Describe(Fields& f) {
    LimitEventBase::Describe(f);
    FIELDS(ViewResultEndDate, PersonalRewardAddressableKey, RankingRewardDatas);
}

// --- The raid ---

float RaidBossEvent::GetRequiredDamage(int score) { return std::pow(static_cast<float>(score), SCORE_CALCULATE_POWER_INDEX); }

bool RaidBossEvent::IsAtScoreLimit(int score, int difficulty) {
    return difficulty >= 0 && difficulty < std::ssize(ScoreLimit) && score >= ScoreLimit.at(difficulty);
}

std::shared_ptr<RaidBossRewardScriptableObject> RaidBossEvent::GetRewardData() const {
    return std::dynamic_pointer_cast<RaidBossRewardScriptableObject>(PersonalReward);
}

void RaidBossEvent::GetPersonalRedeemableRewardCount(std::function<void(int)> cb, int level) { cb(RedeemableRewardCount(level)); }

int RaidBossEvent::GetPersonalRedeemableRewardCountForRow(int index) const {
    const auto table = GetRewardData();
    int count = 0;
    for (int track = 0; table && track < std::ssize(table->Passes); ++track)
        if (table->RewardAt(index, track) && IsTrackOpen(track) && !IsClaimed(index, track)) ++count;
    return count;
}

void RaidBossEvent::Describe(Fields& f) {
    RankingEvent::Describe(f);
    FIELDS(LevelInfoKey, BossID);
}

// --- The mini-game ---

const std::vector<MiniGameReward>& MiniGameRankingEvent::Rows() const {
    static const std::vector<MiniGameReward> none;
    const auto* table = dynamic_cast<const MiniGameRewardScriptableObject*>(PersonalReward.get());
    return table ? table->Rewards : none;
}

int MiniGameRankingEvent::GetPassLevel(int score) const {
    const auto next = std::ranges::find_if(Rows(), [score](const MiniGameReward& row) { return row.RequireScore > score; });
    return static_cast<int>(next - Rows().begin());
}

int MiniGameRankingEvent::GetProgressBarBaseValue() const { return Rows().empty() ? 1 : Rows().back().RequireScore; }

int MiniGameRankingEvent::UnlockPassLevelUpdatedScore(int currScore, int unlockCount) const {
    const int row = std::min<int>(GetPassLevel(currScore) + unlockCount, std::ssize(Rows())) - 1;
    return row < 0 ? currScore : std::max(currScore, Rows().at(row).RequireScore);
}

}  // namespace game
