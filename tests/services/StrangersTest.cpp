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
#include "services/server/Server.h"

using namespace engine;
using namespace services;

namespace {

class Strangers : public testing::Test {
protected:
    ~Strangers() override { DateTime::SetClock({}); }

    // The code when it is refused.
    int Ask(const std::string& request, Value arguments = {}) {
        try {
            answer = Serve(*server, asker, request, arguments);
            return OK;
        } catch (const Refused& refused) {
            return refused.code;
        }
    }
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
    const std::string me = NewPlayer(), save(500'000, 'x'), log(60'000, 'x');
    EXPECT_EQ(Ask("Write", Value::Members{{"path", "User/" + me}, {"value", save}}), OK);
    const auto logAt = [&](int i) { return Value::Members{{"path", "DebugLog/" + std::to_string(i) + "/" + me}, {"value", log}}; };
    const int logs = Times("Write", logAt, 1000);
    EXPECT_GT(logs, 5);
    EXPECT_LT(logs, 40);
    EXPECT_EQ(Ask("Write", Value::Members{{"path", "User/" + me}, {"value", "a smaller save"}}), OK);
    EXPECT_EQ(Ask("Write", logAt(logs)), OK);
    EXPECT_LT(Times("Note", [&](int) { return Value::Members{{"name", "a"}, {"data", log}}; }, 1000), 40);
    EXPECT_LT(Times("GetLatestID", [](int) { return Value(); }, 100'000), 30'000);
    EXPECT_LT(Times("SignIn", [](int) { return Value::Members{{"provider", "social"}, {"secret", "mine"}}; }, 1000), 200);

    DateTime::SetClock(DateTime(2026, 3, 9));
    EXPECT_GT(Times("Write", logAt, 1000), logs) << "who plays for long leaves more behind";
    asker.origin.clear();
    EXPECT_EQ(Times("Write", logAt, 100), 100) << "the player's own machine";
}

TEST_F(Strangers, MakeFewAccounts) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const auto none = [](int) { return Value(); };
    EXPECT_EQ(Times("SignInAnonymously", none, 1000), 10);
    const auto social = [](int i) { return Value::Members{{"provider", "social"}, {"secret", "token" + std::to_string(i)}}; };
    EXPECT_EQ(Times("SignIn", social, 1000), 0);
    asker.origin = "203.0.113.8";
    EXPECT_EQ(Times("SignInAnonymously", none, 1), 1);
    asker.origin = "203.0.113.7";
    DateTime::SetClock(DateTime(2026, 3, 4, 13));
    EXPECT_EQ(Times("SignInAnonymously", none, 1), 1);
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

TEST_F(Strangers, CostLittleByGuessing) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const auto signIn = [](const std::string& password) {
        return Value::Members{{"provider", "password"}, {"email", "ann@example.org"}, {"secret", password}};
    };
    EXPECT_EQ(Ask("Create", Value::Members{{"email", "ann@example.org"}, {"password", "secret1"}}), OK);
    asker.session = answer["session"].Text();
    EXPECT_EQ(Times("ChangePassword", [](int) { return Value::Members{{"password", "secret2"}}; }, 100), 9);
    DateTime::SetClock(DateTime(2026, 3, 4, 13));
    int guesses = 0;
    for (asker.device = "another"; Ask("SignIn", signIn("guess")) == WRONG_PASSWORD; ++guesses) {
        ASSERT_LT(guesses, 100);
        server->sql.Do("UPDATE account SET nextTry = 0");  // as if each were for another account
    }
    EXPECT_EQ(guesses, 10);
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 100; ++i) EXPECT_EQ(Ask("SignIn", signIn("secret2")), TOO_MANY_ATTEMPTS);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1)) << "no password is worked out";
    asker.origin = "203.0.113.8";
    EXPECT_EQ(Ask("SignIn", signIn("secret2")), OK);
    asker.origin = "203.0.113.7";
    DateTime::SetClock(DateTime(2026, 3, 4, 13, 5));
    EXPECT_EQ(Ask("SignIn", signIn("secret2")), OK);
}

TEST_F(Strangers, GetMailsWhoseCodeWorksFromElsewhere) {
    DateTime::SetClock(DateTime(2026, 3, 4, 12));
    const std::string folder = Files::DataFolder() + "/Tom's", sent = Files::DataFolder() + "/sent", outbox = folder + "/outbox";
    asker.origin = "203.0.113.9";
    Server::SetFolder(folder, /*isOwn=*/false);
    Files::Write(folder + "/mail.json", R"({"send": "cat >>)" + sent + R"(", "server": "https://example.org/#9f"})");
    EXPECT_EQ(Ask("Create", Value::Members{{"email", "ann@example.org"}, {"password", "secret1"}}), OK);
    asker.session = answer["session"].Text();
    EXPECT_EQ(Ask("ChangeEmail", Value::Members{{"email", "new@example.org\nBcc:all@example.org"}}), INVALID_EMAIL);
    EXPECT_EQ(Ask("ChangeEmail", Value::Members{{"email", "new@example.org"}}), OK);
    for (int i = 0; i < 500 && !std::filesystem::is_empty(outbox); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const std::string mail = Files::Read(sent), command = "./play --server 'https://example.org/#9f' --mail-code ";
    EXPECT_TRUE(
        mail.starts_with("To: new@example.org\nSubject: Please confirm your address\n =?UTF-8?B?wrcg6K+356Gu6K6k5L2g55qE6YKu566x?=\n"
                         "MIME-Version: 1.0\n"))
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
