#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "services/Secrets.h"
#include "services/embedded/desktop/Desktop.h"
#include "services/online/Way.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

namespace {
std::string Quoted(std::string word) {  // for the shell
    for (std::size_t at = 0; (at = word.find('\'', at)) != word.npos; at += 4) word.replace(at, 1, "'\\''");
    return "'" + word + "'";
}

// A mail opens on the player's desktop if the server is his own. One that others share hands it to nobody, and its reader may have another
// program than the one that asked.
void Post(const std::string& address, const std::string& text, const std::string& code) {
    const std::string folder = Server::Folder().empty() ? Files::DataFolder() : std::filesystem::absolute(Server::Folder()).string();
    const bool isOwn = !Desktop::program.empty() && Server::Folder() == Files::DataFolder() + "/server";
    const std::string command = (isOwn ? Quoted(Desktop::program) : "./play") + " --server " + Quoted(folder) + " --mail-code " + code;
    const std::string path = folder + "/outbox/" + std::to_string(Server::Get().Now()) + "-" + RandomText(4) + ".txt";
    Files::Write(path, "To: " + address + "\n" + engine::Format(text, command));
    if (!isOwn) return;
    engine::Log::Warning("a mail: " + path);  // for who has no program that opens it
    Desktop::Open(path);
}

// The server within this process. Changes of other processes are looked for ten times a second.
class OwnServer : public Way {
public:
    OwnServer() { Server::post = &Post; }

    std::future<Value> Ask(const Request& request) override {
        std::promise<Value> answer;
        answer.set_value(Serve(Server::Get(), request.asker, request.name, request.arguments));
        return answer.get_future();
    }

    std::int64_t State() override {
        constexpr double LOOK_INTERVAL = 0.1;  // seconds
        Sql& sql = Server::Get().sql;
        if (engine::Time::real >= nextLook) {
            nextLook = engine::Time::real + LOOK_INTERVAL;
            const std::int64_t now = sql.Version();
            if (std::exchange(version, now) != now) ++state;
        }
        const int now = sql.Changes();
        if (std::exchange(changes, now) != now) ++state;
        return state;
    }

private:
    std::int64_t state = 0;
    int changes = 0;           // by this game, when it was looked at last
    std::int64_t version = 0;  // by others
    double nextLook = 0;       // real time
};
}  // namespace

std::unique_ptr<Way> Way::ToOwnServer() { return std::make_unique<OwnServer>(); }

}  // namespace services
