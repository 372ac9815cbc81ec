#include "engine/text/Texts.h"
#include "game/cloud/Account.h"
#include "game/data/equipment/Equipment.h"
#include "game/events/leaderboards/RankingEventManager.h"

using namespace game;

namespace {

using Board = RankingEventManager;
using enum RankingEvent::EventType;

struct Leaderboard : testing::Test {
    StartedGame game;
    std::shared_ptr<RaidBossEvent> raid = std::make_shared<RaidBossEvent>();
    std::string me;

    Leaderboard() {
        game.StartNewPlayer();
        me = FirebaseLoginManager::userID;
        raid->EventKey = "E";
        Board::ShowRankingOf(raid, /*heroID=*/1);
    }
    // Answers whether it was a new best.
    static bool Upload(std::int64_t score, RankingEvent::EventType type = RaidBoss, const std::string& key = "E") {
        std::optional<bool> isBest;
        Board::UploadRecord(score, type, key, [&](bool answer) { isBest = answer; }, 0);
        World::RunUntil([&] { return isBest.has_value(); }, 10);
        return isBest.value();
    }
    std::string Stored(const std::string& path) const { return OperatorRead("Leaderboard/Live/E/Record/0/" + me + "/" + path).Json(); }
    std::string LastRuns(int hero) const {
        std::string scores;
        for (int i = 0; i < 4; ++i) scores += Stored(Format("PreviousRecords/{0}/{1}/score", hero, i)) + " ";
        return scores;
    }
    std::vector<Board::ScoreData> List() const {
        std::vector<Board::ScoreData> list;
        Board::GetLeaderboardList([&](const auto&, const auto& answer) { list = answer; });
        World::Run(1);
        return list;
    }
    std::string Buy(int levels) const {
        const auto error = std::make_shared<std::string>("no answer");
        Board::UnlockBattlePassLevel(raid, levels, /*gems=*/levels, [error](const std::string& answer) { *error = answer; });
        World::Run(1);
        return *error;
    }
};

TEST_F(Leaderboard, KeepsEachHerosBestAndLastThreeRuns) {
    EXPECT_TRUE(Upload(81));
    EXPECT_FALSE(Upload(81));
    EXPECT_FALSE(Upload(16));
    Save().h_leader = 2;
    EXPECT_TRUE(Upload(1));
    Save().h_leader = 1;
    Board::ClearAllCached();
    Board::GetPreviousRecords("E", 2);  // the player looks at another hero's ranking
    World::Run(1);
    EXPECT_TRUE(Upload(256));

    EXPECT_EQ(Stored("totalRewardScore"), "13");
    EXPECT_EQ(LastRuns(1), "81 16 256 null ");
    EXPECT_EQ(LastRuns(2), "1 null null null ");
    EXPECT_EQ(Stored("BestRecords/1/equipments/7/dataTreeID"), "-1");
    EXPECT_EQ(OperatorRead("Leaderboard/Live/E/ScoreList/0/1/" + me + "/score").Json(), "256");
    EXPECT_EQ(OperatorRead("Leaderboard/Live/E/ScoreList/0/2/" + me + "/score").Json(), "1");
}

TEST_F(Leaderboard, AFightTimeIsBetterWhenShorter) {
    for (const auto& [time, isBest] : {std::pair(31000, true), {30000, true}, {32000, false}})
        EXPECT_EQ(Upload(time, RaidBoss, "BossFightRecord/Stage/Boss"), isBest);
}

TEST_F(Leaderboard, OnlyWhoHasScoredHasAnEntryToRename) {
    const auto entry = [&] {
        Board::UploadEditedName("E", 0);
        World::Run(1);
        return OperatorRead("Leaderboard/Live/E/ScoreList/0/" + me);
    };
    Board::currRankHeroID = 0;
    EXPECT_FALSE(Upload(0, MiniGame));
    EXPECT_FALSE(entry().Exists());
    EXPECT_TRUE(Upload(7, MiniGame));
    Save().pl_playerName = "Pim";
    EXPECT_EQ(entry().Child("userName").Text(), "Pim");
}

TEST_F(Leaderboard, AFailedRequestNeitherWipesNorGives) {
    EXPECT_EQ(Buy(2), "");
    Upload(81);
    Board::ClearAllCached();
    services::Conditions::FailNext(services::Answer::TimedOut(), "Read Leaderboard");
    EXPECT_FALSE(Upload(16));
    EXPECT_EQ(Stored("totalRewardScore"), "205");
    Board::ClearAllCached();
    services::Conditions::FailNext(services::Answer::TimedOut(), "Read Leaderboard");
    EXPECT_NE(Buy(1), "");
    EXPECT_EQ(Stored("totalRewardScore"), "205");

    // What is paid for comes all the same, and once.
    for (const bool isStored : {false, true}) {
        services::Conditions::FailNext(services::Answer::TimedOut(), "Update Leaderboard", isStored);
        EXPECT_EQ(Buy(5), "no answer");
        World::Run(5);
    }
    EXPECT_EQ(Stored("totalRewardScore"), "1205");
    EXPECT_EQ(Save().iap_gem, -12);
    Upload(1);
    EXPECT_EQ(Stored("totalRewardScore"), "1206");

    OperatorWrite("Leaderboard/Live/E/Record/0/" + me + "/bestRecord", R"("a slip")");
    Upload(1);
    EXPECT_EQ(Stored("totalRewardScore"), "1207");
}

TEST_F(Leaderboard, BoughtLevelsFollowTheSaveThatGoesOn) {
    const auto total = [&] {
        int read = 0;
        Board::ClearAllCached();
        Board::GetMyRecord(
            "E", RaidBoss, [&](const auto&, const Board::Record& record) { read = record->totalRewardScore; }, /*forceRefresh=*/false);
        World::Run(1);
        return read;
    };
    Upload(81);
    const std::shared_ptr<PlayerSaveData> unpaid = std::make_shared<PlayerSaveData>(Save());
    Buy(2);
    EXPECT_EQ(total(), 203);
    const std::shared_ptr<PlayerSaveData> paid = std::exchange(PlayerSaveDataManager::data, unpaid);  // another device's copy is chosen
    EXPECT_EQ(total(), 3);
    Upload(1);
    EXPECT_EQ(Stored("totalRewardScore"), "4");
    PlayerSaveDataManager::data = paid;
    EXPECT_EQ(total(), 204);

    // An older game on another device writes the record, and then leaves levels in the outbox.
    OperatorWrite("Leaderboard/Live/E/Record/0/" + me + "/boughtScore", "null");
    OperatorWrite("Leaderboard/Live/E/Record/0/" + me + "/totalRewardScore", "204");
    EXPECT_EQ(total(), 204);
    Buy(1);
    EXPECT_EQ(Stored("totalRewardScore"), "304");
    Board::UploadScoreData("E", {{.name = 1, .points = 100, .gems = 1}}, [](const auto&) {});
    World::Run(1);
    EXPECT_EQ(Stored("totalRewardScore"), "404");

    const std::int64_t gems = Save().iap_gem;
    services::Conditions::FailNext(services::Answer::Failed(services::PERMISSION_DENIED, "it is over"), "Update Leaderboard");
    EXPECT_NE(Buy(3), "");
    EXPECT_EQ(Save().iap_gem, gems);
    EXPECT_EQ(total(), 404);
    Upload(1);
    EXPECT_EQ(Stored("totalRewardScore"), "405");
}

TEST_F(Leaderboard, ResultsOfALongTimeOfflineCountOnceWhenTheAnswerIsLost) {
    std::vector<Board::Result> results(40);
    for (std::size_t i = 0; i < results.size(); ++i) {
        results[i].name = static_cast<std::int64_t>(i) + 1;
        results[i].eventType = MiniGame;
        results[i].points = 1;
    }
    for (int attempt = 0; attempt < 2; ++attempt) {
        Board::UploadScoreData("E", results, {});
        World::Run(1);
        EXPECT_EQ(Stored("totalRewardScore"), "40");
    }
}

TEST_F(Leaderboard, AFailureIsNoEmptyAnswer) {
    std::string heard;
    const auto hear = [&](const services::Answer& answer, const auto&) { heard += answer ? "none " : "failed "; };
    for (const char* read : {"Read Leaderboard/Live/E/ScoreList", "Read Leaderboard/Live/E/Record", ""}) {
        if (*read) services::Conditions::FailNext(services::Answer::TimedOut(), read);
        Board::GetLeaderboardList(hear);
        World::Run(1);
        EXPECT_EQ(Board::HasListOf("E"), !*read);
    }
    EXPECT_EQ(heard, "failed failed none ");

    game.login->LogOut();
    World::Run(3);
    ASSERT_EQ(FirebaseLoginManager::userID, "");
    Board::GetMyRecord("E", RaidBoss, hear, /*forceRefresh=*/false);
    Board::UploadScoreData("E", {{}}, [&](const services::Answer& answer) { heard += answer ? "sent" : "waits"; });
    EXPECT_EQ(heard, "failed failed none failed waits");
}

TEST_F(Leaderboard, ListsTheBestFiftyAndFindsThePlayerBeyond) {
    const std::string list = "Leaderboard/Live/E/ScoreList/0/1/";
    for (int i = 0; i < 120; ++i)
        OperatorWrite(Format("{0}rival{1}", list, i), ToJson(Board::ScoreData{.score = 2000 - i / 2 * 10, .dateTime_ms = 999 - i}).c_str());
    OperatorWrite(list + "idle", R"({"score": 0})");
    OperatorWrite(list + "broken", R"({"score": "lots", "userName": [1]})");
    OperatorWrite(list + "bare", "3");
    OperatorWrite(list + "rival1/userID", ToJson(me).c_str());
    Upload(1650);  // as two others did before

    const std::vector<Board::ScoreData> shown = List();
    ASSERT_EQ(shown.size(), 50u);
    EXPECT_EQ(shown[0].userID + shown[1].userID, "rival1rival0");
    EXPECT_EQ(Board::myRanking, 72);
    EXPECT_EQ(Board::myScoreData->score, 1650);
}

TEST_F(Leaderboard, KeepsNoAnswerForAnotherEventHeroOrAccount) {
    Upload(81);
    EXPECT_EQ(List().size(), 1u);
    EXPECT_EQ(Board::myRanking, 0);
    const auto other = std::make_shared<RaidBossEvent>();
    other->EventKey = "F";
    Board::GetLeaderboardList([](const auto&, const auto&) {});
    Board::ShowRankingOf(other, /*heroID=*/1);
    World::Run(1);
    EXPECT_FALSE(Board::HasListOf("E"));
    EXPECT_EQ(Board::myRanking, -1);
    Board::ShowRankingOf(raid, /*heroID=*/1);
    EXPECT_EQ(List().size(), 1u);
    EXPECT_TRUE(Board::HasListOf("E"));

    Board::GetLeaderboardList([](const auto&, const auto&) {});
    Board::currRankHeroID = 2;
    World::Run(1);
    EXPECT_FALSE(Board::HasListOf("E"));

    Board::GetMyRecord("E", RaidBoss, [](const auto&, const auto&) {}, /*forceRefresh=*/true);
    Board::ClearAllCached();
    World::Run(1);
    EXPECT_TRUE(Board::myRecords.empty());
}

}  // namespace
