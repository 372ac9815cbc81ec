#include "services/online/OnlineAccounts.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/records/Fields.h"
#include "engine/records/Files.h"
#include "services/Device.h"
#include "services/online/Line.h"
#include "services/online/Way.h"
#include "services/server/AccountRequests.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;
using engine::Value;

namespace {
std::string SessionFile() { return Files::DataFolder() + "/session"; }

Account AccountIn(const Value& answer) {
    Account account;
    engine::FromValue(answer, account);
    return account;
}

// No start waits for a server elsewhere, so the device remembers the account, too.
void Remember(const std::string& session, const Value& account) {
    Files::Write(SessionFile(), session + (Way::address.empty() ? "" : account.ToJson()));
}
}  // namespace

OnlineAccounts::OnlineAccounts() {
    const auto remembered = [this] {
        const std::string stored = Files::Read(SessionFile());
        const std::size_t end = std::min(stored.find('{'), stored.size());
        Session::token = stored.substr(0, end);
        if (end < stored.size()) current = AccountIn(Value::Parse(stored.substr(end)));
    };
    if (Files::Exists(SessionFile())) engine::World::Try("the session", remembered);
    Resume();
}

// Finds whose the remembered session is. While the server can't be asked, it stays remembered.
void OnlineAccounts::Resume() const {
    if (current || Session::token.empty() || !Way::address.empty()) return;
    try {
        current = AccountIn(Request("Reload")(/*waits=*/true));
    } catch (const Refused&) {
        Forget();
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("the server can't be reached: ") + error.what());
    }
}

std::optional<Account> OnlineAccounts::Current() const {
    Resume();
    return current;
}

// The device remembers the session once the server has it: whoever is cut off in between stays who he was.
Account OnlineAccounts::Enter(const Value& entered) {
    const std::string& session = entered["session"].Text();
    Remember(session, entered["account"]);
    Session::token = session;
    current = AccountIn(entered["account"]);
    return *current;
}

void OnlineAccounts::Forget() const {
    Files::Remove(SessionFile());
    Session::token.clear();
    current.reset();
}

void OnlineAccounts::AskToEnter(std::string what, Request request, Reply<Account> reply) {
    Line::Ask<Account>(std::move(what), std::move(reply), [this, request = std::move(request)]() mutable { return Enter(request()); });
}

// Answers the account as it is now. Meanwhile the player may have signed out, or in elsewhere.
void OnlineAccounts::AskOfCurrent(std::string what, Request request, Reply<Account> reply) {
    Line::Ask<Account>(std::move(what), std::move(reply), [this, request = std::move(request)]() mutable {
        const Value answer = request();
        const Account account = AccountIn(answer);
        if (request.asker.session != Session::token) return account;
        current = account;
        if (!Way::address.empty()) Remember(Session::token, answer);
        return account;
    });
}

void OnlineAccounts::SignInAnonymously(Reply<Account> reply) {
    AskToEnter("SignInAnonymously", Request("SignInAnonymously"), std::move(reply));
}

void OnlineAccounts::Create(std::string email, std::string password, Reply<Account> reply) {
    AskToEnter("Create account", Request("Create", Value::Members{{"email", email}, {"password", password}}), std::move(reply));
}

void OnlineAccounts::SignIn(Credential credential, Reply<Account> reply) {
    AskToEnter("SignIn " + credential.provider, Request("SignIn", engine::ToValue(credential)), std::move(reply));
}

// The server keeps the session, until a new password ends it: another device that was set up from a copy of this one's data has the same.
void OnlineAccounts::SignOut() { Forget(); }

void OnlineAccounts::Link(Credential credential, Reply<Account> reply) {
    AskOfCurrent("Link " + credential.provider, Request("Link", engine::ToValue(credential)), std::move(reply));
}

void OnlineAccounts::Unlink(std::string provider, Reply<Account> reply) {
    AskOfCurrent("Unlink " + provider, Request("Unlink", Value::Members{{"provider", provider}}), std::move(reply));
}

void OnlineAccounts::Reload(Reply<Account> reply) { AskOfCurrent("Reload account", Request("Reload"), std::move(reply)); }

void OnlineAccounts::Reauthenticate(Credential credential, Reply<> reply) {
    Line::Ask("Reauthenticate", std::move(reply), [this, request = Request("Reauthenticate", engine::ToValue(credential))]() mutable {
        const Value entered = request();
        if (request.asker.session != Session::token) throw Refused(NOT_SIGNED_IN, "The player has signed out.");
        Enter(entered);
    });
}

// The device forgets the session once the server has done so: a full disk may yet stop it.
void OnlineAccounts::Delete(Reply<> reply) {
    Line::Ask("Delete account", std::move(reply), [this, request = Request("Delete")]() mutable {
        request();
        if (request.asker.session == Session::token) Forget();
    });
}

void OnlineAccounts::ChangePassword(std::string password, Reply<> reply) {
    Line::Ask("ChangePassword", std::move(reply), Request("ChangePassword", Value::Members{{"password", password}}));
}

void OnlineAccounts::ChangeEmail(std::string address, Reply<> reply) {
    Line::Ask("ChangeEmail", std::move(reply), Request("ChangeEmail", Value::Members{{"email", address}}));
}

void OnlineAccounts::SendPasswordReset(std::string email, Reply<> reply) {
    Line::Ask("SendPasswordReset", std::move(reply), Request("SendPasswordReset", Value::Members{{"email", email}}));
}

void MakeOperator(const std::string& email, const std::string& password) {
    if (!Way::address.empty()) throw std::runtime_error("An operator is made on the server's machine, with --server and its folder.");
    MakeOperator(Server::Get(), email, password, Device::Id());
}

void UseMailCode(const std::string& code, const std::string& newPassword) {
    Request("UseMailCode", Value::Members{{"code", code}, {"password", newPassword}})(/*waits=*/true);
}

bool NeedsNewPassword(const std::string& code) {
    return Request("NeedsNewPassword", Value::Members{{"code", code}})(/*waits=*/true).Bool();
}

}  // namespace services
