#include "services/server/Mails.h"

#include <algorithm>
#include <cstdlib>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "services/Accounts.h"
#include "services/Secrets.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

void SendMail(const std::string& address, const std::string& name, const std::string& code) {
    const std::string text = Files::Read(engine::Content::Folder() + "/server/mails/" + name + ".txt");
    if (Server::post) return Server::post(address, text, code);
    const auto mayNameOthers = [](unsigned char letter) {
        return letter <= ' ' || std::string_view("\",:;<>()").find(letter) != std::string::npos;
    };
    if (std::ranges::any_of(address, mayNameOthers)) throw Refused(INVALID_EMAIL, "The e-mail address is badly formatted.");

    std::string server = Server::address, send;
    if (const std::string path = Server::Folder() + "/mail.json"; Files::Exists(path)) {
        const Value settings = Value::Parse(Files::Read(path), /*authored=*/true);
        server = settings["server"].Text();
        send = settings["send"].Text();
    }
    const std::size_t subject = text.find(' ') + 1, end = text.find('\n');
    const std::string title = ToBase64(text.substr(subject, end - subject));  // a header holds plain letters only; here up to 45 bytes
    const std::string path = Server::Folder() + "/outbox/" + std::to_string(Server::Get().Now()) + "-" + RandomText(4) + ".txt";
    Files::Write(path, "To: " + address + "\nSubject: =?UTF-8?B?" + title +
                           "?=\nMIME-Version: 1.0\nContent-Type: text/plain; charset=utf-8\nContent-Transfer-Encoding: 8bit" +
                           engine::Format(text.substr(end), "./play --server '" + server + "' --mail-code " + code));
    if (send.empty()) return;
    // Nobody waits for it, and nothing that a player has written reaches the shell.
    if (std::system(("(" + send + " <\"" + path + "\" && rm \"" + path + "\") &").c_str()) != 0) engine::Log::Error("not sent: " + path);
}

}  // namespace services
