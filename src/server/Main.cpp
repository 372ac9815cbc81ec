// Answers many games, each question for itself. What they say is told in services/online/FarServer.cpp.
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <iostream>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <microhttpd.h>
#include <net/if.h>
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
  --certificate FILE      PEM, with its key; without it the server makes its own
  --clock games           goes by the clock of whatever simulated game asks, for tests
)";

std::mutex rules;  // which know one thread
bool followsGames = false;
std::atomic<bool> isEnding = false;
std::atomic<std::size_t> held = 0;  // bytes of all questions that aren't answered yet
std::atomic<int> questions = 0;     // of those

std::string Header(MHD_Connection* from, const char* name) {
    const char* const value = MHD_lookup_connection_value(from, MHD_HEADER_KIND, name);
    return value ? value : "";
}

// The network address that asks; behind a proxy on this machine the one that it was asked from.
std::string OriginOf(MHD_Connection* from) {
    if (followsGames) return "";  // tests ask more than a stranger may
    const MHD_ConnectionInfo* const info = MHD_get_connection_info(from, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
    const std::string neighbour = inet_ntoa(reinterpret_cast<const sockaddr_in*>(info->client_addr)->sin_addr);
    const std::string asked = neighbour.starts_with("127.") ? Header(from, "X-Forwarded-For") : "";
    return asked.empty() ? neighbour : asked.substr(asked.find_last_of(" ,") + 1);  // what stands before it anybody may have written
}

void SetClock(const std::string& ofGame) {
    engine::Time::real = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    long long now = 0;
    if (followsGames && std::sscanf(ofGame.c_str(), "%lld %d", &now, &Conditions::seasonDay) == 2)
        engine::SteadyClock::Simulate(engine::DateTime::FromMilliseconds(now));
}

Value Carry(MHD_Connection* from, const std::string& request, const Value& arguments) {
    const Asker asker{Header(from, "Session"), Header(from, "Device"), Header(from, "Game"), OriginOf(from)};
    HashesApart hashes;
    for (;;) {
        try {
            const std::lock_guard alone(rules);
            SetClock(Header(from, "Clock"));
            return Serve(Server::Get(), asker, request, arguments);
        } catch (const HashesApart::Missing& missing) {
            hashes.Make(missing);
        } catch (const Busy&) {  // an operator's tool holds the file
            if (isEnding) throw;
            std::this_thread::sleep_for(10ms);
        }
    }
}

// Its status, and the body of the answer.
std::pair<unsigned, std::string> AnswerTo(MHD_Connection* from, const std::string& request, const std::string& body) {
    try {
        const std::string path = Header(from, "Path");  // of a file
        const Value answer = Carry(from, request, path.empty() ? Value::Parse(body) : Value::Members{{"path", path}, {"bytes", body}});
        return {MHD_HTTP_OK, request == "GetFile" ? answer.Text() : answer.ToJson()};
    } catch (const Refused& refused) {
        return {MHD_HTTP_BAD_REQUEST, Value(Value::Members{{"code", refused.code}, {"message", refused.what()}}).ToJson()};
    } catch (const std::exception& problem) {  // it may name files, which are nobody's business
        const std::lock_guard alone(rules);
        engine::Log::Error(request + ": " + problem.what());
        return {MHD_HTTP_INTERNAL_SERVER_ERROR, ""};
    }
}

// Called at a question's head, for each part of its body, and at its end.
MHD_Result Hear(void*, MHD_Connection* from, const char* path, const char* method, const char*, const char* bytes, std::size_t* size,
                void** state) {
    constexpr std::size_t MOST = 1 << 30;
    if (!*state) {
        *state = new std::string;
        ++questions;
        return MHD_YES;
    }
    std::string& body = *static_cast<std::string*>(*state);
    if (*size > 0) {
        if (held + *size > MOST) return MHD_NO;
        held += *size;
        body.append(bytes, std::exchange(*size, 0));
        return MHD_YES;
    }
    std::pair<unsigned, std::string> answer(MHD_HTTP_OK, "");  // to a proxy that looks whether somebody is there
    if (isEnding) answer.first = MHD_HTTP_SERVICE_UNAVAILABLE;
    else if (std::string_view(method) == "POST") answer = AnswerTo(from, path + 1, body);
    MHD_Response* const response = MHD_create_response_from_buffer(answer.second.size(), answer.second.data(), MHD_RESPMEM_MUST_COPY);
    const MHD_Result result = MHD_queue_response(from, answer.first, response);
    MHD_destroy_response(response);
    return result;
}

void Forget(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
    const std::unique_ptr<std::string> body(static_cast<std::string*>(*state));
    if (!body) return;
    held -= body->size();
    --questions;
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
    constexpr unsigned THREADS = 16, CONNECTIONS = 10'000, PATIENCE = 120;  // seconds without a word
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    // By epoll, libmicrohttpd 0.9.75 would never rest while somebody is slow to shake hands.
    const unsigned how = MHD_USE_POLL_INTERNAL_THREAD | MHD_USE_ITC | (isPlain ? 0 : MHD_USE_TLS);
    MHD_Daemon* const made = MHD_start_daemon(
        how, 0, nullptr, nullptr, &Hear, nullptr, MHD_OPTION_SOCK_ADDR, &at, MHD_OPTION_HTTPS_MEM_CERT, certificate.c_str(),
        MHD_OPTION_HTTPS_MEM_KEY, certificate.c_str(), MHD_OPTION_NOTIFY_COMPLETED, &Forget, nullptr, MHD_OPTION_THREAD_POOL_SIZE, THREADS,
        MHD_OPTION_CONNECTION_LIMIT, CONNECTIONS, MHD_OPTION_CONNECTION_TIMEOUT, PATIENCE, MHD_OPTION_END);
    if (!made) throw std::runtime_error("nobody can listen there");
    return made;
}

void Run(std::map<std::string, std::string> options) {
    const std::string folder = options["--data"], own = folder + "/certificate.pem", given = options["--certificate"];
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
    followsGames = options["--clock"] == "games";
    Server::SetFolder(folder, /*isOwn=*/false);
    if (!followsGames) Server::Get();
    if (given.empty() && !Files::Exists(own)) Files::Write(own, NewCertificate());
    const std::string certificate = Files::Read(given.empty() ? own : given);
    std::string& address = Server::address;
    address = isPlain ? "http://" : "https://";

    std::unique_lock opening(rules);
    MHD_Daemon* const daemon = Listen(at, isPlain, certificate);
    address += (at.sin_addr.s_addr == INADDR_ANY ? OwnAddress() : host) + ":" +
               std::to_string(MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_BIND_PORT)->port) + "/";
    if (given.empty() && !isPlain) address += "#" + FingerprintOf(certificate);
    opening.unlock();
    std::cout << address << std::endl;
    int end = 0;
    sigwait(&ends, &end);
    isEnding = true;  // what was asked is answered, for up to 30 s
    MHD_quiesce_daemon(daemon);
    for (int left = 3000; left > 0 && questions > 0; --left) std::this_thread::sleep_for(10ms);
    MHD_stop_daemon(daemon);
}
}  // namespace

int main(int count, char** arguments) {
    std::map<std::string, std::string> options{{"--listen", "0.0.0.0:4433"}, {"--data", "players"}, {"--certificate", ""}, {"--clock", ""}};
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
