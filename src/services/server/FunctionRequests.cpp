// Operations that the game may run on the server, and its files.
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "services/Accounts.h"
#include "services/Secrets.h"
#include "services/server/AccountRequests.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

namespace {
Caller Player(Server& server, const Asker& asker) {
    const Caller caller = server.CallerOf(asker);
    if (caller.id.empty()) throw Refused(UNAUTHENTICATED, "UNAUTHENTICATED");
    return caller;
}

const Handler checkServerStatus("CheckServerStatus", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value&) -> Value {
    server.CallerOf(asker);
    return true;
});

const Handler getServerTimestamp("GetServerTimestamp", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value&) -> Value {
    server.CallerOf(asker);
    return server.Now();
});

// Nine digits that no player has. They are the caller's from now on.
const Handler getLatestID("GetLatestID", [](Server& server, const Asker& asker, const Value&) -> Value {
    const Caller caller = Player(server, asker);
    for (;;) {
        std::string readable;
        while (readable.size() < 9)
            for (const char letter : RandomText(32))
                if (readable.size() < 9 && letter >= (readable.empty() ? '1' : '0') && letter <= '9') readable += letter;
        if (!server.tree.Read("UserID/" + readable).IsNull()) continue;
        server.tree.Write("UserID/" + readable, caller.id);
        return readable;
    }
});

// Makes an account with this address, hands all that the caller's has over to it, and leaves in each old place where it went.
//     {"email": …, "password": …, "document": the save, "device": its id}
const Handler moveAccount("MoveAccount", [](Server& server, const Asker& asker, const Value& argument) -> Value {
    const std::string from = WhoseLogin(server, asker);
    if (!server.CallerOf(asker).isOnDevice) throw Refused(PERMISSION_DENIED, "The account is in use on another device.");
    const Value& document = argument["document"];
    if (!document.IsObject()) throw Refused(INVALID_ARGUMENT, "The save is missing.");

    const std::string to = NewEmailAccount(server, asker, argument["email"].ToText(), argument["password"].ToText());
    if (!server.rights.MayWrite({.id = to, .isOnDevice = true}, "User/" + to, document, server.tree))
        throw Refused(PERMISSION_DENIED, "The save is too large.");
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
    // A device that still has it can't write over the mark.
    server.sql.Do("INSERT OR REPLACE INTO binding(account, session) VALUES(?1, '')", from);
    const std::string readable = document["readable_id"].ToText();
    if (!readable.empty() && server.tree.Read("UserID/" + readable) == Value(from)) server.tree.Write("UserID/" + readable, to);
    return true;
});

// --- Files ---

// Letters of a file's path that nodes can't have are no matter here; what leads out of a folder is.
std::string CleanFile(const std::string& path) {
    const bool isPlain = !path.empty() && path.front() != '/' && path.back() != '/' && path.find("..") == std::string::npos &&
                         path.find("//") == std::string::npos;
    if (!isPlain) throw Refused(INVALID_ARGUMENT, "no file may be named \"" + path + "\"");
    return path;
}

const Handler getFile("GetFile", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const std::string path = CleanFile(arguments["path"].Text());
    if (!server.rights.MayRead(server.CallerOf(asker), "Files/" + path)) throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    const std::string authored = engine::Content::Folder() + "/server/files/" + path;
    Sql::Run run = server.sql.Query("SELECT bytes FROM file WHERE path = ?1", path);
    const bool isStored = run.Next();
    if (!isStored && !Files::Exists(authored)) throw Refused(NOT_FOUND, "There is no file " + path);
    std::string bytes = isStored ? run.Text(0) : Files::Read(authored);
    const std::int64_t size = static_cast<std::int64_t>(bytes.size()), cap = arguments["cap"].Whole();
    if (size > cap) throw Refused(RESOURCE_EXHAUSTED, path + " has " + std::to_string(size) + " bytes, more than " + std::to_string(cap));
    return ToBase64(bytes);
});

const Handler putFile("PutFile", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const std::string path = CleanFile(arguments["path"].Text());
    const std::string bytes = FromBase64(arguments["bytes"].Text());
    if (!server.rights.MayWrite(server.CallerOf(asker), "Files/" + path, bytes, server.tree))
        throw Refused(PERMISSION_DENIED, "Permission denied: " + path);
    server.sql.Do("INSERT OR REPLACE INTO file(path, bytes) VALUES(?1, ?2)", path, bytes);
    return {};
});
}  // namespace

}  // namespace services
