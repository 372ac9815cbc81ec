#pragma once

#include <cctype>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/Answer.h"

namespace engine {
class Fields;
}

namespace services {

// What an account shows to sign in.
struct Credential {
    static constexpr const char* EMAIL = "password";  // ids of the providers
    static constexpr const char* SOCIAL_NETWORK = "social";

    std::string provider;
    std::string email;
    std::string secret;  // the password, or the outside provider's token

    // As accounts compare it: without blanks, in small letters.
    static std::string CleanAddress(std::string address) {
        std::erase(address, ' ');
        for (char& letter : address) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        return address;
    }
    static Credential Email(std::string address, std::string password) { return {EMAIL, std::move(address), std::move(password)}; }
    static Credential Social(std::string token) { return {SOCIAL_NETWORK, {}, std::move(token)}; }
    void Describe(engine::Fields& f);
};

struct Account {
    std::string id;
    std::string email;  // empty for an anonymous one
    bool emailVerified = false;
    std::vector<std::string> providers;  // in the order they were linked; none: anonymous
    std::int64_t createdMS = 0;          // since 1970

    void Describe(engine::Fields& f);
};

// In the nodes of an account that has moved, before the new one's id.
constexpr const char* MOVED_MARK = "NewID: ";

// Why an account's request failed, beside the common codes.
enum AccountCode {
    EMAIL_ALREADY_IN_USE = 8,
    CREDENTIAL_ALREADY_IN_USE = 10,
    INVALID_EMAIL = 11,
    WRONG_PASSWORD = 12,
    PROVIDER_ALREADY_LINKED = 15,
    UNVERIFIED_EMAIL = 74,
    NO_SUCH_ACCOUNT = 101,
    WEAK_PASSWORD = 102,
    TOO_MANY_ATTEMPTS = 103,
    NOT_SIGNED_IN = 104,
    RECENT_SIGN_IN_NEEDED = 105,
    PROVIDER_NOT_LINKED = 106,
};

// Who plays. The account that signed in last is remembered between runs.
class Accounts {
public:
    virtual ~Accounts() = default;

    virtual std::optional<Account> Current() const = 0;

    // --- These end signed in, or as before. ---
    virtual void SignInAnonymously(Reply<Account> reply) = 0;  // a new account
    virtual void Create(std::string email, std::string password, Reply<Account> reply) = 0;
    // An outside credential that is new makes a new account.
    virtual void SignIn(Credential credential, Reply<Account> reply) = 0;
    virtual void SignOut() = 0;  // at once

    // --- Of the current account ---
    virtual void Link(Credential credential, Reply<Account> reply) = 0;
    virtual void Unlink(std::string provider, Reply<Account> reply) = 0;
    virtual void Reload(Reply<Account> reply) = 0;
    // Shows once more who it is, which deleting and changing the password or the address ask for.
    virtual void Reauthenticate(Credential credential, Reply<> reply) = 0;
    virtual void Delete(Reply<> reply) = 0;
    virtual void ChangePassword(std::string password, Reply<> reply) = 0;
    virtual void ChangeEmail(std::string address, Reply<> reply) = 0;  // sends a mail there; counts once that is confirmed

    virtual void SendPasswordReset(std::string email, Reply<> reply) = 0;
};

}  // namespace services
