#include "services/embedded/DeviceServices.h"

#include <filesystem>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/records/Files.h"
#include "services/embedded/Line.h"
#include "services/embedded/Server.h"
#include "services/embedded/desktop/Desktop.h"

namespace services {

using engine::Files;
using engine::Log;
using engine::Value;

namespace {
void Keep(const std::string& name, const Value& data) {
    Log::Info("analytics: " + name + " " + data.ToJson());
    Line::Ask("Analytics " + name, {}, [name, data, session = Session::token] {
        Server& server = Server::Get();
        server.sql.Do("INSERT INTO event(time, account, name, data) VALUES(?1, ?2, ?3, ?4)", server.Now(), server.CallerOf(session).id,
                      name, data.ToJson());
    });
}
}  // namespace

void EmbeddedAnalytics::Start() { Keep("start", Value::EmptyObject()); }

void EmbeddedAnalytics::Progress(Progression status, std::string_view first, std::string_view second, std::string_view third) {
    Keep("progression", Value::Array{engine::NameOf(status), first, second, third});
}

void EmbeddedAnalytics::Spend(std::string_view currency, float amount, std::string_view itemType, std::string_view itemId) {
    Keep("sink", Value::Array{currency, amount, itemType, itemId});
}

void EmbeddedSocialNetwork::Init(Reply<> reply) {
    Line::Ask("Init social network", std::move(reply), [] {
        if (testToken.empty()) throw Refused(FAILED_PRECONDITION, "The social network is not initialised.");
    });
}

std::optional<SocialNetwork::Token> EmbeddedSocialNetwork::CurrentToken() const {
    if (testToken.empty()) return {};
    return Token{testToken, {"email", "public_read"}};
}

void EmbeddedSocialNetwork::LogIn(std::vector<std::string>, Reply<std::optional<Token>> reply) {
    Line::Ask<std::optional<Token>>("LogIn social network", std::move(reply), [this] {
        if (testToken.empty()) throw Refused(FAILED_PRECONDITION, "The social network is not initialised.");
        return CurrentToken();
    });
}

void EmbeddedSocialNetwork::Query(std::string path, Reply<Value> reply) {
    Line::Ask<Value>("Query " + path, std::move(reply), [] {
        if (testToken.empty()) throw Refused(FAILED_PRECONDITION, "The social network is not initialised.");
        return Value(Value::Members{{"email", testEmail}});
    });
}

void EmbeddedSocialNetwork::LogPurchase(float price, const std::string& currency, const Value& parameters) {
    Note("purchase " + Value(price).ToJson() + " " + currency + " " + parameters.ToJson());
}
void EmbeddedSocialNetwork::LogEvent(const std::string& name, float value, const Value& parameters) {
    Note(name + " " + Value(value).ToJson() + " " + parameters.ToJson());
}

void EmbeddedSocialNetwork::Note(const std::string& event) {
    if (testToken.empty()) throw std::runtime_error("the social network is not initialised");
    events.push_back(event);
}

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
