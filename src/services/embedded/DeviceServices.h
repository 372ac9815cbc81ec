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

// There is none here: it never gets initialised, unless a test gives it a player.
class EmbeddedSocialNetwork : public SocialNetwork {
public:
    static inline std::string testToken;  // not empty: it works, and this player is logged in
    static inline std::string testEmail;
    static inline std::vector<std::string> events;  // that were logged, while it works

    bool IsInitialised() const override { return !testToken.empty(); }
    void Init(Reply<> reply) override;
    std::optional<Token> CurrentToken() const override;
    void LogIn(std::vector<std::string> permissions, Reply<std::optional<Token>> reply) override;
    void Query(std::string path, Reply<engine::Value> reply) override;
    void Activate() override { Note("activate"); }
    void LogPurchase(float price, const std::string& currency, const engine::Value& parameters) override;
    void LogEvent(const std::string& name, float value, const engine::Value& parameters) override;

private:
    static void Note(const std::string& event);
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
