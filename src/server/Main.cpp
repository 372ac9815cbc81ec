// Answers many games. What they say is told in services/online/FarServer.cpp.
#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <deque>
#include <iostream>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <unordered_map>

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <microhttpd.h>
#include <net/if.h>
#include <netdb.h>
#include <sys/resource.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/records/Files.h"
#include "engine/text/SteadyClock.h"
#include "services/Conditions.h"
#include "services/Secrets.h"
#include "services/server/Server.h"

using namespace services;
using namespace std::chrono_literals;
using engine::Files;
using engine::Value;

namespace {
constexpr const char* HELP = R"(Keeps what is online for many players.

  --listen ADDRESS:PORT   0.0.0.0:4433 without it; http://127.0.0.1:PORT for a proxy on this machine
  --data FOLDER           keeps it there; "players" without it
  --clock games           goes by the clock of whatever simulated game asks, for tests
)";

constexpr std::size_t LARGEST = 8 << 20;  // bytes of a message
constexpr std::size_t MOST = 400 << 20;   // of all that is kept for one address: thirty films at once
constexpr std::size_t EACH = 64 << 10;    // that a message counts for by itself, or one address could take all connections of a proxy

// What somebody asks, and then his answers, until he has read them.
struct Message {
    const std::string origin;
    MHD_Connection* const from;
    std::string text;
    std::size_t kept = 0;  // bytes that it counts for
    unsigned status = 0;   // of the answers; 0: there are none yet
};

bool followsGames = false;
std::atomic<bool> isEnding = false;
std::atomic<int> messages = 0;

std::mutex mutex;  // of all that follows
std::condition_variable_any news;
std::map<std::string, std::deque<Message*>> waiting;  // for their answers, by the address that asks
std::unordered_map<std::string, std::size_t> held;    // bytes that are kept for each

// False: it would be more than one address may take of the memory.
bool Keep(Message& message, std::size_t size) {
    const std::lock_guard alone(mutex);
    std::size_t& sum = held[message.origin];
    if (size > message.kept && sum - message.kept + size > MOST) return false;
    sum += size - std::exchange(message.kept, size);
    if (sum == 0) held.erase(message.origin);
    return true;
}

// The network address that asks; behind a proxy on this machine the one that it was asked from.
std::string OriginOf(MHD_Connection* from) {
    if (followsGames) return "";  // tests ask more than a stranger may
    const sockaddr* const neighbour = MHD_get_connection_info(from, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
    char text[INET6_ADDRSTRLEN] = "";
    getnameinfo(neighbour, neighbour->sa_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in), text, sizeof text, nullptr, 0,
                NI_NUMERICHOST);
    std::string origin = text;
    const char* const proxied = MHD_lookup_connection_value(from, MHD_HEADER_KIND, "X-Forwarded-For");
    if (proxied && (origin.starts_with("127.") || origin.starts_with("::ffff:127."))) origin = proxied;
    origin = origin.substr(origin.find_last_of(" ,") + 1);  // what stands before it anybody may have written
    if (origin.empty()) return text;                        // nowhere would be this machine's own player
    in6_addr parts{};
    if (origin.starts_with("::ffff:") || inet_pton(AF_INET6, origin.c_str(), &parts) != 1) return origin;
    std::fill_n(parts.s6_addr + 6, 10, 0);  // a customer may have all of these for himself
    return inet_ntop(AF_INET6, &parts, text, sizeof text);
}

// Each simulated game has its own, which only tests follow.
void SetClock(const Value& ofGame) {
    engine::Time::real = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    if (!followsGames || ofGame.IsNull()) return;
    engine::SteadyClock::Simulate(engine::DateTime::FromMilliseconds(ofGame[0].Whole()));
    Conditions::seasonDay = static_cast<int>(ofGame[1].Whole());
}

Value AnswerTo(const Asker& asker, const Value& question) {
    const std::string& request = question["request"].Text();
    for (;;) {
        try {
            SetClock(question["clock"]);
            return Value::Array{Serve(Server::Get(), asker, request, question["arguments"])};
        } catch (const Refused& refused) {
            return Value::Array{refused.code, refused.what()};
        } catch (const Busy& busy) {  // an operator's tool holds the file
            if (isEnding) return Value::EmptyArray();
            static double next = 0;
            if (engine::Time::real >= next) {
                next = engine::Time::real + 60;
                engine::Log::Error(std::string("everybody waits: ") + busy.what());
            }
            std::this_thread::sleep_for(10ms);
        } catch (const std::exception& problem) {  // it may name files, which are nobody's business
            static double next = 0;                // whoever asks wrongly fills no disk with it
            if (engine::Time::real < next) return Value::EmptyArray();
            next = engine::Time::real + 1;
            engine::Log::Error(request + ": " + problem.what());
            return Value::EmptyArray();
        }
    }
}

std::string AnswersTo(const std::string& origin, const std::string& message, const std::stop_token& over) {
    constexpr std::size_t ENOUGH = 1 << 20;  // bytes; few answers have more
    std::string answers = "[";
    const Value questions = Value::Parse(message);
    const auto end = std::chrono::steady_clock::now() + 50ms;  // others wait
    for (const Value& each : questions.Items()) {
        if (over.stop_requested()) break;
        const Asker asker{each["session"].Text(), each["device"].Text(), each["game"].Text(), origin};
        answers += (answers.size() > 1 ? "," : "") + AnswerTo(asker, each).ToJson();
        if (answers.size() > ENOUGH || std::chrono::steady_clock::now() > end) break;
    }
    return answers + "]";
}

void Answer(Message& message, const std::stop_token& over) {
    std::string answers;
    try {
        answers = AnswersTo(message.origin, message.text, over);
        message.status = MHD_HTTP_OK;
    } catch (const std::exception&) {
        message.status = MHD_HTTP_BAD_REQUEST;
    }
    if (!Keep(message, EACH + answers.size())) {
        answers.clear();
        message.status = MHD_HTTP_SERVICE_UNAVAILABLE;
    }
    message.text = std::move(answers);
}

// The rules know one thread, which answers one message of each address in its turn: whoever asks much waits for himself. A game that
// starts asks often, though, and would each time wait for what is dear. So whoever has taken long rests for a while.
void AnswerAll(const std::stop_token& over) {
    using Clock = std::chrono::steady_clock;
    constexpr auto LONG = 100ms;
    constexpr Clock::duration LONGEST_REST = 2s;     // for it may fall to anybody to begin the server's day
    std::map<std::string, Clock::time_point> rests;  // until when
    const auto isAwake = [&](const auto& line) { return !rests.contains(line.first); };
    std::string last;
    std::unique_lock lock(mutex);
    while (news.wait(lock, over, [] { return !waiting.empty(); })) {
        std::erase_if(rests, [now = Clock::now()](const auto& each) { return each.second < now; });
        auto turn = std::find_if(waiting.upper_bound(last), waiting.end(), isAwake);
        if (turn == waiting.end()) turn = std::ranges::find_if(waiting, isAwake);
        if (turn == waiting.end()) {
            news.wait_for(lock, 10ms);
            continue;
        }
        const bool isAlone = turn->first == last;  // a school may log in on a slow machine
        last = turn->first;
        Message& message = *turn->second.front();
        turn->second.pop_front();
        if (turn->second.empty()) waiting.erase(turn);
        lock.unlock();
        const auto before = Sql::Worked();  // a slow disk is nobody's fault
        Answer(message, over);
        MHD_resume_connection(message.from);
        const Clock::duration took = Sql::Worked() - before;
        if (took > LONG && !isAlone) rests[last] = Clock::now() + std::min(4 * (took - LONG), LONGEST_REST);
        lock.lock();
    }
}

// Called at a message's head, for each part of it, at its end, and once it is answered.
MHD_Result Hear(void*, MHD_Connection* from, const char*, const char* method, const char*, const char* bytes, std::size_t* size,
                void** state) {
    if (!*state) {
        Message* const message = new Message{OriginOf(from), from};
        *state = message;
        ++messages;
        return Keep(*message, EACH) ? MHD_YES : MHD_NO;
    }
    Message& message = *static_cast<Message*>(*state);
    if (*size > 0) {
        const std::size_t whole = message.text.size() + *size;
        if (whole > LARGEST || !Keep(message, EACH + 2 * whole)) return MHD_NO;  // a text that grows takes up to twice its size
        message.text.append(bytes, std::exchange(*size, 0));
        return MHD_YES;
    }
    if (message.status == 0 && !isEnding && std::string_view(method) == "POST") {
        MHD_suspend_connection(from);
        const std::lock_guard alone(mutex);
        waiting[message.origin].push_back(&message);
        news.notify_one();
        return MHD_YES;
    }
    if (message.status == 0) {  // a proxy may look whether somebody is there
        message.text.clear();
        message.status = isEnding ? MHD_HTTP_SERVICE_UNAVAILABLE : MHD_HTTP_OK;
    }
    MHD_Response* const response = MHD_create_response_from_buffer(message.text.size(), message.text.data(), MHD_RESPMEM_PERSISTENT);
    const MHD_Result result = MHD_queue_response(from, message.status, response);
    MHD_destroy_response(response);
    return result;
}

void Forget(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
    const std::unique_ptr<Message> message(static_cast<Message*>(*state));
    if (!message) return;
    Keep(*message, 0);
    --messages;
}

// By which other machines reach this one.
std::string OwnAddress() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return "localhost";
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(all, &freeifaddrs);
    for (const ifaddrs* each = all; each; each = each->ifa_next)
        if (each->ifa_addr && each->ifa_addr->sa_family == AF_INET && !(each->ifa_flags & IFF_LOOPBACK))
            return inet_ntoa(reinterpret_cast<sockaddr_in*>(each->ifa_addr)->sin_addr);
    return "localhost";
}

MHD_Daemon* Listen(const sockaddr_in& at, bool isPlain, const std::string& certificate) {
    constexpr unsigned THREADS = 16, CONNECTIONS = 10'000, OF_ONE = 200;  // a school may have one address
    constexpr unsigned PATIENCE = 60;                                     // seconds without a word
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    const auto begin = [&](bool atAll) {
        // By epoll, libmicrohttpd 0.9.75 would never rest while somebody is slow to shake hands.
        const unsigned how =
            MHD_USE_POLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME | (isPlain ? 0 : MHD_USE_TLS) | (atAll ? MHD_USE_DUAL_STACK : 0);
        return MHD_start_daemon(how, ntohs(at.sin_port), nullptr, nullptr, &Hear, nullptr, MHD_OPTION_SOCK_ADDR, atAll ? nullptr : &at,
                                MHD_OPTION_HTTPS_MEM_CERT, certificate.c_str(), MHD_OPTION_HTTPS_MEM_KEY, certificate.c_str(),
                                MHD_OPTION_NOTIFY_COMPLETED, &Forget, nullptr, MHD_OPTION_THREAD_POOL_SIZE, THREADS,
                                MHD_OPTION_CONNECTION_LIMIT, CONNECTIONS, MHD_OPTION_PER_IP_CONNECTION_LIMIT, isPlain ? 0 : OF_ONE,
                                MHD_OPTION_CONNECTION_TIMEOUT, isPlain ? 0 : PATIENCE, MHD_OPTION_END);
    };
    MHD_Daemon* made = at.sin_addr.s_addr == INADDR_ANY ? begin(/*atAll=*/true) : nullptr;
    if (!made) made = begin(/*atAll=*/false);  // also where the system has no IPv6
    if (!made) throw std::runtime_error("nobody can listen there");
    return made;
}

void Run(std::map<std::string, std::string> options) {
    const std::string folder = options["--data"], key = folder + "/certificate.pem";
    const bool isPlain = options["--listen"].starts_with("http://127.");
    char host[16] = "";
    std::uint16_t port = 0;
    if (std::sscanf(options["--listen"].c_str() + (isPlain ? 7 : 0), "%15[0-9.]:%hu", host, &port) != 2) throw std::runtime_error(HELP);
    const sockaddr_in at{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {inet_addr(host)}};

    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // in all threads
    signal(SIGPIPE, SIG_IGN);
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // or each thread would keep what large messages and answers have taken
    mallopt(M_TRIM_THRESHOLD, 4 << 20);
    followsGames = options["--clock"] == "games";
    Server::SetFolder(folder, /*isOwn=*/false);
    if (!followsGames) Server::Get();
    if (!Files::Exists(key)) Files::Write(key, NewCertificate());
    const std::string certificate = Files::Read(key);
    std::string& address = Server::address;
    address = isPlain ? "http://" : "https://";

    MHD_Daemon* const daemon = Listen(at, isPlain, certificate);
    address += (at.sin_addr.s_addr == INADDR_ANY ? OwnAddress() : host) + ":" +
               std::to_string(MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_BIND_PORT)->port) + "/";
    if (!isPlain) address += "#" + FingerprintOf(certificate);
    std::jthread answering(&AnswerAll);
    std::cout << address << std::endl;
    int end = 0;
    sigwait(&ends, &end);
    isEnding = true;  // what was asked is answered, for up to 30 s
    MHD_quiesce_daemon(daemon);
    for (int left = 3000; left > 0 && messages > 0; --left) std::this_thread::sleep_for(10ms);
    answering.request_stop();
    answering.join();
    MHD_stop_daemon(daemon);
}
}  // namespace

int main(int count, char** arguments) {
    std::map<std::string, std::string> options{{"--listen", "0.0.0.0:4433"}, {"--data", "players"}, {"--clock", ""}};
    try {
        for (int i = 1; i < count; i += 2) {
            if (i + 1 == count || !options.contains(arguments[i])) throw std::runtime_error(HELP);
            options[arguments[i]] = arguments[i + 1];
        }
        Run(options);
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << '\n';
        return 1;
    }
}
