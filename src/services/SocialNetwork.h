#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/records/Value.h"
#include "services/Answer.h"

namespace services {

// The player's account at a social network.
class SocialNetwork {
public:
    struct Token {
        std::string text;
        std::vector<std::string> permissions;
    };

    virtual ~SocialNetwork() = default;

    virtual bool IsInitialised() const = 0;
    virtual void Init(Reply<> reply) = 0;  // afterwards IsInitialised tells whether it worked
    virtual std::optional<Token> CurrentToken() const = 0;
    // Asks the player. No token and no failure: an empty answer of the network.
    virtual void LogIn(std::vector<std::string> permissions, Reply<std::optional<Token>> reply) = 0;
    virtual void Query(std::string path, Reply<engine::Value> reply) = 0;

    // --- Events. They throw while it isn't initialised. ---
    virtual void Activate() = 0;
    virtual void LogPurchase(float price, const std::string& currency, const engine::Value& parameters) = 0;
    virtual void LogEvent(const std::string& name, float value, const engine::Value& parameters) = 0;
};

}  // namespace services
