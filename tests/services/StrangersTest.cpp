// What a server on a machine of its own grants to whoever finds it.
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <set>
#include <thread>

#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "services/Accounts.h"
#include "services/Answer.h"
#include "services/Secrets.h"
#include "services/server/Server.h"

using namespace engine;
using namespace services;

namespace {

class Strangers : public testing::Test {
protected:
    ~Strangers() override { DateTime::SetClock({}); }

    int Ask(const std::string& request, Value arguments = {}) {  // the code when it is refused
        try {
            answer = Serve(*server, asker, request, arguments);
            return OK;
        } catch (const Refused& refused) {
            return refused.code;
        }
    }
    int Write(const std::string& path, Value value) { return Ask("Write", Value::Members{{"path", path}, {"value", std::move(value)}}); }
    std::string NewPlayer() {
        asker.session.clear();
        EXPECT_EQ(Ask("SignInAnonymously"), OK);
        asker.session = answer["session"].Text();
        return answer["account"]["id"].Text();
    }
    // How often it is answered before it is refused.
    int Times(const std::string& request, const std::function<Value(int)>& arguments, int most) {
        int times = 0;
        while (times < most && Ask(request, arguments(times)) == OK) ++times;
        return times;
    }

    const std::unique_ptr<Server> server = Server::Open("");
    Asker asker{.device = "device", .origin = "203.0.113.7"};
    Value answer;
};

TEST_F(Strangers, FillNoDisk) {
    DateTime::SetClock(DateTime(2026, 3, 4));
    const std::string log(60'000, 'x');
    const std::string me = NewPlayer();
    const auto logAt = [&](int i) { return Value::Members{{"path", "DebugLog/" + std::to_string(i) + "/" + me}, {"value", log}}; };
    const auto note = [&](int) { return Value::Members{{"name", "a"}, {"data", log}}; };
    const auto report = [&](int i) { return Value::Members{{"path", "ErrorReport/a/b/" + std::to_string(i)}, {"value", log}}; };
    const auto picture = [&](int) { return Value::Members{{"path", "UserIcons/" + me + ".jpg"}, {"bytes", log}}; };
    const int logs = Times("Write", logAt, 1000);
    EXPECT_GT(logs, 300) << "a day's play of many who share an address";
    EXPECT_LT(logs, 600);
    EXPECT_EQ(Write("DebugLog/0/" + me, "shorter"), OK);
    EXPECT_LT(Times("Note", note, 100), 3);
    EXPECT_LT(Times("PutFile", picture, 100), 3);
    EXPECT_EQ(Write("DebugLog/0/" + me, "as long"), OK) << "who shares the address goes on playing";
    asker.session.clear();
    EXPECT_LT(Times("Write", report, 100), 3);

    asker.origin = "203.0.113.8";
    EXPECT_EQ(Times("Write", report, 30), 30) << "others have their own room";
    asker.origin.clear();
    EXPECT_EQ(Times("Write", [&](int i) { return report(1000 + i); }, 1000), 1000) << "the player's own machine";
    asker.origin = "203.0.113.7";
    DateTime::SetClock(DateTime(2026, 3, 5));
    EXPECT_EQ(Times("Note", note, 100), 100);
}

TEST_F(Strangers, KeepNobodyWaiting) {
    const std::string me = NewPlayer(), mine = "PersonalEvent/" + me;
    const auto save = [&](int) { return Value::Members{{"path", mine}, {"value", Value::Array(4000, 1)}}; };
    EXPECT_EQ(Times("Write", save, 100), 100) << "a school may have one address";
    Value::Members many;
    for (int i = 0; i < 5'000; ++i) many.emplace_back(std::to_string(i), Value());
    EXPECT_EQ(Ask("Update", Value::Members{{"path", mine}, {"values", many}}), RESOURCE_EXHAUSTED);
    EXPECT_EQ(Ask("Note", Value::Array(100'000, 1)), RESOURCE_EXHAUSTED);

    for (int i = 0; i < 150; ++i) EXPECT_EQ(Write(mine + "/" + std::to_string(i), std::string(60'000, 'x')), OK);
    EXPECT_EQ(Ask("Read", Value::Members{{"path", mine}}), RESOURCE_EXHAUSTED);
    EXPECT_EQ(Ask("Read", Value::Members{{"path", mine + "/7"}}), OK);

    asker.origin = "203.0.113.8";
    const auto ranking = [&](int i) {
        return Value::Members{{"path", "Leaderboard/Live/" + std::to_string(i) + "/Record/0/" + me}, {"value", 1}};
    };
    EXPECT_EQ(Times("Write", ranking, 10'000), 1000) << "who deletes his account looks into each";
    EXPECT_EQ(Ask("Write", ranking(7)), OK);
    asker.origin = "203.0.113.9";
    const std::string other = NewPlayer();
    const auto report = [&](int i) { return Value::Members{{"path", "DebugLog/" + std::to_string(i) + "/" + me + "/a"}, {"value", "a"}}; };
    EXPECT_EQ(Times("Write", report, 10'000), 1000) << "and has these";
    EXPECT_EQ(Write("DebugLog/a/" + me + "/a/" + other, "a"), PERMISSION_DENIED) << "nor more of these";
    EXPECT_EQ(Write("DebugLog/7/" + other, "a"), OK) << "his own";
}

TEST_F(Strangers, TakeFewPlacesInRankings) {
    const auto enter = [&](int) {  // a thousand lists
        const std::string me = NewPlayer();
        Value::Members scores;
        for (int i = 0; i < 1000; ++i) scores.emplace_back(std::to_string(i) + "/ScoreList/0/" + me + "/score", 1);
        return Value::Members{{"path", "Leaderboard/Live"}, {"values", scores}};
    };
    EXPECT_EQ(Times("Update", enter, 100), 20) << "each day begins with a look at all of them";
}

// It may be all that he could store, and is refused as often as he asks.
TEST_F(Strangers, LetNobodyReadWhatLiesBelowTheirReports) {
    const std::string me = NewPlayer();
    for (const auto& [path, value] : {std::pair<std::string, Value>("DebugLog/a/b/c", "a"), {"Analyticz/a/b", 1}}) {
        std::string unreadable = path;  // for whoever reads all there it is empty
        for (int i = 0; i < 50; ++i) unreadable += "/a";
        server->sql.Do("INSERT INTO node(path, value) VALUES(?1, 1)", unreadable);
        EXPECT_EQ(Write(path, value), PERMISSION_DENIED) << path;
    }
    EXPECT_EQ(Write("DeviceID/" + me + "/a", 1), PERMISSION_DENIED) << "whoever binds a device reads it";
}

// Names that an older server took from them, or that are too long only with the player's below.
TEST_F(Strangers, KeepNoAccountByLongNames) {
    const std::string me = NewPlayer(), older(2000, 'a');
    for (const std::string& path : {"DebugLog/" + older + "/" + me, "DebugLog/a/" + me + "/" + older, "ErrorReport/" + older + "/a/b"})
        server->sql.Do("INSERT INTO node(path, value) VALUES(?1, 1)", path);
    EXPECT_EQ(Write("DebugLog/" + std::string(985, 'a') + "/b/c", "a"), OK);
    const Value move = Value::Members{{"email", "ann@example.org"}, {"password", "secret1"}, {"document", Value::EmptyObject()}};
    EXPECT_EQ(Ask("MoveAccount", move), OK);
    EXPECT_EQ(Ask("Delete"), OK);
    EXPECT_FALSE(server->tree.HasValueBelow("DebugLog/" + older));
}

TEST_F(Strangers, MakeFewAccounts) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const auto none = [](int) { return Value(); };
    const auto social = [](int i) { return Value::Members{{"provider", "social"}, {"secret", "token" + std::to_string(i)}}; };
    const auto address = [](int i) { return Value::Members{{"email", std::to_string(i) + "@example.org"}, {"password", "secret1"}}; };
    EXPECT_EQ(Times("Create", address, 5), 5);
    EXPECT_EQ(Times("SignInAnonymously", none, 1000), 245);
    EXPECT_EQ(Times("SignIn", social, 1000), 0);
    asker.origin = "203.0.113.8";
    EXPECT_EQ(Times("SignInAnonymously", none, 1), 1);
    asker.origin = "203.0.113.7";
    DateTime::SetClock(DateTime(2026, 3, 5));
    EXPECT_EQ(Times("SignInAnonymously", none, 1), 1);
}

// With the account's session, but neither its password nor the game that runs on its device.
TEST_F(Strangers, WhoHaveACopyOfADataFolderTakeNoAccount) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const Value ann = Value::Members{{"provider", "password"}, {"email", "ann@example.org"}, {"secret", "secret1"}};
    const Value thief = Value::Members{{"provider", "social"}, {"secret", "the thief's"}};
    const Value move = Value::Members{{"email", "thief@example.org"}, {"password", "secret1"}, {"document", Value::EmptyObject()}};
    const std::string me = NewPlayer();
    asker.game = "running";
    EXPECT_EQ(Ask("Link", ann), OK);
    EXPECT_EQ(Write("DeviceID/" + me, "phone"), OK);
    for (const char* game : {"", "g", "ning", "another"}) {
        asker.game = game;
        EXPECT_EQ(Write("User/" + me, 1), PERMISSION_DENIED) << game;
    }
    asker.game = "running";
    EXPECT_EQ(Write("User/" + me, 1), OK);
    DateTime::SetClock(DateTime(2026, 3, 4, 13));
    EXPECT_EQ(Ask("Link", thief), RECENT_SIGN_IN_NEEDED);
    EXPECT_EQ(Ask("Unlink", Value::Members{{"provider", "password"}}), RECENT_SIGN_IN_NEEDED);
    EXPECT_EQ(Ask("MoveAccount", move), RECENT_SIGN_IN_NEEDED);

    EXPECT_EQ(Ask("Reauthenticate", ann), OK);
    asker.session = answer["session"].Text();
    EXPECT_EQ(Ask("MoveAccount", move), OK);
    asker.game.clear();
    EXPECT_EQ(Write("User/" + me, 1), PERMISSION_DENIED) << "it would come back to life";
}

TEST_F(Strangers, KnowNobodysTokenFromHisOwnMachine) {
    const Value social = Value::Members{{"provider", "social"}, {"secret", "follows from the computer"}};
    std::set<std::string> players;
    for (const char* origin : {"", "203.0.113.10", "203.0.113.11"}) {
        asker.origin = origin;
        EXPECT_EQ(Ask("SignIn", social), OK);
        players.insert(answer["account"]["id"].Text());
    }
    EXPECT_EQ(players.size(), 2u);
}

TEST_F(Strangers, GuessFewPasswordsAndAddresses) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const auto guess = [this](int i) {
        server->sql.Do("UPDATE account SET nextTry = 0");  // as if each were for another account
        return Value::Members{{"provider", "password"}, {"email", "ann@example.org"}, {"secret", "guess" + std::to_string(i)}};
    };
    const Value ann = Value::Members{{"email", "ann@example.org"}, {"password", "secret1"}};
    const Value right = Value::Members{{"provider", "password"}, {"email", "ann@example.org"}, {"secret", "secret1"}};
    EXPECT_EQ(Ask("Create", ann), OK);
    asker.session = answer["session"].Text();
    asker.device = "another";
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Ask("SignIn", guess(i)), WRONG_PASSWORD);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Ask("Create", ann), EMAIL_ALREADY_IN_USE);
    EXPECT_EQ(Times("CompareFacebookAccount", [](int) { return "ann@example.org"; }, 1000), 89);
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 100; ++i) EXPECT_EQ(Ask("SignIn", guess(i)), TOO_MANY_ATTEMPTS);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1)) << "no password is worked out";
    asker.origin = "203.0.113.8";
    EXPECT_EQ(Ask("SignIn", right), OK);
    asker.origin = "203.0.113.7";
    DateTime::SetClock(DateTime(2026, 3, 4, 13));
    EXPECT_EQ(Ask("SignIn", right), OK);
}

TEST_F(Strangers, GetMailsWhoseCodeWorksFromElsewhere) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const std::string folder = Files::DataFolder() + "/Tom's", sent = Files::DataFolder() + "/sent", outbox = folder + "/outbox";
    asker.origin = "203.0.113.9";
    Server::SetFolder(folder, /*isOwn=*/false);
    Files::Write(folder + "/mail.json", R"({"send": "cat >>')" + sent + R"('", "server": "https://example.org/#9f"})");
    EXPECT_EQ(Ask("Create", Value::Members{{"email", "ann@example.org"}, {"password", "secret1"}}), OK);
    asker.session = answer["session"].Text();
    EXPECT_EQ(Ask("ChangeEmail", Value::Members{{"email", "new@example.org\nBcc:all@example.org"}}), INVALID_EMAIL);
    EXPECT_EQ(Ask("ChangeEmail", Value::Members{{"email", "new@example.org"}}), OK);
    for (int i = 0; i < 500 && !std::filesystem::is_empty(outbox); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const std::string mail = Files::Read(sent), command = "./play --server 'https://example.org/#9f' --mail-code ";
    EXPECT_TRUE(mail.starts_with(
        "To: new@example.org\nSubject: =?UTF-8?B?Q29uZmlybSB5b3VyIGFkZHJlc3Mgwrcg6K+356Gu6K6k5L2g55qE6YKu566x?=\nMIME-Version: 1.0\n"))
        << mail;
    const std::size_t code = mail.find(command) + command.size();
    ASSERT_LT(code, mail.size()) << mail;
    EXPECT_EQ(Ask("UseMailCode", Value::Members{{"code", mail.substr(code, mail.find('\n', code) - code)}}), OK);
    EXPECT_EQ(Ask("Reload"), OK);
    EXPECT_EQ(answer["email"].Text(), "new@example.org");

    const auto forget = [](int) { return Value::Members{{"email", "nobody@example.org"}}; };
    EXPECT_EQ(Times("SendPasswordReset", forget, 100), 3) << "nobody's mailbox is flooded";
}

}  // namespace
