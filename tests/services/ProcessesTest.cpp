// Several games on one server, and games that are killed.
#include "services/Ask.h"

#include <csignal>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

#include "engine/records/Files.h"

using namespace engine;
using namespace services;

namespace {

// Another game on the same server.
pid_t StartGame(const std::function<void()>& play) {
    const std::string server = Files::DataFolder() + "/server";
    SetServerFolder(server);  // closes the file, which must not be open in a fork
    const pid_t child = fork();
    if (child != 0) return child;
    alarm(60);
    Files::SetDataFolder(Files::DataFolder() + "/" + std::to_string(getpid()));
    play();
    _exit(0);
}

void EnterServer() {
    SetServerFolder(Files::DataFolder() + "/server");
    SignInAnonymously();
}

TEST(Processes, LoseNoCount) {
    constexpr int COUNTS = 10000, GAMES = 2;
    EnterServer();
    std::vector<pid_t> games;
    for (int game = 0; game < GAMES; ++game)
        games.push_back(StartGame([] {
            int answered = 0;
            for (int i = 0; i < COUNTS; ++i) {
                const std::string path = "Analyticz/1-0/" + std::to_string(i % 2);
                TheTree().Transact(
                    path, [](const Value& now) { return Value(now.IsNull() ? 1 : now.Whole() + 1); },
                    [&answered](const Answer& answer, const Snapshot&) { answered += answer ? 1 : 0; });
                if (i % 100 == 0) World::Frame();
            }
            World::RunUntil([&] { return answered == COUNTS; }, 9);
        }));
    for (const pid_t game : games) {
        int status = 0;
        waitpid(game, &status, 0);
        EXPECT_EQ(status, 0);
    }
    EXPECT_EQ(Read("Analyticz/1-0").Json(), "[" + std::to_string(COUNTS) + "," + std::to_string(COUNTS) + "]");
}

TEST(Processes, APlayerStaysSignedInWhileAnotherOneHoldsTheServer) {
    EnterServer();
    const std::string me = Get().accounts->Current()->id;
    World::Shutdown();
    Sql other(Files::DataFolder() + "/server/server.sqlite");
    other.Transaction([] { EXPECT_NO_THROW(Get()); });
    EXPECT_EQ(Get().accounts->Current().value_or(Account()).id, me);
}

// Also while its player confirms the old one there.
TEST(Processes, ANewPasswordEndsTheSessionOfACopiedDataFolder) {
    SetServerFolder(Files::DataFolder() + "/server");
    Accounts& accounts = *Get().accounts;
    const auto confirm = [&] {
        Heard<void> confirmed;
        accounts.Reauthenticate(Credential::Email("ann@example.org", "secret1"), confirmed.Reply());
        return confirmed.Wait().answer.code;
    };
    Heard<Account> created;
    accounts.Create("ann@example.org", "secret1", created.Reply());
    created.Wait();
    const std::string copied = Session::token;
    ASSERT_EQ(confirm(), OK);
    const pid_t copy = StartGame([&] {
        Session::token = copied;
        int code = OK;
        while (code == OK) code = confirm();
        _exit(code == UNAUTHENTICATED ? 0 : 1);
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    Heard<void> changed;
    accounts.ChangePassword("secret2", changed.Reply());
    EXPECT_EQ(changed.Wait().answer.code, OK);
    int status = 0;
    waitpid(copy, &status, 0);
    EXPECT_EQ(status, 0);
}

TEST(Processes, HearOfEachOther) {
    EnterServer();
    int beginning[2];
    ASSERT_EQ(pipe(beginning), 0);
    const pid_t game = StartGame([&] {
        char byte = 0;
        if (read(beginning[0], &byte, 1) == 1) Write("Analyticz/1-0/count", 7);
    });
    std::string heard = "nothing yet";
    TheTree().Listen("Analyticz/1-0/count", [&](const Answer&, const Snapshot& now) { heard = now.Text(); });
    World::Run(0.2);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(write(beginning[1], "!", 1), 1);
    waitpid(game, nullptr, 0);
    for (const int end : beginning) close(end);
    World::Run(0.5);
    EXPECT_EQ(heard, "7");
}

// A killed game leaves no half of an update, and all that was confirmed to it.
TEST(Processes, MayBeKilledAtAnyMoment) {
    EnterServer();
    Random chance(5);
    std::int64_t rounds = 0;
    for (int life = 0; life < 25; ++life) {
        int confirmations[2];
        ASSERT_EQ(pipe(confirmations), 0);
        const pid_t game = StartGame([&] {
            for (std::int64_t round = rounds + 1;; ++round) {
                Value::Members values;
                for (int i = 0; i < 20; ++i) values.emplace_back("Analyticz/kill/" + std::to_string(i) + "/deep", round);
                if (!Update("", values) || write(confirmations[1], &round, sizeof round) != sizeof round) _exit(1);
            }
        });
        close(confirmations[1]);
        std::int64_t confirmed = rounds;
        if (read(confirmations[0], &confirmed, sizeof confirmed) < 0) FAIL();  // it plays now
        std::this_thread::sleep_for(std::chrono::microseconds(chance.NextWhole(0, 15000)));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        while (read(confirmations[0], &confirmed, sizeof confirmed) > 0) {
        }
        close(confirmations[0]);

        const Snapshot found = Read("Analyticz/kill");
        rounds = found.Child("0/deep").Get().Whole();
        EXPECT_GE(rounds, confirmed);
        for (int i = 0; i < 20; ++i) ASSERT_EQ(found.Child(std::to_string(i) + "/deep").Get().Whole(), rounds);
    }
    EXPECT_GT(rounds, 25);
}

}  // namespace
