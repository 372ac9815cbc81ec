// A game whose server is another program.
#include "services/Ask.h"

#include <csignal>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "services/online/OnlineAccounts.h"

using namespace engine;
using namespace services;

namespace {

struct Program {
    void Start() {
        int output[2];
        ASSERT_EQ(pipe(output), 0);
        const std::string program = Files::ProgramFolder() + "/server", folder = Files::DataFolder() + "/far";
        process = fork();
        if (process == 0) {
            dup2(output[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--listen", ("127.0.0.1:" + port).c_str(), "--data", folder.c_str(), nullptr);
            _exit(1);
        }
        close(output[1]);
        address.clear();
        for (char letter = 0; read(output[0], &letter, 1) == 1 && letter != '\n';) address += letter;
        close(output[0]);
        SetServerAddress(address);
        port = std::to_string(std::stoi(address.substr(address.rfind(':') + 1)));
    }
    void End() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }
    ~Program() { End(); }

    std::string address, port = "0";
    pid_t process = 0;
};

TEST(FarServer, DoesWhatTheOwnOneDoes) {
    Program program;
    program.Start();
    const std::string me = SignInAnonymously(), mine = "User/" + me, picture = "UserIcons/" + me + ".jpg";
    std::string bytes;
    for (int i = 0; i < 256 + 1; ++i) bytes += static_cast<char>(i);
    Heard<void> put;
    Get().files->Put(picture, bytes, put.Reply());
    EXPECT_TRUE(put.Wait().answer);
    Heard<std::string> got;
    Get().files->Get(picture, 1000, got.Reply());
    EXPECT_EQ(got.Wait().result, bytes);
    EXPECT_EQ(Write("User/other", 1).code, PERMISSION_DENIED);

    std::string heard;
    TheTree().Listen(mine, [&](const Answer&, const Snapshot& now) { heard += now.Json() + " "; });
    World::Run(0.1);
    Heard<Snapshot> counted;
    TheTree().Transact(mine + "/coins", [](const Value& now) { return Value(now.IsNull() ? 1 : now.Whole() + 1); }, counted.Reply());
    EXPECT_EQ(counted.Wait().result.Json(), "1");
    EXPECT_TRUE(World::RunUntil([&] { return heard == R"(null {"coins":1} )"; }, 9)) << heard;

    Heard<Account> linked;
    Get().accounts->Link(Credential::Email("ann@example.org", "secret1"), linked.Reply());
    EXPECT_TRUE(linked.Wait().answer);
    Heard<void> mailed;
    Get().accounts->ChangeEmail("new@example.org", mailed.Reply());
    EXPECT_TRUE(mailed.Wait().answer);
    UseMailCode(CodeInLatestMail(Files::DataFolder() + "/far"), "");

    program.End();
    EXPECT_TRUE(Write(mine, 2).NoConnection());
    program.Start();
    EXPECT_TRUE(World::RunUntil(
        [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(9));
            return !heard.empty() && Write(mine, 3);
        },
        60));
    EXPECT_EQ(Get().accounts->Current()->id, me);
}

TEST(FarServer, IsKnownByItsKey) {
    Program program;
    program.Start();
    char& first = program.address[program.address.find('#') + 1];
    first = first == 'A' ? 'B' : 'A';
    SetServerAddress(program.address);
    EXPECT_TRUE(Write("Analyticz/1-0/a", 1).NoConnection());
}

// Frames go on while answers are on their way.
TEST(FarServer, HoldsNoFrameUp) {
    DateTime::SetClock({});
    Program program;
    program.Start();
    std::string heard;
    const auto count = [](const Value& now) { return Value(now.IsNull() ? 1 : now.Whole() + 1); };
    const auto ask = [&] {
        TheTree().Transact("Analyticz/1-0/a", count, [&](const Answer&, const Snapshot& now) { heard += now.Json(); });
    };
    const auto play = [](int frames) {
        for (; frames > 0; --frames) {
            World::Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    };
    ask();
    while (heard.empty()) play(1);
    kill(program.process, SIGSTOP);
    for (int i = 0; i < 3; ++i) ask();
    const auto begin = std::chrono::steady_clock::now();
    play(10);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
    EXPECT_EQ(heard, "1");
    kill(program.process, SIGCONT);
    while (heard.size() < 4) play(1);
    EXPECT_EQ(heard, "1234");
}

}  // namespace
