#include "services/embedded/DeviceServices.h"

#include <filesystem>
#include <stdexcept>

#include <pwd.h>
#include <unistd.h>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/embedded/Sheet.h"
#include "services/embedded/desktop/Desktop.h"
#include "services/online/Line.h"
#include "services/online/Way.h"

namespace services {

using engine::Files;
using engine::Log;
using engine::Value;

namespace {
void Keep(const std::string& name, const Value& data) {
    Log::Info("analytics: " + name + " " + data.ToJson());
    Line::Ask("Analytics " + name, {}, Request("Note", Value::Members{{"name", name}, {"data", data}}));
}
}  // namespace

void EmbeddedAnalytics::Start() { Keep("start", Value::EmptyObject()); }

void EmbeddedAnalytics::Progress(Progression status, std::string_view first, std::string_view second, std::string_view third) {
    Keep("progression", Value::Array{engine::NameOf(status), first, second, third});
}

void EmbeddedAnalytics::Spend(std::string_view currency, float amount, std::string_view itemType, std::string_view itemId) {
    Keep("sink", Value::Array{currency, amount, itemType, itemId});
}

// --- The social network ---

namespace {
class SocialSheet : public Sheet {
public:
    engine::Ref<engine::Text> note;

    void Describe(engine::Fields& f) override {
        Sheet::Describe(f);
        FIELDS(note);
    }
};
REGISTER(SocialSheet);

// Holds the token of whoever has logged in on this device.
std::string LoginFile() { return Files::DataFolder() + (Way::address.empty() ? "/social" : "/social-secret"); }

std::string MemberName() {
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_name : "player";
}

// Each user of a computer is one member, whichever folder he plays in. The token begins with the computer: who has taken his folder along
// to another one stays who he was. Strangers could work that out, so a server that they reach is shown a secret of this folder instead.
std::string TokenOfMember() {
    constexpr const char* COMPUTER_ID = "/etc/machine-id";
    const std::string last = Files::Exists(LoginFile()) ? Files::Read(LoginFile()) : "";
    if (!Way::address.empty()) return last.empty() ? RandomText(43) : last;
    const std::string known = Files::Exists(COMPUTER_ID) ? Files::Read(COMPUTER_ID) : "";
    const std::string id = known.empty() ? Device::model : known;  // a container may have only a name
    const std::string computer = HashToken(id);
    const bool isFromAnother = !last.empty() && !last.starts_with(computer);
    return isFromAnother ? last : computer + HashToken(id + std::to_string(getuid()));
}
}  // namespace

void EmbeddedSocialNetwork::Init(Reply<> reply) {
    Line::Ask("Init social network", std::move(reply), [this] { isInitialised = true; });
}

std::optional<SocialNetwork::Token> EmbeddedSocialNetwork::CurrentToken() const {
    if (!Files::Exists(LoginFile())) return {};
    return Token{TokenOfMember(), {"email"}};
}

void EmbeddedSocialNetwork::LogIn(std::vector<std::string>, Reply<std::optional<Token>> reply) {
    const engine::Ref<engine::Object> view = Instantiate(engine::Content::GetTemplate("SocialSheet"));
    KeepAcrossScenes(view);
    const engine::Ref<SocialSheet> sheet = view->GetComponent<SocialSheet>();
    sheet->note->SetTerm("Social_Sheet_Note", {MemberName()});
    sheet->answer = [this, reply = std::move(reply)](bool isWanted) {
        if (!isWanted) return reply(Answer::Cancelled(), {});
        Line::Ask<std::optional<Token>>("LogIn social network", reply, [this] {
            Files::Write(LoginFile(), TokenOfMember());
            return CurrentToken();
        });
    };
}

void EmbeddedSocialNetwork::Query(std::string path, Reply<Value> reply) {
    Line::Ask<Value>("Query " + path, std::move(reply), [this] {
        if (!CurrentToken()) throw Refused(UNAUTHENTICATED, "Nobody is logged in to the social network.");
        return Value(Value::Members{{"email", MemberName() + "@localhost"}});
    });
}

void EmbeddedSocialNetwork::LogPurchase(float price, const std::string& currency, const Value& parameters) {
    Note("purchase", Value::Array{price, currency, parameters});
}
void EmbeddedSocialNetwork::LogEvent(const std::string& name, float value, const Value& parameters) {
    Note(name, Value::Array{value, parameters});
}

void EmbeddedSocialNetwork::Note(const std::string& event, const Value& data) const {
    if (!isInitialised) throw std::runtime_error("the social network is not initialised");
    Keep("social " + event, data);
}

// --- The desktop ---

bool SystemBrowser::Open(const std::string& address) {
    const bool isPage = address.starts_with("https://") || address.starts_with("http://") || address.starts_with("mailto:");
    Log::Info((isPage ? "open " : "not opened: ") + address);
    return isPage && (Desktop::program.empty() || Desktop::Open(address));
}

std::optional<std::string> PicturesFolder::Share(const std::string& file) {
    const std::filesystem::path original(file), folder = Desktop::program.empty() ? Files::DataFolder() + "/Pictures" : Desktop::Pictures();
    try {
        std::filesystem::path copy = folder / original.filename();
        for (int number = 2; Files::Exists(copy); ++number)
            copy = folder / (original.stem().string() + " " + std::to_string(number) + original.extension().string());
        Files::Write(copy, Files::Read(file));
        return copy.string();
    } catch (const std::exception& problem) {
        Log::Error("not shared: " + std::string(problem.what()));
        return std::nullopt;
    }
}

}  // namespace services
