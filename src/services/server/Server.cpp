#include "services/server/Server.h"

#include <cmath>
#include <memory>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "engine/text/SteadyClock.h"
#include "services/Conditions.h"
#include "services/Secrets.h"
#include "services/server/Allowance.h"
#include "services/server/RankRewards.h"
#include "services/server/Seasons.h"
#include "services/server/Serve.h"

namespace services {

using engine::Value;

namespace {
std::string folder;
bool isOwn = false, isInGame = true;  // see SetFolder
std::unique_ptr<Server> server;

Value Authored(const std::string& name) {
    const std::string path = engine::Content::Folder() + "/server/" + name;
    try {
        return Value::Parse(engine::Files::Read(path), true);
    } catch (const std::exception& error) {  // it tells the line only
        throw std::runtime_error(path + ": " + error.what());
    }
}

const engine::FrameHook close(engine::Stage::Shutdown, 10, [] { server = nullptr; });
}  // namespace

void Server::SetFolder(std::string to, bool isItOwn, bool isItInGame) {
    server = nullptr;
    folder = std::move(to);
    isOwn = isItOwn;
    isInGame = isItInGame;
}

bool Server::IsOwn() { return isOwn; }
const std::string& Server::Folder() { return folder; }

// The player's own file begins anew when it can't be read: the save beside it is whole. One that others share isn't touched.
static std::unique_ptr<Server> OpenedAnew(const std::string& path) {
    engine::Log::Error(path + " is damaged, and is set aside");
    for (const char* part : {"", "-wal", "-shm"}) engine::Files::SetAside(path + part);
    return Server::Open(path);
}

Server& Server::Get() {
    if (!server) {
        const std::string readme = folder + "/README.txt";
        // Several games may begin at once: one of them writes it.
        if (!folder.empty() && !engine::Files::Exists(readme))
            engine::World::Try("the server's folder",
                               [&] { engine::Files::Write(readme, "What all players share. Delete this folder to begin anew.\n"); });
        const std::string path = folder.empty() ? "" : folder + "/server.sqlite";
        try {
            server = Open(path);
        } catch (const Sql::Damaged&) {
            if (!isOwn) throw;
            server = OpenedAnew(path);
        }
        if (!isInGame) server->sql.Do("PRAGMA synchronous=FULL");
    }
    return *server;
}

std::unique_ptr<Server> Server::Open(const std::string& path) { return std::unique_ptr<Server>(new Server(path)); }

Server::Server(const std::string& path) : sql(path), tree(sql), rights(Authored("rights.json")) {
    sql.Transaction([this] { MakeTables(); });
    BeginDay();
}

void Server::MakeTables() {
    sql.Do(
        "CREATE TABLE IF NOT EXISTS account(id TEXT PRIMARY KEY, email TEXT UNIQUE, password TEXT, verified, operator, created, failures, "
        "nextTry)");
    sql.Do("CREATE TABLE IF NOT EXISTS provider(provider, subject, account, PRIMARY KEY(provider, subject))");
    sql.Do(
        "CREATE TABLE IF NOT EXISTS device(account, id, failures, nextTry, PRIMARY KEY(account, id))");  // that signed in with a password
    sql.Do("CREATE TABLE IF NOT EXISTS session(token TEXT PRIMARY KEY, account, proved)");
    sql.Do("CREATE TABLE IF NOT EXISTS binding(account TEXT PRIMARY KEY, session)");  // the game that wrote the account's device last
    sql.Do("CREATE TABLE IF NOT EXISTS ticket(token TEXT PRIMARY KEY, kind, account, email, until)");
    sql.Do("CREATE TABLE IF NOT EXISTS file(path TEXT PRIMARY KEY, bytes)");
    sql.Do("CREATE TABLE IF NOT EXISTS event(time, account, name, data)");
}

void Server::BeginDay() {
    constexpr double PAUSE = 600;  // seconds until a day that couldn't begin is tried again
    const engine::DateTime today = engine::DateTime::FromMilliseconds(Now()).Date();
    if (day == today || engine::Time::real < nextTry) return;
    try {
        sql.Transaction([&] {
            BeginSeason(tree, Authored("tree.json"), today);
            SendRankRewards(tree, today);
        });
        day = today;
    } catch (const Busy&) {
        throw;
    } catch (const std::exception& error) {
        if (tree.Keys("").empty()) throw;
        engine::Log::Error(std::string("The day can't begin on the server: ") + error.what());
        nextTry = engine::Time::real + PAUSE;
    }
}

std::int64_t Server::Now() const {
    // A player may set his device's clock. That of a server's machine may be set right.
    const engine::DateTime now = isInGame ? engine::SteadyClock::Now() : engine::DateTime::UtcNow();
    return now.Milliseconds() + std::llround(Conditions::serverAhead * 1000);
}

void Server::Transaction(const Asker& asker, const std::function<void()>& work) {
    // A new player leaves some 170 KB behind on his first day, and players may share an address.
    static Allowance room(/*bytes=*/32 << 20, /*a day=*/86'400'000);
    if (asker.origin.empty()) return sql.Transaction(work);
    const auto counted = [&] {
        const std::int64_t before = sql.Size();
        work();
        room.Use(asker.origin, Now(), sql.Size() - before);
    };
    sql.Transaction(counted, std::chrono::seconds(2));  // all others wait
}

Caller Server::CallerOf(const Asker& asker) {
    if (asker.session.empty()) return {.origin = asker.origin};
    Sql::Run run = sql.Query(
        "SELECT account.id, operator, binding.session IS NULL OR binding.session = NULLIF(?2, '') FROM session "
        "JOIN account ON account.id = session.account LEFT JOIN binding ON binding.account = account.id WHERE token = ?1",
        HashToken(asker.session), asker.game);
    if (!run.Next()) throw Refused(UNAUTHENTICATED, "the session has ended");
    return {run.Text(0), run.Whole(1) != 0, run.Whole(2) != 0, asker.game, asker.origin};
}

}  // namespace services
