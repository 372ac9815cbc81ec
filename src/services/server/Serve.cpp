#include "services/server/Serve.h"

#include <algorithm>
#include <unordered_map>

#include "services/Accounts.h"
#include "services/server/Allowance.h"
#include "services/server/Server.h"

namespace services {

using engine::Value;

static std::unordered_map<std::string, const Handler*>& Handlers() {
    static std::unordered_map<std::string, const Handler*> all;
    return all;
}

Handler::Handler(const char* request, bool isWhole, Work work) : isWhole(isWhole), work(work) { Handlers()[request] = this; }

Value Serve(Server& server, const Asker& asker, const std::string& request, const Value& arguments) {
    const auto found = Handlers().find(request);
    if (found == Handlers().end()) throw Refused(NOT_FOUND, "NOT_FOUND");
    constexpr std::size_t LONGEST = 100;  // of names that are stored
    if (std::max(asker.device.size(), asker.game.size()) > LONGEST) throw Refused(INVALID_ARGUMENT, "The device's name is too long.");
    // All others wait 1.5 us for each value, and 30 us for each write of an Update. After all acts a save has 560 values.
    constexpr std::size_t MOST = 100'000;
    if (!asker.origin.empty() && ValuesIn(arguments) + 20 * arguments["values"].Size() > MOST)
        throw Refused(RESOURCE_EXHAUSTED, "That is too much at once.");
    const Handler& handler = *found->second;
    if (!handler.isWhole) return handler.work(server, asker, arguments);
    Value answer;
    server.Transaction(asker, [&] { answer = handler.work(server, asker, arguments); });
    return answer;
}

// --- The tree ---

namespace {
Value ReadAllowed(Server& server, const Caller& caller, const std::string& path) {
    if (!server.rights.MayRead(caller, path)) throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    constexpr std::int64_t MOST = 8 << 20;  // bytes: a ranking of 10,000 players, or 60 ms
    return caller.origin.empty() || caller.isOperator ? server.tree.Read(path) : server.tree.Read(path, MOST);
}

// Whoever deletes or moves his account looks into each list that anybody has begun. What others reported below his id goes with it.
// And each day begins with a look at all places in rankings.
void CountForOthers(Server& server, const Caller& caller, const std::string& path, const Value& value) {
    constexpr std::int64_t DAY = 86'400'000, LEAST = 2048;  // ms, bytes
    static Allowance lists(1000, DAY), places(20'000, DAY), reports(/*bytes=*/1000 * LEAST, DAY);
    if (caller.origin.empty() || caller.isOperator || value.IsNull()) return;
    const std::size_t own = (path + "/").rfind("/" + caller.id + "/");
    if (own == path.npos) {
        const bool isReport = path.starts_with("DebugLog/") || path.starts_with("ErrorReport/");
        if (isReport) reports.Use(caller.origin, server.Now(), std::max<std::int64_t>(LEAST, std::ssize(value.Text())));
        return;
    }
    const std::string list = path.substr(0, own);
    if (!server.tree.HasValueBelow(list)) lists.Use(caller.origin, server.Now());
    if (list.find("/ScoreList/") != list.npos && !server.tree.HasValueBelow(list + "/" + caller.id))
        places.Use(caller.origin, server.Now());
}

void WriteOne(Server& server, const Caller& caller, const std::string& path, const Value& value) {
    if (!server.rights.MayWrite(caller, path, value, server.tree)) throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    const bool isBinding = !caller.id.empty() && path == "DeviceID/" + caller.id;
    // A device that has read the save before the account moved would bring that back to life.
    if (isBinding && server.tree.Read(path).ToText().starts_with(MOVED_MARK)) throw Refused(PERMISSION_DENIED, "The account has moved.");
    CountForOthers(server, caller, path, value);
    server.tree.Write(path, value);
    if (isBinding) server.sql.Do("INSERT OR REPLACE INTO binding(account, session) VALUES(?1, ?2)", caller.id, caller.game);
}

// Within a transaction.
void WriteAllowed(Server& server, const Caller& caller, const Changes& changes) {
    for (const auto& [path, value] : changes) WriteOne(server, caller, path, *value);
    if (!server.rights.HaveRoom(caller, changes, server.tree)) throw Refused(PERMISSION_DENIED, "There is no room for so much.");
}

const Handler read("Read", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value& arguments) {
    server.BeginDay();
    return ReadAllowed(server, server.CallerOf(asker), Tree::Clean(arguments["path"].Text()));
});

const Handler write("Write", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    WriteAllowed(server, server.CallerOf(asker), {{Tree::Clean(arguments["path"].Text()), &arguments["value"]}});
    return {};
});

const Handler update("Update", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const Caller caller = server.CallerOf(asker);
    const std::string root = Tree::Clean(arguments["path"].Text());
    Changes changes;
    for (const auto& [below, value] : arguments["values"].Fields()) changes.emplace_back(Tree::Join(root, below), &value);
    WriteAllowed(server, caller, changes);
    return {};
});

// Writes if `before` is still there, and answers what is "stored" then. Else, and where it says nothing of before, what is there "now".
const Handler transact("Transact", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const Caller caller = server.CallerOf(asker);
    const std::string path = Tree::Clean(arguments["path"].Text());
    const Value now = ReadAllowed(server, caller, path), *before = arguments.Find("before");
    // As texts: a number or a letter may have changed its form on its way.
    if (!before || before->ToJson() != now.ToJson()) return Value::Members{{"now", now}};
    WriteAllowed(server, caller, {{path, &arguments["value"]}});
    return Value::Members{{"stored", server.tree.Read(path)}};
});

const Handler note("Note", [](Server& server, const Asker& asker, const Value& event) -> Value {
    server.sql.Do("INSERT INTO event(time, account, name, data) VALUES(?1, ?2, ?3, ?4)", server.Now(), server.CallerOf(asker).id,
                  event["name"].Text(), event["data"].ToJson());
    return {};
});
}  // namespace

}  // namespace services
