// A game whose server is another program.
#include "services/Ask.h"

#include <optional>
#include <thread>

#include <netinet/in.h>

#include "ServerProgram.h"
#include "engine/text/DateTime.h"
#include "services/Conditions.h"
#include "services/online/OnlineAccounts.h"

using namespace engine;
using namespace services;

namespace {

// That this program asks.
struct Program : ServerProgram {
    explicit Program(const char* clock = "") : ServerProgram(clock) { SetServerAddress(address); }
};

// With FAR_SERVER all tests of this program ask a server program, whose file is open here, too.
struct Everywhere : testing::Environment {
    void SetUp() override {
        program.emplace("games");
        services::Server::SetFolder(program->folder, /*isOwn=*/false);
    }
    void TearDown() override { program.reset(); }
    std::optional<Program> program;
};
const testing::Environment* const everywhere = std::getenv("FAR_SERVER") ? testing::AddGlobalTestEnvironment(new Everywhere) : nullptr;

Value Counted(const Value& now) { return now.IsNull() ? 1 : now.Whole() + 1; }

void Play(int frames) {  // as a window does
    for (; frames > 0; --frames) {
        World::Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

// Frames go on while answers are on their way, and a file keeps nobody waiting.
TEST(FarServer, HoldsNoFrameUp) {
    Program program;
    DateTime::SetClock({});
    std::string heard;
    const auto ask = [&] {
        TheTree().Transact("Analyticz/1-0/a", &Counted, [&](const Answer&, const Snapshot& now) { heard += now.Json(); });
    };
    ask();
    TheTree().Write("Analyticz/1-0/b", 7);
    TheTree().Read("Analyticz/1-0/b", [&](const Answer&, const Snapshot& now) { heard += now.Json(); });
    while (heard.size() < 2) Play(1);
    Conditions::timeOut = 0.1;  // of what was never sent
    kill(program.process, SIGSTOP);
    for (int i = 0; i < 3; ++i) ask();
    const auto begin = std::chrono::steady_clock::now();
    Play(10);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
    EXPECT_EQ(heard, "17");
    kill(program.process, SIGCONT);
    while (heard.size() < 5) Play(1);
    EXPECT_EQ(heard, "17234");
}

// The next start waits for the end of this one.
TEST(FarServer, ASilentOneIsLeftInTime) {
    Program program;
    DateTime::SetClock({});
    kill(program.process, SIGSTOP);
    for (int i = 0; i < 3; ++i) {
        TheTree().Write("Analyticz/1-0/a", i);
        Play(2);
    }
    const auto begin = std::chrono::steady_clock::now();
    World::Quit();
    World::Shutdown();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(4));
    kill(program.process, SIGCONT);
}

// What a killed server has confirmed is there afterwards, and nothing is asked twice behind the game's back.
TEST(FarServer, CountsOnceThroughKills) {
    Program program;
    DateTime::SetClock({});
    int asked = 0, confirmed = 0, ended = 0;
    for (int kills = 0; kills < 3; ++kills) {
        for (int i = 0; i < 40; ++i, ++asked)
            TheTree().Transact("Analyticz/1-0/a", &Counted, [&](const Answer& answer, const Snapshot&) {
                confirmed += answer ? 1 : 0;
                ++ended;
            });
        while (confirmed < kills * 7 + 1 && ended < asked) Play(1);
        program.End(SIGKILL);
        while (ended < asked) Play(1);
        program.Start();
    }
    Heard<Snapshot> now;
    TheTree().Read("Analyticz/1-0/a", now.Reply());
    while (now.times == 0) Play(1);
    EXPECT_GT(confirmed, 0);
    EXPECT_GE(now.result.Get().Whole(), confirmed);
    EXPECT_LE(now.result.Get().Whole(), asked);
}

TEST(FarServer, IsHeardAtOnceAfterItsRestart) {
    Program program;
    EXPECT_TRUE(Write("Analyticz/1-0/before", 1));
    kill(program.process, SIGSTOP);
    waitpid(program.process, nullptr, WUNTRACED);
    {
        const std::jthread killer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            program.End(SIGKILL);
        });
        EXPECT_TRUE(Write("Analyticz/1-0/lost", 1).NoConnection());
    }
    program.Start();
    EXPECT_TRUE(Write("Analyticz/1-0/after", 1));
}

TEST(FarServer, AMistypedAddressIsNoLostConnection) {
    SetServerAddress("http://example.org:4433/");
    EXPECT_NE(FileProblem().find("https://"), std::string::npos);
}

TEST(FarServer, IsKnownByItsKey) {
    Program program;
    char& first = program.address[program.address.find('#') + 1];
    first = first == 'A' ? 'B' : 'A';
    SetServerAddress(program.address);
    EXPECT_TRUE(Write("Analyticz/1-0/a", 1).NoConnection());
    EXPECT_TRUE(IsServerAnother());
}

// Where something else than a server of ours answers.
struct Door {
    Door() {
        sockaddr_in at{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof at;
        EXPECT_EQ(bind(door, reinterpret_cast<sockaddr*>(&at), size) | listen(door, 9), 0);
        getsockname(door, reinterpret_cast<sockaddr*>(&at), &size);
        SetServerAddress("http://127.0.0.1:" + std::to_string(ntohs(at.sin_port)) + "/");
    }
    ~Door() { close(door); }

    int Hear() const {  // who asks
        const int caller = accept(door, nullptr, nullptr);
        std::string heard;
        for (char letter = 0; !heard.ends_with("}]") && read(caller, &letter, 1) == 1;) heard += letter;
        return caller;
    }
    void Answer(const std::string& body) const {
        const int caller = Hear();
        const std::string answer = "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + body;
        EXPECT_GT(send(caller, answer.data(), answer.size(), MSG_NOSIGNAL), 0);
        close(caller);
    }

    const int door = socket(AF_INET, SOCK_STREAM, 0);
};

// Whoever mistypes an address may reach anything.
TEST(FarServer, MayBeNoServerOfOurs) {
    const Door door;
    for (const std::string body : {"<html>", "{}", "[]", "3", "[3]", R"([["a",1]])", "[[1],[2]]"}) {
        const std::jthread other([&] { door.Answer(body); });
        EXPECT_EQ(Write("Analyticz/1-0/a", 1).NoConnection(), body != "[[1],[2]]") << body;
    }
    const std::jthread endless([&] { door.Answer(std::string(65 << 20, ' ') + "[[1]]"); });
    EXPECT_TRUE(Write("Analyticz/1-0/a", 1).NoConnection()) << "it would fill the memory";
}

// As when the computer has moved to another network.
TEST(FarServer, ADeadConnectionFailsOnlyWhatItHasCarried) {
    const Door door;
    DateTime::SetClock({});
    std::string heard;
    const auto ask = [&] {
        TheTree().Write("Analyticz/1-0/a", 1, [&](const Answer& answer) { heard += answer ? "stored " : "failed "; });
        Play(2);
    };
    ask();
    const int dead = door.Hear();
    ask();
    close(dead);
    Play(10);
    ASSERT_EQ(heard, "failed ");
    door.Answer("[[1]]");
    Play(10);
    EXPECT_EQ(heard, "failed stored ");
}

}  // namespace
