#pragma once

#include <string>
#include <vector>

#include "services/Analytics.h"
#include "services/Sharing.h"
#include "services/SocialNetwork.h"
#include "services/WebPages.h"

namespace services {

// Kept in the server's database, and in the log.
class EmbeddedAnalytics : public Analytics {
public:
    void Start() override;
    void Progress(Progression status, std::string_view first, std::string_view second, std::string_view third) override;
    void Spend(std::string_view currency, float amount, std::string_view itemType, std::string_view itemId) override;
};

// Asks no network: it stands for one that knows whoever uses this computer, and lets him choose on a sheet of its own.
class EmbeddedSocialNetwork : public SocialNetwork {
public:
    bool IsInitialised() const override { return isInitialised; }
    void Init(Reply<> reply) override;
    std::optional<Token> CurrentToken() const override;
    void LogIn(std::vector<std::string> permissions, Reply<std::optional<Token>> reply) override;
    void Query(std::string path, Reply<engine::Value> reply) override;
    // Events are kept as those of the analytics.
    void Activate() override { Note("activate", engine::Value::EmptyObject()); }
    void LogPurchase(float price, const std::string& currency, const engine::Value& parameters) override;
    void LogEvent(const std::string& name, float value, const engine::Value& parameters) override;

private:
    void Note(const std::string& event, const engine::Value& data) const;

    bool isInitialised = false;
};

// Without a desktop addresses are only logged.
class SystemBrowser : public WebPages {
public:
    bool Open(const std::string& address) override;
};

// Keeps a copy of each file, under a name that is free. Without a desktop the folder lies in the game's data.
class PicturesFolder : public Sharing {
public:
    std::optional<std::string> Share(const std::string& file) override;
};

}  // namespace services
