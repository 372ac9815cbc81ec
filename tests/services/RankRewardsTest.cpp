#include "services/Ask.h"

#include "engine/text/DateTime.h"

using namespace engine;

namespace {

// What has been sent by that day of the season: player, gift, gems.
std::string GiftsOn(int day) {
    DateTime::SetClock(DateTime(2026, 3, 4).AddDays(day));
    Read("NoticeVersion");  // the server does its day's work before anything is read
    std::string gifts;
    for (const services::Snapshot& player : OperatorRead("RedeemCode").Children())
        for (const services::Snapshot& gift : player.Children())
            if (gift.Key().starts_with("Self-")) gifts += player.Key() + " " + gift.Key().substr(5) + " " + gift.Child("Gem").Text() + ", ";
    return gifts;
}

// A raid's ranking has a list for each hero; a player's record may hold anything.
TEST(RankRewards, ComeOnceForEachPlayerWhenTheEventHasEnded) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    SignInAnonymously();
    const std::string raid = "Leaderboard/Live/RaidBossTestEvent/ScoreList/";
    OperatorWrite(raid + "0", R"({
        "1": {"ann": {"score": 900}, "ben": {"score": 800}, "cem": {"score": 700}},
        "4": {"cem": {"score": 5}, "dan": "?", "eve": {"score": "9"}, "fay": [1]},
        "ann": {"Public": {"score": 1}}})");
    OperatorWrite(raid + "7", R"({"1": {"gil": {"score": 3, "dateTime_ms": 2}, "hal": {"score": 3, "dateTime_ms": 1}}, "2": 5})");
    EXPECT_EQ(GiftsOn(41), "");
    const std::string first = "ann RaidBossTestEvent 450, ben RaidBossTestEvent 400, cem RaidBossTestEvent 450, ";
    const std::string all = first + "gil RaidBossTestEvent 400, hal RaidBossTestEvent 450, ";
    EXPECT_EQ(GiftsOn(42), all);
    OperatorWrite("RedeemCode/ann", "null");  // taken, and thrown away
    EXPECT_EQ(GiftsOn(43), all.substr(all.find("ben")));
    OperatorWrite(raid + "0/1/ida", R"({"score": 850})");  // played in time, and sent late
    EXPECT_EQ(GiftsOn(44), all.substr(all.find("ben")) + "ida RaidBossTestEvent 400, ");
    DateTime::SetClock({});
}

TEST(RankRewards, AClockThatIsAheadDecidesNothing) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    SignInAnonymously();
    const std::string list = "Leaderboard/Live/SpiderMiniGameTestEvent/ScoreList/0";
    OperatorWrite(list, R"({"ann": {"score": 1}})");
    EXPECT_EQ(GiftsOn(42), "ann SpiderMiniGameTestEvent 450, ");
    EXPECT_EQ(OperatorRead("RedeemCode/ann/Self-SpiderMiniGameTestEvent/StartDate").Text(), "2026-04-15T00:00:00");
    OperatorWrite(list, R"({"ann": {"score": 2}, "ben": {"score": 3}})");
    EXPECT_EQ(GiftsOn(10), "ann SpiderMiniGameTestEvent 450, ");
    EXPECT_EQ(GiftsOn(42), "ann SpiderMiniGameTestEvent 400, ben SpiderMiniGameTestEvent 450, ");
    EXPECT_EQ(GiftsOn(300), GiftsOn(43));
    OperatorWrite("RedeemCode", "null");  // taken, and thrown away
    EXPECT_EQ(GiftsOn(44), "");
    DateTime::SetClock({});
}

}  // namespace
