#include "services/online/OnlineDatabase.h"

#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "services/Accounts.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/online/Line.h"
#include "services/server/Server.h"

namespace services {

using engine::Value;

namespace {
constexpr double LOOK_INTERVAL = 0.1;  // seconds between two looks for other processes' changes

std::string KeyOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

Value ReadAllowed(Server& server, const Caller& caller, const std::string& path) {
    if (!server.rights.MayRead(caller, path)) throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    return server.tree.Read(path);
}

// `session`: the one that was open when the request was asked.
Value ReadAs(const std::string& session, const std::string& path) {
    Server& server = Server::Get();
    server.BeginDay();
    return ReadAllowed(server, server.CallerOf(session), Tree::Clean(path));
}

// Within a transaction.
void WriteAllowed(Server& server, const Caller& caller, const std::string& path, const Value& value) {
    if (!server.rights.MayWrite(caller, path, value, server.tree)) throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    const bool isBinding = !caller.id.empty() && path == "DeviceID/" + caller.id;
    // A device that has read the save before the account moved would bring that back to life.
    if (isBinding && server.tree.Read(path).ToText().starts_with(MOVED_MARK)) throw Refused(PERMISSION_DENIED, "The account has moved.");
    if (caller.id.empty()) server.CountUnsigned(value);
    server.tree.Write(path, value);
    if (isBinding) server.sql.Do("INSERT OR REPLACE INTO binding(account, session) VALUES(?1, ?2)", caller.id, caller.game);
}
}  // namespace

void OnlineDatabase::Read(std::string path, Reply<Snapshot> reply) {
    Line::Ask<Snapshot>("Read " + path, std::move(reply),
                        [path, session = Session::token] { return Snapshot(KeyOf(path), ReadAs(session, path)); });
}

void OnlineDatabase::Write(std::string path, Value value, Reply<> reply) {
    Line::Ask("Write " + path, std::move(reply), [path, value = std::move(value), session = Session::token] {
        Server& server = Server::Get();
        server.sql.Transaction([&] { WriteAllowed(server, server.CallerOf(session), Tree::Clean(path), value); });
    });
}

void OnlineDatabase::Update(std::string path, Value::Members values, Reply<> reply) {
    Line::Ask("Update " + path, std::move(reply), [path, values = std::move(values), session = Session::token] {
        Server& server = Server::Get();
        server.sql.Transaction([&] {
            const Caller caller = server.CallerOf(session);
            const std::string root = Tree::Clean(path);
            for (const auto& [below, value] : values) WriteAllowed(server, caller, Tree::Join(root, below), value);
        });
    });
}

void OnlineDatabase::Transact(std::string path, Change change, Reply<Snapshot> reply) {
    Line::Ask<Snapshot>("Transact " + path, std::move(reply), [path, change = std::move(change), session = Session::token] {
        Server& server = Server::Get();
        Value stored;
        server.sql.Transaction([&] {
            const Caller caller = server.CallerOf(session);
            const std::string clean = Tree::Clean(path);
            const std::optional<Value> next = change(ReadAllowed(server, caller, clean));
            if (!next) throw Refused(CANCELLED, "given up");
            WriteAllowed(server, caller, clean, *next);
            stored = server.tree.Read(clean);
        });
        return Snapshot(KeyOf(path), stored);
    });
}

int OnlineDatabase::Listen(std::string path, Reply<Snapshot> listener) {
    listeners.push_back({++lastNumber, std::move(path), std::move(listener)});
    return lastNumber;
}

void OnlineDatabase::StopListening(int number) {
    for (Listener& listener : listeners)
        if (listener.number == number) listener.stopped = true;
}

void OnlineDatabase::TellListeners() {
    std::erase_if(listeners, [](const Listener& listener) { return listener.stopped || !listener.reply.IsAwaited(); });
    if (listeners.empty() || !Device::hasNetwork) return;
    Sql& sql = Server::Get().sql;
    bool all = std::exchange(changes, sql.Changes()) != sql.Changes();
    if (engine::Time::real >= nextLook) {
        nextLook = engine::Time::real + LOOK_INTERVAL;
        const std::int64_t now = sql.Version();
        all = std::exchange(version, now) != now || all;
    }
    const int newest = lastNumber;  // listeners may add others
    for (Listener& listener : listeners)
        if (listener.number <= newest && !listener.stopped && (all || !listener.told)) Tell(listener);
}

void OnlineDatabase::Tell(Listener& listener) {
    try {
        Value value = ReadAs(Session::token, listener.path);
        std::string json = value.ToJson();
        if (listener.told && json == listener.value) return;
        listener.told = true;
        listener.value = std::move(json);
        engine::World::Try("Listen " + listener.path, [&] { listener.reply({}, Snapshot(KeyOf(listener.path), std::move(value))); });
    } catch (const Refused& refused) {
        listener.stopped = true;  // told once more, then never again
        engine::World::Try("Listen " + listener.path, [&] { listener.reply(Answer::Failed(refused.code, refused.what()), {}); });
    } catch (const Busy&) {
        changes = -1;  // looks again in the next frame
    }
}

// The time in front, so that they sort; the rest makes them unique.
std::string OnlineDatabase::NewKey() {
    static constexpr char LETTERS[] =
        "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";  // 64, in the order of their bytes
    static std::int64_t last = 0;
    last = std::max(last + 1, Server::Get().Now() * 64);  // up to 64 keys a millisecond stay true to the clock
    std::string key(9, ' ');
    std::int64_t rest = last;
    for (int i = 8; i >= 0; --i, rest /= 64) key[static_cast<std::size_t>(i)] = LETTERS[rest % 64];
    return key + RandomText(11);
}

}  // namespace services
