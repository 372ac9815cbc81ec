#pragma once

#include <map>
#include <string>
#include <vector>

#include "services/Analytics.h"
#include "services/Notifications.h"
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

// Kept in the data folder; delivered when their time has come.
class EmbeddedNotifications : public Notifications {
public:
    EmbeddedNotifications();

    void RegisterChannel(const Channel& channel) override;
    int Schedule(const Message& message, const std::string& channel) override;
    void Update(int id, const Message& message, const std::string& channel) override;
    Status StatusOf(int id) override;
    void Cancel(int id) override;
    void CancelAll() override;

private:
    void Save();

    int last = 0;            // id that was given out
    engine::Value channels;  // by id
    engine::Value messages;  // by id
};

class SystemBrowser : public WebPages {
public:
    static inline bool isAllowed = false;  // the window's host sets it; without, addresses are only logged

    bool Open(const std::string& address) override;
};

// Keeps a copy of each file, under a name that is free.
class PicturesFolder : public Sharing {
public:
    static inline bool isPlayersOwn = false;  // the window's host sets it; without, the folder lies in the game's data

    std::optional<std::string> Share(const std::string& file) override;
};

}  // namespace services
