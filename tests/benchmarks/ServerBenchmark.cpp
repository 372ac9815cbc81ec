// What many games cost a server program: 1,000 that ask every 3 s take a tenth of a core at most, and it answers 5,000 small messages a
// second over TLS.
#include <benchmark/benchmark.h>
#include <openssl/ssl.h>

#include <chrono>
#include <ctime>
#include <memory>
#include <thread>

#include <netinet/in.h>

#include "ServerProgram.h"

namespace {

using Clock = std::chrono::steady_clock;

double ProcessorSeconds(const ServerProgram& of) {
    clockid_t clock = 0;
    timespec used{};
    clock_getcpuclockid(of.process, &clock);
    clock_gettime(clock, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) * 1e-9;
}

// A game's connection, which asks what each listener does.
class Caller {
public:
    explicit Caller(std::uint16_t port, int house = 0) : tls(SSL_new(Context()), &SSL_free) {
        const sockaddr_in at{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const sockaddr_in from{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK + static_cast<std::uint32_t>(house))}};
        connection = socket(AF_INET, SOCK_STREAM, 0);
        bind(connection, reinterpret_cast<const sockaddr*>(&from), sizeof from);
        SSL_set_fd(tls.get(), connection);
        isThere = connect(connection, reinterpret_cast<const sockaddr*>(&at), sizeof at) == 0 && SSL_connect(tls.get()) == 1;
    }
    Caller(const Caller&) = delete;
    ~Caller() { close(connection); }

    bool Ask() {
        static const std::string question =
            R"([{"session":"","device":"d","game":"g","request":"Read","arguments":{"path":"NoticeVersion"}}])";
        static const std::string message =
            "POST / HTTP/1.1\r\nHost: x\r\nContent-Length: " + std::to_string(question.size()) + "\r\n\r\n" + question;
        char heard[1000];
        isThere = isThere && SSL_write(tls.get(), message.data(), static_cast<int>(message.size())) > 0;
        for (int size = 0; isThere; size += SSL_read(tls.get(), heard + size, static_cast<int>(sizeof heard) - size)) {
            if (std::string_view(heard, static_cast<std::size_t>(size)).ends_with("[[65]]")) return true;
            isThere = SSL_peek(tls.get(), heard + size, 1) == 1;
        }
        return false;
    }

private:
    static SSL_CTX* Context() {
        static SSL_CTX* const context = SSL_CTX_new(TLS_client_method());
        return context;
    }
    const std::unique_ptr<SSL, decltype(&SSL_free)> tls;
    int connection = 0;
    bool isThere = false;
};

void ThousandGames(benchmark::State& state) {
    constexpr int GAMES = 1000;
    constexpr auto EACH = std::chrono::seconds(3);
    const ServerProgram server;
    std::vector<std::unique_ptr<Caller>> games;
    for (int i = 0; i < GAMES; ++i) games.push_back(std::make_unique<Caller>(server.port, /*house=*/i % 100));
    const double before = ProcessorSeconds(server);
    const auto begin = Clock::now();
    int asked = 0;
    for (auto _ : state) {
        std::this_thread::sleep_until(begin + EACH * (asked + 1) / GAMES);
        if (!games[static_cast<std::size_t>(asked++ % GAMES)]->Ask()) return state.SkipWithError("a game got no answer");
    }
    state.counters["coreShare"] = (ProcessorSeconds(server) - before) / std::chrono::duration<double>(Clock::now() - begin).count();
}

void SmallMessages(benchmark::State& state) {
    static std::unique_ptr<ServerProgram> server;
    if (state.thread_index() == 0) server = std::make_unique<ServerProgram>();
    std::unique_ptr<Caller> game;
    for (auto _ : state) {
        if (!game) game = std::make_unique<Caller>(server->port);
        if (!game->Ask()) return state.SkipWithError("a game got no answer");
    }
    state.SetItemsProcessed(state.iterations());
    if (state.thread_index() == 0) server = nullptr;
}

BENCHMARK(ThousandGames)->Iterations(3000)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SmallMessages)->Threads(8)->Iterations(20000)->UseRealTime();

}  // namespace
