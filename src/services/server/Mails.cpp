#include "services/server/Mails.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include <openssl/evp.h>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"
#include "services/Accounts.h"
#include "services/Secrets.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

namespace {
// A header holds plain letters only: others stand in encoded words of up to 75.
std::string Encoded(const std::string& text) {
    constexpr std::size_t LONGEST = 45;  // bytes
    std::string words;
    for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
        end = std::min(begin + LONGEST, text.size());
        while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;  // within a letter
        unsigned char word[LONGEST * 4 / 3 + 1];
        EVP_EncodeBlock(word, reinterpret_cast<const unsigned char*>(&text[begin]), static_cast<int>(end - begin));
        words += (begin == 0 ? "=?UTF-8?B?" : "\n =?UTF-8?B?") + std::string(reinterpret_cast<const char*>(word)) + "?=";
    }
    return words;
}

std::string SentDate() {
    const std::time_t now = engine::DateTime::UtcNow().Milliseconds() / 1000;
    char text[40];
    return {text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S +0000", std::gmtime(&now))};
}

// The server's mail.json, with the program that sends, the address that mails come from, and the one that players reach the server at:
//     {"send": "/usr/sbin/sendmail -t", "from": "game@example.org", "server": "https://example.org:4433/#…"}
void Send(const Value& settings, const std::string& address, const std::string& text, const std::string& code) {
    const auto mayNameOthers = [](unsigned char letter) {
        return letter <= ' ' || std::string_view("\",:;<>()").find(letter) != std::string::npos;
    };
    if (std::ranges::any_of(address, mayNameOthers)) throw Refused(INVALID_EMAIL, "The e-mail address is badly formatted.");
    const std::string title = "Subject: ";
    const std::size_t subject = text.find(title) + title.size(), end = text.find('\n', subject);
    const std::string command = "./play --server '" + settings["server"].Text() + "' --mail-code " + code;
    const std::string mail = "From: " + settings["from"].Text() + "\nTo: " + address +
                             "\nSubject: " + Encoded(text.substr(subject, end - subject)) + "\nDate: " + SentDate() +
                             "\nMIME-Version: 1.0\nContent-Type: text/plain; charset=utf-8\nContent-Transfer-Encoding: 8bit" +
                             engine::Format(text.substr(end), command);
    // What can't be sent stays there. Nobody waits for it.
    const std::string path = Server::Folder() + "/outbox/" + RandomText(12) + ".txt";
    Files::Write(path, mail);
    setenv("MESSAGE", path.c_str(), /*overwrite=*/1);
    const std::string send = "(" + settings["send"].Text() + " <\"$MESSAGE\" && rm \"$MESSAGE\") &";
    if (std::system(send.c_str()) != 0) engine::Log::Error("not sent: " + path);
}
}  // namespace

void SendMail(const std::string& address, const std::string& name, const std::string& code) {
    const std::string text = Files::Read(engine::Content::Folder() + "/server/mails/" + name + ".txt");
    const std::string settings = Server::Folder() + "/mail.json";
    if (!Server::Folder().empty() && Files::Exists(settings)) Send(Value::Parse(Files::Read(settings), true), address, text, code);
    else Server::post(address, text, code);
}

}  // namespace services
