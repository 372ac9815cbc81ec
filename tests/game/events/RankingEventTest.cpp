#include "game/events/records/RankingEvent.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/Managers.h"
#include "game/data/rewards/BundleContent.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/RankingEventRewardScriptableObject.h"

using namespace game;

namespace {

template <class Event, class Table> std::shared_ptr<Event> WithPass(const char* json) {
    auto event = std::make_shared<Event>();
    const auto table = std::make_shared<Table>();
    FromJson(json, *table);
    event->EventKey = "E";
    event->PersonalReward = table;
    return event;
}

int Waiting(RankingEvent& event, int level) {
    int count = -1;
    event.GetPersonalRedeemableRewardCount([&](int answer) { count = answer; }, level);
    return count;
}

TEST(RankingEvent, ScoresAResult) {
    using enum RankingEvent::EventType;
    const struct {
        RankingEvent::EventType type;
        float raw;
        int difficulty, score;
    } cases[] = {{RaidBoss, 0, 0, 0},       {RaidBoss, 1, 0, 1},     {RaidBoss, 16, 0, 2},    {RaidBoss, 17, 0, 3},
                 {RaidBoss, 707281, 0, 29}, {RaidBoss, 1e6f, 0, 30}, {RaidBoss, 1e6f, 1, 32}, {RaidBoss, 1e9f, 2, 120},
                 {RaidBoss, 1e9f, -1, 178}, {MiniGame, 2.5f, 0, 2},  {MiniGame, 3.5f, 0, 4},  {MiniGame, 500, 0, 500}};
    for (const auto& [type, raw, difficulty, score] : cases) EXPECT_EQ(RankingEvent::ScoreCalculate(raw, type, difficulty), score) << raw;
}

TEST(RankingEvent, ARaidCountsWhatWaitsInItsOpenTracks) {
    Managers managers;
    const auto raid = WithPass<RaidBossEvent, RaidBossRewardScriptableObject>(
        R"({"Passes": [{"Rewards": [{}, {}]}, {"Rewards": [{}, {}]}, {"Rewards": [{}]}]})");
    EXPECT_EQ(Waiting(*raid, 1), 1);
    PlayerSaveDataManager::instance->SetBundleBought(ProductKey::BattlePassA, "E");
    PlayerSaveDataManager::instance->SetBundleBought(ProductKey::BattlePassB, "Another");
    EXPECT_EQ(Waiting(*raid, 1), 2);
    PlayerSaveDataManager::instance->SetBundleBought(ProductKey::BattlePassB, "E");
    EXPECT_EQ(Waiting(*raid, 9), 5) << "the short track has nothing in its second row";

    raid->MarkClaimed(0, 0);
    raid->MarkClaimed(0, 2);
    EXPECT_EQ(Save().rbb_redeemRecords.Get("E"), (std::vector{5, 0}));
    EXPECT_EQ(Waiting(*raid, 1), 1);
}

TEST(RankingEvent, TheMiniGamesRowsNameTheirTotals) {
    Managers managers;
    const auto game = WithPass<MiniGameRankingEvent, MiniGameRewardScriptableObject>(
        R"({"Rewards": [{"RequireScore": 100}, {"RequireScore": 300}, {"RequireScore": 600}]})");
    for (const auto& [total, level] : {std::pair(0, 0), {100, 1}, {599, 2}, {600, 3}, {9000, 3}})
        EXPECT_EQ(game->GetPassLevel(total), level);
    EXPECT_EQ(game->UnlockPassLevelUpdatedScore(150, 1), 300);
    EXPECT_EQ(game->UnlockPassLevelUpdatedScore(150, 7), 600);

    auto record = std::make_shared<RankingEventManager::LeaderboardRecord>();
    record->totalRewardScore = 350;
    RankingEventManager::myRecords["E"] = record;
    game->MarkClaimed(1, 0);
    EXPECT_EQ(Waiting(*game, 0), 1);
}

TEST(RankingEvent, AddsUpATrack) {
    RaidBossBattlePassScriptableObject track;
    FromJson(R"({"Rewards": [
        {"contentType": "Coin", "firstValue": 5}, {"contentType": "Minion", "firstValue": 4, "secondValue": 9},
        {"contentType": "Equipment", "firstValue": 7, "secondValue": 1, "thirdValue": 0}, {"contentType": "Equipment", "firstValue": 8},
        {"contentType": "Gem", "firstValue": 100}, {"contentType": "Pose"}, {"contentType": "Equipment", "firstValue": 7, "secondValue": 2},
        {"contentType": "Equipment", "firstValue": 7, "secondValue": 1, "thirdValue": 3}, {"contentType": "Minion", "firstValue": 4},
        {"contentType": "Gem", "firstValue": 200}]})",
             track);
    std::string totals;
    for (const BundleContent& total : track.GetSortedTotalReward())
        totals += NameOf(total.contentType) + ToJson(std::array{total.firstValue, total.secondValue, total.thirdValue});
    EXPECT_EQ(totals, "Gem[300,0,1]Equipment[7,1,4]Equipment[7,2,1]Equipment[8,0,1]Minion[4,2,1]Coin[5,0,1]");
}

TEST(RankingEvent, ATableThatFailedToLoadIsAskedForAgain) {
    const auto raid = std::make_shared<RaidBossEvent>();
    const auto miniGame = std::make_shared<MiniGameRankingEvent>();
    raid->GenerateTestEventData();
    miniGame->GenerateTestEventData();
    Content::FailNext("RaidBossReward");
    for (const int rows : {0, 20}) {
        raid->InitPersonalReward();
        miniGame->InitPersonalReward();
        World::Run(0.1);
        EXPECT_EQ(raid->RowCount(), rows);
    }
    EXPECT_GT(miniGame->GetPassLevel(miniGame->GetProgressBarBaseValue()), 4);
}

TEST(LimitEvent, OpensItsBalanceOnce) {
    Managers managers;
    LimitEvent event;
    event.EventKey = "E";
    event.ActivateMPStore();
    Save().mp_eventMPRecords.at("E") = 40;
    Save().mp_eventPurchaseRecords.at("E")["Hat"] = 1;
    event.ActivateMPStore();
    EXPECT_EQ(ToJson(Save().mp_eventMPRecords) + ToJson(Save().mp_eventPurchaseRecords), R"({"E":40}{"E":{"Hat":1}})");
}

}  // namespace
