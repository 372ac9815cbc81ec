#pragma once

#include <optional>
#include <string>

#include "services/Accounts.h"

namespace services {

struct Request;

// The server's accounts. The session that lets the player in again lies in the data folder; its secret is stored on the server as a hash
// only.
class OnlineAccounts : public Accounts {
public:
    OnlineAccounts();

    std::optional<Account> Current() const override;
    void SignInAnonymously(Reply<Account> reply) override;
    void Create(std::string email, std::string password, Reply<Account> reply) override;
    void SignIn(Credential credential, Reply<Account> reply) override;
    void SignOut() override;
    void Link(Credential credential, Reply<Account> reply) override;
    void Unlink(std::string provider, Reply<Account> reply) override;
    void Reload(Reply<Account> reply) override;
    void Reauthenticate(Credential credential, Reply<> reply) override;
    void Delete(Reply<> reply) override;
    void ChangePassword(std::string password, Reply<> reply) override;
    void ChangeEmail(std::string address, Reply<> reply) override;
    void SendPasswordReset(std::string email, Reply<> reply) override;

private:
    void AskToEnter(std::string what, Request request, Reply<Account> reply);
    void AskOfCurrent(std::string what, Request request, Reply<Account> reply);
    Account Enter(const engine::Value& entered);  // what the server has answered
    void Resume() const;
    void Forget() const;

    mutable std::optional<Account> current;  // none also as long as the server couldn't be asked
};

// Gives the account with that address and password the right to write anywhere; it is made if there is none. Throws when it can't.
void MakeOperator(const std::string& email, const std::string& password);

// What a mail's code does: confirms an address, or lets a new password be set. Throws when it can't.
void UseMailCode(const std::string& code, const std::string& newPassword);
bool NeedsNewPassword(const std::string& code);

}  // namespace services
