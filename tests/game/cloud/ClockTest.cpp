#include "engine/text/SteadyClock.h"
#include "game/LoggedErrors.h"
#include "game/Managers.h"
#include "game/cloud/Account.h"

using namespace game;
using services::Answer;
using services::Conditions;
using services::Device;

namespace {

TEST(GameClock, FollowsTheServer) {
    Managers managers;
    EXPECT_EQ(FirebaseUtility::GetDateTimeString(), "1970-01-01 00:00:00");
    DateTime::SetClock(DateTime(2025, 9, 1, 12));
    Conditions::serverAhead = 90;
    std::vector<float> progress;
    int done = 0;
    FirebaseUtility::SetDateTime([&] { ++done; }, [&](float percent) { progress.push_back(percent); });
    EXPECT_EQ(done, 0);
    World::Run(0.5);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(progress, (std::vector<float>{14.5f, 14.8f, 14.9f, 15.1f}));
    EXPECT_NEAR(FirebaseUtility::serverAdditionSecond, 90, 0.1);
    DateTime::SetClock(DateTime(2025, 9, 1, 13));
    SteadyClock::deviceError = TimeSpan::FromDays(365);  // by the player: what has ended by then is lost otherwise
    EXPECT_EQ(FirebaseUtility::GetDateTime().Date(), DateTime(2025, 9, 1));
    EXPECT_EQ(FirebaseUtility::GetDateTime().Hour(), 13);

    bool isOnline = true;
    Device::hasNetwork = false;
    FirebaseUtility::HasInternet([&](bool is) { isOnline = is; });
    World::Run(0.2);
    EXPECT_FALSE(isOnline);
    EXPECT_EQ(FirebaseUtility::GetDateTime(), DateTime());
    Device::hasNetwork = true;
    FirebaseUtility::SetDateTime([&] { ++done; });
    World::Run(0.2);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(FirebaseUtility::GetDateTime().Year(), 2025);
}

TEST(GameClock, TriesAgainAfterALateAnswer) {
    Managers managers;
    int done = 0;
    Conditions::FailNext(Answer::TimedOut(), "GetServerTimestamp");
    Conditions::FailNext(Answer::TimedOut(), "Read HideCharacters");
    FirebaseUtility::SetDateTime([&] { ++done; });
    World::Run(1);
    EXPECT_EQ(done, 1);
    Conditions::FailNext(Answer::TimedOut(), "CheckServerStatus");  // the start waits for the player's retry
    FirebaseUtility::SetDateTime([&] { ++done; });
    World::Run(1);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(FirebaseUtility::GetDateTime(), DateTime());
}

TEST(GameClock, GoesOnWithNobodyHiddenWhenTheListCantBeRead) {
    Managers managers;
    int done = 0;
    Conditions::FailNext(Answer::Failed(services::INTERNAL, "lost"), "Read HideCharacters");
    FirebaseUtility::SetDateTime([&] { ++done; });
    World::Run(1);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(FirebaseUtility::GetDateTime().Year(), 2025);
}

TEST(ErrorReport, TellsWhereAndWhat) {
    Device::version = "11.01";
    FirebaseUtility::serverAdditionSecond = 0;
    DateTime::SetClock(DateTime(2026, 12, 18, 10, 51, 55));
    const LoggedErrors errors;
    FirebaseUtility::ErrorFunctionTryCatch(
        [] {
            try {
                throw std::runtime_error("inner");
            } catch (...) {
                std::throw_with_nested(std::runtime_error("boom"));
            }
        },
        "LoadAllData");
    FirebaseUtility::ErrorFunctionTryCatch({}, "Nothing");
    FirebaseUtility::ErrorFunctionTryCatch([] {}, "Fine");
    ASSERT_EQ(errors.lines.size(), 2u);
    EXPECT_EQ(errors.lines[0], "LoadAllData found error: boom: inner");

    World::Frame();
    const services::Snapshot report = OperatorRead("ErrorReport");
    EXPECT_EQ(report.Child("11-01-Android/NoLogin").Children().at(0).Key(), "12-18-2026 10:51:55");
}

TEST(GameClock, HidesCharactersUntilTheirDay) {
    Managers managers;
    DateTime::SetClock(DateTime(2025, 9, 1));
    OperatorWrite(
        "HideCharacters",
        R"({"a":{"isHero":true,"ID":3,"UnhideWhen":"2025-10-01T00:00:00"},"b":{"isHero":false,"ID":7,"UnhideWhen":"2025-10-01T00:00:00"},
        "broken":{"isHero":false,"ID":"x"},"c":{"isHero":false,"ID":8,"UnhideWhen":"2025-09-01T00:00:00"}})");
    PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
    Save().h_leader = 3;
    Save().p_usingMinion = {7, 8, 7};
    int done = 0;
    FirebaseUtility::SetDateTime([&] { ++done; });
    World::Run(0.5);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(FirebaseUtility::hideHeroes, std::vector<int>{3});
    EXPECT_EQ(FirebaseUtility::hideMinions, std::vector<int>{7});
    EXPECT_EQ(Save().h_leader, 1);
    EXPECT_EQ(Save().p_usingMinion, (std::array<int, 3>{PlayerSaveData::EMPTY_MINION, 8, 7}));
}

}  // namespace
