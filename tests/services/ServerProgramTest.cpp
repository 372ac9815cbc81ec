// What one address can't do to all others.
#include "ServerProgram.h"

#include <gtest/gtest.h>

#include <chrono>
#include <memory>
#include <thread>
#include <vector>

#include <netinet/in.h>
#include <sys/socket.h>

#include "services/server/Server.h"

namespace {

// A message from an address, as a proxy hands it on.
class Message {
public:
    Message(const ServerProgram& to, const std::string& origin, const std::string& request, const std::string& arguments) {
        const std::string question =
            R"([{"session":"","device":"","game":"","request":")" + request + R"(","arguments":)" + arguments + "}]";
        Send(to, origin, question, question.size());
    }
    // One of so many zeros that is never ended.
    Message(const ServerProgram& to, const std::string& origin, std::size_t size) { Send(to, origin, std::string(size, '0'), size + 1); }
    Message(const Message&) = delete;
    ~Message() { close(connection); }

    bool IsAnswered() const {
        char letter = 0;
        return recv(connection, &letter, 1, MSG_PEEK | MSG_DONTWAIT) == 1;
    }
    std::string Status() const {
        std::string heard(12, ' ');
        recv(connection, heard.data(), heard.size(), MSG_PEEK | MSG_WAITALL);
        return heard.substr(9);
    }

private:
    void Send(const ServerProgram& to, const std::string& origin, const std::string& body, std::size_t length) const {
        const sockaddr_in at{.sin_family = AF_INET, .sin_port = htons(to.port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&at), sizeof at), 0);
        const std::string message = "POST / HTTP/1.1\r\nHost: x\r\nX-Forwarded-For: " + origin +
                                    "\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n" + body;
        EXPECT_EQ(send(connection, message.data(), message.size(), MSG_NOSIGNAL), std::ssize(message));
    }
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
};

TEST(OneAddress, KeepsNoOtherWaiting) {
    const ServerProgram server("", "http://");
    std::vector<std::unique_ptr<Message>> guesses;  // each takes 50 ms
    for (int i = 0; i < 90; ++i)
        guesses.push_back(std::make_unique<Message>(server, "203.0.113.7", "SignIn",
                                                    R"({"provider":"password","email":"ann@example.org","secret":"guess"})"));
    EXPECT_EQ(Message(server, "203.0.113.8", "GetServerTimestamp", "null").Status(), "200");
    EXPECT_LT(std::ranges::count_if(guesses, [](const auto& guess) { return guess->IsAnswered(); }), 60);  // on a busy machine, too
    EXPECT_EQ(guesses.front()->Status(), "200");
}

// A game that starts asks one thing after the other, and would wait each time.
TEST(OneAddress, RestsAfterLongWork) {
    ServerProgram server("", "http://");
    std::string many = "[0";  // takes long to read
    for (int i = 0; i < 2'000'000; ++i) many += ",0";
    std::vector<std::unique_ptr<Message>> dear;
    for (int i = 0; i < 12; ++i) dear.push_back(std::make_unique<Message>(server, "203.0.113.7", "Note", many + "]"));
    const auto answered = [&] { return std::ranges::count_if(dear, [](const auto& each) { return each->IsAnswered(); }); };
    const auto before = answered();
    for (int i = 0; i < 8; ++i) EXPECT_EQ(Message(server, "203.0.113.8", "GetServerTimestamp", "null").Status(), "200");
    EXPECT_LT(answered() - before, 5);
    server.End(SIGKILL);
}

// Whoever keeps the server busy rests then. A school would never come in if that counted, too.
TEST(OneAddress, RestsNotForASlowDisk) {
    const ServerProgram server("", "http://");
    const auto note = [&] { return std::make_unique<Message>(server, "203.0.113.7", "Note", R"({"name":"a"})"); };
    std::unique_ptr<Message> slow;
    const std::unique_ptr<services::Server> other = services::Server::Open(server.folder + "/server.sqlite");
    other->sql.Transaction([&] {
        slow = note();
        std::this_thread::sleep_for(std::chrono::seconds(1));
    });
    EXPECT_EQ(slow->Status(), "200");
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(note()->Status(), "200");
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1));
}

TEST(OneAddress, TakesNotAllOfTheMemory) {
    const ServerProgram server("", "http://");
    services::Server::Open(server.folder + "/server.sqlite")->sql.Do("INSERT INTO file VALUES('Vid/a', ?1)", std::string(9 << 20, 'a'));
    std::vector<std::unique_ptr<Message>> endless;
    for (int i = 0; i < 28; ++i) endless.push_back(std::make_unique<Message>(server, "203.0.113.7", 7 << 20));
    const auto film = [&](const char* origin) { return Message(server, origin, "GetFile", R"({"path":"Vid/a","cap":10000000})").Status(); };
    std::string status;
    for (int i = 0; i < 100 && status != "503"; ++i) status = film("203.0.113.7");  // until all has arrived there
    EXPECT_EQ(status, "503");
    EXPECT_EQ(film("203.0.113.8"), "200");
}

TEST(OneAddress, DoesNothingForever) {
    const std::unique_ptr<services::Server> server = services::Server::Open("");
    const auto count = [&](std::int64_t to) {
        server->Transaction({.origin = "203.0.113.7"}, [&] {
            server->sql.Do("WITH RECURSIVE n(i) AS (VALUES(1) UNION ALL SELECT i + 1 FROM n LIMIT ?1) SELECT MAX(i) FROM n", to);
        });
    };
    EXPECT_THROW(count(1'000'000'000), std::runtime_error);
    EXPECT_NO_THROW(count(10'000));
}

}  // namespace
