#include "services/server/Mails.h"

#include <algorithm>
#include <cstdlib>

#include <openssl/evp.h>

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

namespace {
// A header holds plain letters only. All from the first word with another one, up to 45 bytes, stands encoded on a line of its own.
std::string Encoded(const std::string& header) {
    const auto other = std::ranges::find_if(header, [](unsigned char letter) { return letter > '~'; });
    if (other == header.end()) return header;
    const std::size_t blank = header.rfind(' ', static_cast<std::size_t>(other - header.begin()));
    const std::string words = header.substr(blank + 1);
    std::string encoded(2 * words.size() + 3, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()), reinterpret_cast<const unsigned char*>(words.data()),
                    static_cast<int>(words.size()));
    return header.substr(0, blank) + "\n =?UTF-8?B?" + encoded.c_str() + "?=";
}
}  // namespace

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
    const std::size_t title = text.find('\n');
    const std::string path = Server::Folder() + "/outbox/" + std::to_string(Server::Get().Now()) + "-" + RandomText(4) + ".txt";
    Files::Write(path, "To: " + address + "\n" + Encoded(text.substr(0, title)) +
                           "\nMIME-Version: 1.0\nContent-Type: text/plain; charset=utf-8\nContent-Transfer-Encoding: 8bit" +
                           engine::Format(text.substr(title), "./play --server '" + server + "' --mail-code " + code));
    if (send.empty()) return;
    // Nobody waits for it, and nothing that a player has written reaches the shell.
    if (std::system(("(" + send + " <\"" + path + "\" && rm \"" + path + "\") &").c_str()) != 0) engine::Log::Error("not sent: " + path);
}

}  // namespace services
