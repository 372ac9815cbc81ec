#include "services/Ask.h"

#include "engine/text/SteadyClock.h"

using namespace engine;

namespace {

const std::string EVENTS = "GameSetting/Live/2025-09_ZazIderiRuvoravo/Event";

// The keys of those that hold the word, on the server's day of that number.
std::string RunningOn(int day, const char* word) {
    const DateTime now = DateTime(2026, 3, 4).AddDays(day);
    DateTime::SetClock(now);
    std::string running;
    for (const services::Snapshot& event : Read(EVENTS).Children()) {
        const std::string key = event.Child("EventKey").Text();
        const auto end = DateTime::Parse(event.Child(event.Child("ViewResultEndDate").Exists() ? "ViewResultEndDate" : "EndDate").Text());
        if (key.find(word) != key.npos && DateTime::Parse(event.Child("StartDate").Text()) <= now && now < end) running += key + " ";
    }
    return running;
}

// Who plays alone has a server of his own that nobody runs.
TEST(Seasons, BeginByThemselvesAndWriteOverNothing) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    SignInAnonymously();
    OperatorWrite(EVENTS + "/Event_Harvest/EndDate", R"("2026-03-20T00:00:00")");
    OperatorWrite(EVENTS + "/MiniGame", "null");
    struct Case {
        int day;  // the clock may be wrong for a while
        const char *raids, *markets;
    };
    for (const Case& each : {Case{48, "RaidBossTestEvent ", "Event_Market "},
                             {49, "", "Event_Market Event_Market "},
                             {55, "RaidBossTestEvent_2 ", "Event_Market Event_Market "},
                             {400, "RaidBossTestEvent_9 ", "Event_Market "},
                             {-40, "RaidBossTestEvent_0 ", "Event_Market "},
                             {10, "RaidBossTestEvent ", "Event_Market "}}) {
        EXPECT_EQ(RunningOn(each.day, "RaidBoss"), each.raids) << "day " << each.day;
        EXPECT_EQ(RunningOn(each.day, "Market"), each.markets) << "day " << each.day;
    }
    EXPECT_EQ(Read(EVENTS + "/Event_Harvest/EndDate").Text(), "2026-03-20T00:00:00");
    EXPECT_EQ(RunningOn(10, "Spider"), "");

    OperatorWrite("Seasons", "null");  // as on a server of an older version
    EXPECT_EQ(RunningOn(205, "RaidBoss"), "RaidBossTestEvent_3 ");
    DateTime::SetClock({});
}

TEST(Seasons, AnOlderServerGetsWhatEveryoneHasByNow) {
    SignInAnonymously();
    OperatorWrite("GameSetting/hero", R"("none")");
    OperatorWrite("GameSetting/equip", "null");
    DateTime::SetClock(DateTime::UtcNow().AddDays(1));
    EXPECT_EQ(Read("GameSetting/hero").Text() + " " + Read("GameSetting/equip").Text(), "none equip_1");
}

// A player who sets his clock ahead gets nothing earlier. A server's machine may begin with a wrong one, which is set right later.
TEST(Seasons, FollowTheDevicesClockOnlyWhereNobodyPlays) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    for (const bool isInGame : {true, false}) {
        services::Server::SetFolder("", /*isOwn=*/false, isInGame);
        const std::int64_t before = services::Server::Get().Now();
        SteadyClock::deviceError = TimeSpan::FromDays(1);
        EXPECT_EQ(services::Server::Get().Now() == before, isInGame);
        DateTime::SetClock(DateTime(2026, 3, 4));
    }
    DateTime::SetClock({});
}

TEST(Seasons, EachBringsTheNextGuest) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    SignInAnonymously();
    std::string guests;
    for (const char* gift : {"Guest", "Guest_2", "Guest_3", "Guest_4", "Guest_5"}) {
        guests += Read(std::string("RedeemCode/Public/") + gift + "/MinionCards").Children().at(0).Key() + " ";
        DateTime::SetClock(DateTime::UtcNow().AddDays(49));
    }
    EXPECT_EQ(guests, "47 97 58 57 47 ");
    DateTime::SetClock({});
}

TEST(Seasons, OneThatFindsNoRoomStopsNoReadAndBeginsLater) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    SignInAnonymously();
    services::Server::Get().sql.Do("PRAGMA max_page_count = 1");  // as on a full disk
    EXPECT_EQ(RunningOn(60, "RaidBoss"), "");
    services::Server::Get().sql.Do("PRAGMA max_page_count = 100000");
    World::Run(600);
    EXPECT_EQ(RunningOn(60, "RaidBoss"), "RaidBossTestEvent_2 ");
    DateTime::SetClock({});
}

}  // namespace
