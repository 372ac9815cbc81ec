#include "services/online/OnlineFunctions.h"

#include <functional>
#include <unordered_map>

#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "services/Secrets.h"
#include "services/online/Line.h"
#include "services/online/OnlineAccounts.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

namespace {
std::string SignedIn(const Caller& caller) {
    if (caller.id.empty()) throw Refused(UNAUTHENTICATED, "UNAUTHENTICATED");
    return caller.id;
}

Value CheckServerStatus(Server&, const Caller&, const Value&) { return true; }
Value GetServerTimestamp(Server& server, const Caller&, const Value&) { return server.Now(); }

// Nine digits that no player has. They are the caller's from now on.
Value GetLatestID(Server& server, const Caller& caller, const Value&) {
    const std::string id = SignedIn(caller);
    for (;;) {
        std::string readable;
        while (readable.size() < 9)
            for (const char letter : RandomText(32))
                if (readable.size() < 9 && letter >= (readable.empty() ? '1' : '0') && letter <= '9') readable += letter;
        if (!server.tree.Read("UserID/" + readable).IsNull()) continue;
        server.tree.Write("UserID/" + readable, id);
        return readable;
    }
}

// Does an account with this address exist?
Value CompareFacebookAccount(Server& server, const Caller& caller, const Value& email) {
    SignedIn(caller);
    return server.sql.Query("SELECT 1 FROM account WHERE email = lower(?1)", email.ToText()).Next();
}

// Makes an account with this address, hands all that the caller's has over to it, and leaves in each old place where it went.
//     {"email": …, "password": …, "document": the save, "device": its id}
Value MoveAccount(Server& server, const Caller& caller, const Value& argument) {
    const std::string from = SignedIn(caller);
    if (!caller.isOnDevice) throw Refused(PERMISSION_DENIED, "The account is in use on another device.");
    const Value& document = argument["document"];
    if (!document.IsObject()) throw Refused(INVALID_ARGUMENT, "The save is missing.");

    const std::string to = NewEmailAccount(server, argument["email"].ToText(), argument["password"].ToText());
    const Value mark = MOVED_MARK + to;
    for (const std::string& path : server.rights.OwnNodes(from, server.tree)) {
        const Value record = server.tree.Read(path);
        if (record.IsNull()) continue;
        server.tree.Write(engine::ReplaceAll(path, from, to), record);
        server.tree.Write(path, path.starts_with("Leaderboard/") ? Value() : mark);  // all players read its lists
    }
    server.sql.Do("UPDATE file SET path = ?1 WHERE path = ?2", "UserIcons/" + to + ".jpg", "UserIcons/" + from + ".jpg");
    server.tree.Write("User/" + to, document);
    server.tree.Write("User/" + from, mark);
    server.tree.Write("DeviceID/" + to, argument["device"]);
    server.tree.Write("DeviceID/" + from, mark);
    server.sql.Do("INSERT OR REPLACE INTO binding(account, session) VALUES(?1, '')",
                  from);  // a device that still has it can't write over the mark
    const std::string readable = document["readable_id"].ToText();
    if (!readable.empty() && server.tree.Read("UserID/" + readable) == Value(from)) server.tree.Write("UserID/" + readable, to);
    return true;
}

using Function = Value (*)(Server&, const Caller&, const Value& argument);
const std::unordered_map<std::string, Function> FUNCTIONS{
    {"CheckServerStatus", &CheckServerStatus},
    {"GetServerTimestamp", &GetServerTimestamp},
    {"GetLatestID", &GetLatestID},
    {"CompareFacebookAccount", &CompareFacebookAccount},
    {"MoveAccount", &MoveAccount},
};
}  // namespace

void OnlineFunctions::Call(std::string name, Value argument, Reply<Value> reply) {
    Line::Ask<Value>("Call " + name, std::move(reply), [name, argument = std::move(argument), session = Session::token] {
        const auto found = FUNCTIONS.find(name);
        if (found == FUNCTIONS.end()) throw Refused(NOT_FOUND, "NOT_FOUND");
        Server& server = Server::Get();
        Value result;
        server.sql.Transaction([&] { result = found->second(server, server.CallerOf(session), argument); });
        return result;
    });
}

namespace {
// Letters of a file's path that nodes can't have are no matter here; what leads out of a folder is.
std::string CleanFile(const std::string& path) {
    const bool isPlain = !path.empty() && path.front() != '/' && path.back() != '/' && path.find("..") == std::string::npos &&
                         path.find("//") == std::string::npos;
    if (!isPlain) throw Refused(INVALID_ARGUMENT, "no file may be named \"" + path + "\"");
    return path;
}
}  // namespace

void OnlineFileStore::Get(std::string path, std::int64_t cap, Reply<std::string> reply) {
    Line::Ask<std::string>("Get file " + path, std::move(reply), [path, cap, session = Session::token] {
        Server& server = Server::Get();
        if (!server.rights.MayRead(server.CallerOf(session), "Files/" + CleanFile(path)))
            throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
        const std::string authored = engine::Content::Folder() + "/server/files/" + path;
        Sql::Run run = server.sql.Query("SELECT bytes FROM file WHERE path = ?1", path);
        const bool isStored = run.Next();
        if (!isStored && !Files::Exists(authored)) throw Refused(NOT_FOUND, "There is no file " + path);
        std::string bytes = isStored ? run.Text(0) : Files::Read(authored);
        if (static_cast<std::int64_t>(bytes.size()) > cap)
            throw Refused(RESOURCE_EXHAUSTED, path + " has " + std::to_string(bytes.size()) + " bytes, more than " + std::to_string(cap));
        return bytes;
    });
}

void OnlineFileStore::Put(std::string path, std::string bytes, Reply<> reply) {
    Line::Ask("Put file " + path, std::move(reply), [path, bytes = std::move(bytes), session = Session::token] {
        Server& server = Server::Get();
        if (!server.rights.MayWrite(server.CallerOf(session), "Files/" + CleanFile(path), bytes, server.tree))
            throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
        server.sql.Do("INSERT OR REPLACE INTO file(path, bytes) VALUES(?1, ?2)", path, bytes);
    });
}

}  // namespace services
