#include "services/server/AccountRequests.h"

#include <algorithm>
#include <cstdlib>

#include "engine/records/Fields.h"
#include "services/Accounts.h"
#include "services/Secrets.h"
#include "services/server/Allowance.h"
#include "services/server/Mails.h"
#include "services/server/Server.h"

namespace services {

using engine::Value;

namespace {
constexpr std::int64_t MINUTE = 60000;  // ms
constexpr std::int64_t PROOF_HOLDS = 5 * MINUTE;
constexpr int FREE_ATTEMPTS = 5;  // with a wrong password, before each costs a wait

// A school or a mobile provider may have one address for all.
Allowance newAccounts(250, 24 * 60 * MINUTE);  // each may stand in the rankings, which everybody reads
Allowance guesses(100, 60 * MINUTE);           // whose an address is, and which password it has: that takes 50 ms
Allowance mails(5, 60 * MINUTE);               // from an origin, and to an address

std::string CleanAddress(std::string address) {
    address = Credential::CleanAddress(std::move(address));
    const std::size_t at = address.find('@');
    if (at == 0 || at == std::string::npos || at + 1 == address.size() || address.size() > 254)
        throw Refused(INVALID_EMAIL, "The e-mail address is badly formatted.");
    return address;
}

// As it is stored.
std::string NewPassword(Server& server, const Asker& asker, const std::string& password) {
    const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
    if (std::ranges::count_if(password, beginsCharacter) < 6) throw Refused(WEAK_PASSWORD, "The password needs six characters or more.");
    guesses.Use(asker.origin, server.Now());
    return HashPassword(password);
}

std::string NewAccount(Server& server, const Asker& asker) {
    newAccounts.Use(asker.origin, server.Now());
    const std::string id = RandomText(28);
    server.sql.Do("INSERT INTO account(id, verified, operator, created, failures, nextTry) VALUES(?1, 0, 0, ?2, 0, 0)", id, server.Now());
    return id;
}

Account Find(Server& server, const std::string& id) {
    Account account;
    Sql::Run run = server.sql.Query("SELECT id, email, verified, created FROM account WHERE id = ?1", id);
    if (!run.Next()) throw Refused(NO_SUCH_ACCOUNT, "There is no such account.");
    account.id = run.Text(0);
    account.email = run.Text(1);
    account.emailVerified = run.Whole(2) != 0;
    account.createdMS = run.Whole(3);
    Sql::Run providers = server.sql.Query("SELECT provider FROM provider WHERE account = ?1 ORDER BY rowid", id);
    while (providers.Next()) account.providers.push_back(providers.Text(0));
    return account;
}

// Who has shown a password there, or set it, can't be kept out by those who guess elsewhere.
void KnowDevice(Server& server, const std::string& account, const std::string& device) {
    server.sql.Do("INSERT OR IGNORE INTO device(account, id, failures, nextTry) VALUES(?1, ?2, 0, 0)", account, device);
}

// Each failure above the free ones doubles the wait, up to a quarter of an hour.
std::int64_t WaitAfter(int failures) {
    return failures < FREE_ATTEMPTS ? 0 : std::min<std::int64_t>(15 * MINUTE, 1000LL << std::min(failures - FREE_ATTEMPTS, 20));
}

// Wrong passwords for an account: those of a device that has signed in to it before, or those of all others together. So a stranger who
// guesses can't keep its owner out.
struct Attempts {
    std::string account, device;
    bool isKnownDevice = false;
    int failures = 0;
    std::int64_t nextTry = 0;

    Attempts(Server& server, const std::string& id, const std::string& device, int others, std::int64_t othersNext)
        : account(id), device(device), failures(others), nextTry(othersNext) {
        Sql::Run run = server.sql.Query("SELECT failures, nextTry FROM device WHERE account = ?1 AND id = ?2", id, device);
        isKnownDevice = run.Next();
        if (!isKnownDevice) return;
        failures = static_cast<int>(run.Whole(0));
        nextTry = run.Whole(1);
    }
    void Store(Server& server, int count) const {
        const std::int64_t next = server.Now() + WaitAfter(count);
        if (isKnownDevice)
            server.sql.Do("UPDATE device SET failures = ?3, nextTry = ?4 WHERE account = ?1 AND id = ?2", account, device, count, next);
        else server.sql.Do("UPDATE account SET failures = ?2, nextTry = ?3 WHERE id = ?1", account, count, next);
    }
};

// A player's own server may have become one for others, who could work out what it knows him by (`TokenOfMember`).
std::string SubjectOf(const Asker& asker, const Credential& credential) {
    return HashToken((asker.origin.empty() ? "" : "from elsewhere: ") + credential.secret);
}

// His own server has nothing to hide from the player: he may look here for an account that he made on another computer.
void ExpectSomeAddress(Server& server) {
    if (Server::IsOwn() && !server.sql.Query("SELECT 1 FROM account WHERE email IS NOT NULL").Next())
        throw Refused(NO_SUCH_ACCOUNT, "No account here has an address.");
}

// Whose credential it is; empty: nobody's. Throws for a wrong one, in the same words whether the address is known or not.
std::string OwnerOf(Server& server, const Asker& asker, const Credential& credential) {
    if (credential.provider != Credential::EMAIL) {
        if (credential.secret.empty()) throw Refused(INVALID_ARGUMENT, "The credential is empty.");
        if (credential.provider != Credential::SOCIAL_NETWORK) throw Refused(INVALID_ARGUMENT, "There is no such provider.");
        Sql::Run run = server.sql.Query("SELECT account FROM provider WHERE provider = ?1 AND subject = ?2", credential.provider,
                                        SubjectOf(asker, credential));
        return run.Next() ? run.Text(0) : std::string();
    }
    const std::string address = CleanAddress(credential.email);
    std::string id, stored;
    int failures = 0;
    std::int64_t nextTry = 0;
    if (Sql::Run run = server.sql.Query("SELECT id, password, failures, nextTry FROM account WHERE email = ?1", address); run.Next()) {
        id = run.Text(0);
        stored = run.Text(1);
        failures = static_cast<int>(run.Whole(2));
        nextTry = run.Whole(3);
    }
    if (id.empty()) ExpectSomeAddress(server);
    const Attempts attempts(server, id, asker.device, failures, nextTry);
    const std::int64_t left = attempts.nextTry - server.Now();  // more than was set comes from a clock that was ahead
    if (left > 0 && left <= WaitAfter(attempts.failures)) throw Refused(TOO_MANY_ATTEMPTS, "Too many attempts. Please try again later.");
    guesses.Use(asker.origin, server.Now());
    constexpr const char* NOBODYS = "nobody:";  // an unknown address takes as long as a known one
    const bool isRight = IsPassword(credential.secret, stored.empty() ? NOBODYS : stored);
    if (!isRight && !id.empty()) attempts.Store(server, attempts.failures + 1);
    if (!isRight) throw Refused(WRONG_PASSWORD, "The e-mail address or the password is wrong.");
    if (attempts.failures > 0) attempts.Store(server, 0);
    KnowDevice(server, id, asker.device);
    return id;
}

// `id`: empty for a new account. Answers its id.
std::string LinkEmail(Server& server, const Asker& asker, std::string id, const std::string& email, const std::string& password) {
    const std::string address = CleanAddress(email), stored = NewPassword(server, asker, password);
    if (server.sql.Query("SELECT 1 FROM account WHERE email = ?1 AND id != ?2", address, id).Next())
        throw Refused(EMAIL_ALREADY_IN_USE, "The e-mail address is already in use by another account.");
    if (id.empty()) id = NewAccount(server, asker);
    server.sql.Do("UPDATE account SET email = ?2, password = ?3 WHERE id = ?1", id, address, stored);
    server.sql.Do("INSERT INTO provider(provider, subject, account) VALUES(?1, ?2, ?2)", Credential::EMAIL, id);
    KnowDevice(server, id, asker.device);
    return id;
}

void LinkSocial(Server& server, const Asker& asker, const std::string& id, const Credential& credential) {
    const std::string owner = OwnerOf(server, asker, credential);
    if (!owner.empty()) throw Refused(CREDENTIAL_ALREADY_IN_USE, "This credential is already associated with a different user account.");
    server.sql.Do("INSERT INTO provider(provider, subject, account) VALUES(?1, ?2, ?3)", credential.provider, SubjectOf(asker, credential),
                  id);
}

// An account that has moved refuses its old login. That is free for a new account once nobody can log in to the one it moved to.
void ReleaseMoved(Server& server, const std::string& id) {
    server.sql.Do(
        "DELETE FROM provider WHERE (SELECT value FROM node WHERE path = 'User/' || account) = ?2 "
        "AND ?1 NOT IN (SELECT account FROM provider)",
        id, MOVED_MARK + id);
}

std::string SignedIn(Server& server, const Asker& asker) {
    const std::string id = server.CallerOf(asker).id;
    if (id.empty()) throw Refused(NOT_SIGNED_IN, "Nobody is signed in.");
    return id;
}

// For what an unattended device must not be able to do.
std::string RecentlyProved(Server& server, const Asker& asker) {
    const std::string id = SignedIn(server, asker);
    Sql::Run run = server.sql.Query("SELECT proved FROM session WHERE token = ?1", HashToken(asker.session));
    run.Next();
    const bool canProve = !Find(server, id).providers.empty();
    if (canProve && std::abs(server.Now() - run.Whole(0)) > PROOF_HOLDS)
        throw Refused(RECENT_SIGN_IN_NEEDED, "Please sign in again first.");
    return id;
}

std::string NewTicket(Server& server, const std::string& kind, const std::string& account, const std::string& email, std::int64_t holds) {
    const std::string ticket = RandomText(24);
    server.sql.Do("DELETE FROM ticket WHERE until < ?1", server.Now());
    server.sql.Do("INSERT INTO ticket(token, kind, account, email, until) VALUES(?1, ?2, ?3, ?4, ?5)", HashToken(ticket), kind, account,
                  email, server.Now() + holds);
    return ticket;
}

// Before it is looked up whether the address is anybody's. `name`: one kind of mail keeps no other one back.
void CountMail(Server& server, const Asker& asker, const std::string& name, const std::string& address) {
    if (asker.origin.empty()) return;
    for (const std::string& each : {asker.origin, name + " " + address}) mails.Use(each, server.Now());
}

Credential CredentialIn(const Value& arguments) {
    Credential credential;
    engine::FromValue(arguments, credential);
    return credential;
}

// A new session of this account. Within a transaction.
Value Enter(Server& server, const std::string& id) {
    const std::string session = RandomText(43);
    const Account account = Find(server, id);
    server.sql.Do("INSERT INTO session(token, account, proved) VALUES(?1, ?2, ?3)", HashToken(session), id, server.Now());
    return Value::Members{{"session", session}, {"account", engine::ToValue(account)}};
}

const Handler signInAnonymously("SignInAnonymously",
                                [](Server& server, const Asker& asker, const Value&) { return Enter(server, NewAccount(server, asker)); });

const Handler create("Create", [](Server& server, const Asker& asker, const Value& arguments) {
    return Enter(server, NewEmailAccount(server, asker, arguments["email"].Text(), arguments["password"].Text()));
});

const Handler signIn("SignIn", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value& arguments) {
    const Credential credential = CredentialIn(arguments);
    // A wrong password is counted, so this must not be undone with a transaction.
    const std::string owner = OwnerOf(server, asker, credential);
    Value entered;
    server.Transaction(asker, [&] {
        const std::string id = owner.empty() ? NewAccount(server, asker) : owner;
        if (owner.empty()) LinkSocial(server, asker, id, credential);
        entered = Enter(server, id);
    });
    return entered;
});

const Handler reauthenticate("Reauthenticate", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value& arguments) {
    const std::string id = SignedIn(server, asker);
    if (OwnerOf(server, asker, CredentialIn(arguments)) != id) throw Refused(WRONG_PASSWORD, "The credential belongs to somebody else.");
    // From now on with another session than a copy of this device's data folder has: a new password ends that one. It may have
    // ended this one while the credential was checked.
    Value entered;
    server.Transaction(asker, [&] { entered = Enter(server, SignedIn(server, asker)); });
    return entered;
});

const Handler reload("Reload", /*isWhole=*/false, [](Server& server, const Asker& asker, const Value&) {
    return engine::ToValue(Find(server, SignedIn(server, asker)));
});

const Handler link("Link", [](Server& server, const Asker& asker, const Value& arguments) {
    const Credential credential = CredentialIn(arguments);
    const std::string id = WhoseLogin(server, asker);
    const std::vector<std::string> linked = Find(server, id).providers;
    if (std::find(linked.begin(), linked.end(), credential.provider) != linked.end())
        throw Refused(PROVIDER_ALREADY_LINKED, "The account is already linked to this provider.");
    if (credential.provider == Credential::EMAIL) LinkEmail(server, asker, id, credential.email, credential.secret);
    else LinkSocial(server, asker, id, credential);
    return engine::ToValue(Find(server, id));
});

// Does an account with this address exist?
const Handler compareFacebookAccount("CompareFacebookAccount", [](Server& server, const Asker& asker, const Value& email) -> Value {
    SignedIn(server, asker);
    guesses.Use(asker.origin, server.Now());
    return server.sql.Query("SELECT 1 FROM account WHERE email = lower(?1)", email.ToText()).Next();
});

const Handler unlink("Unlink", [](Server& server, const Asker& asker, const Value& arguments) {
    const std::string id = WhoseLogin(server, asker), provider = arguments["provider"].Text();
    if (!server.sql.Query("SELECT 1 FROM provider WHERE account = ?1 AND provider = ?2", id, provider).Next())
        throw Refused(PROVIDER_NOT_LINKED, "The account is not linked to this provider.");
    server.sql.Do("DELETE FROM provider WHERE account = ?1 AND provider = ?2", id, provider);
    if (provider == Credential::EMAIL) server.sql.Do("UPDATE account SET email = NULL, password = NULL, verified = 0 WHERE id = ?1", id);
    ReleaseMoved(server, id);
    return engine::ToValue(Find(server, id));
});

const Handler erase("Delete", [](Server& server, const Asker& asker, const Value&) -> Value {
    const std::string id = RecentlyProved(server, asker);
    server.sql.Do("DELETE FROM session WHERE account = ?1", id);
    server.sql.Do("DELETE FROM provider WHERE account = ?1", id);
    ReleaseMoved(server, id);
    server.sql.Do("DELETE FROM device WHERE account = ?1", id);
    server.sql.Do("DELETE FROM account WHERE id = ?1", id);
    server.sql.Do("DELETE FROM binding WHERE account = ?1", id);
    server.sql.Do("DELETE FROM ticket WHERE account = ?1", id);
    for (const std::string& path : server.rights.OwnNodes(id, server.tree)) server.tree.Write(path, {});
    server.sql.Do("DELETE FROM node WHERE path > 'UserID/' AND path < 'UserID0' AND value = ?1", id);
    server.sql.Do("DELETE FROM file WHERE path = ?1", "UserIcons/" + id + ".jpg");
    return {};
});

const Handler changePassword("ChangePassword", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const std::string id = RecentlyProved(server, asker);
    server.sql.Do("UPDATE account SET password = ?2 WHERE id = ?1", id, NewPassword(server, asker, arguments["password"].Text()));
    // Who knew the old one is out.
    server.sql.Do("DELETE FROM session WHERE account = ?1 AND token != ?2", id, HashToken(asker.session));
    server.sql.Do("DELETE FROM ticket WHERE account = ?1", id);
    return {};
});

const Handler changeEmail("ChangeEmail", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const std::string id = RecentlyProved(server, asker);
    const std::string clean = CleanAddress(arguments["email"].Text());
    CountMail(server, asker, "NewAddress", clean);
    if (server.sql.Query("SELECT 1 FROM account WHERE email = ?1", clean).Next())
        throw Refused(EMAIL_ALREADY_IN_USE, "The e-mail address is already in use by another account.");
    SendMail(clean, "NewAddress", NewTicket(server, "email", id, clean, 24 * 60 * MINUTE));
    return {};
});

const Handler sendPasswordReset("SendPasswordReset", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    const std::string address = CleanAddress(arguments["email"].Text());
    CountMail(server, asker, "NewPassword", address);
    Sql::Run run = server.sql.Query("SELECT id FROM account WHERE email = ?1", address);
    if (!run.Next()) {
        ExpectSomeAddress(server);
        return {};  // of who else plays, who asks learns nothing
    }
    SendMail(address, "NewPassword", NewTicket(server, "password", run.Text(0), address, 60 * MINUTE));
    return {};
});

Sql::Run MailTicket(Server& server, const Value& code) {
    return server.sql.Query("SELECT kind, account, email FROM ticket WHERE token = ?1 AND until > ?2 AND kind IN ('email', 'password')",
                            HashToken(code.Text()), server.Now());
}

const Handler needsNewPassword("NeedsNewPassword", /*isWhole=*/false, [](Server& server, const Asker&, const Value& arguments) -> Value {
    Sql::Run run = MailTicket(server, arguments["code"]);
    return run.Next() && run.Text(0) == "password";
});

const Handler useMailCode("UseMailCode", [](Server& server, const Asker& asker, const Value& arguments) -> Value {
    Sql::Run run = MailTicket(server, arguments["code"]);
    if (!run.Next()) throw Refused(NOT_FOUND, "The code is unknown or too old.");
    const std::string id = run.Text(1);
    if (run.Text(0) == "email") {
        server.sql.Do("UPDATE account SET email = ?2, verified = 1 WHERE id = ?1", id, run.Text(2));
    } else {
        const std::string password = NewPassword(server, asker, arguments["password"].Text());
        // Anybody may have signed up with this address. Now that its owner is known, no other way leads in.
        if (!Find(server, id).emailVerified)
            server.sql.Do("DELETE FROM provider WHERE account = ?1 AND provider != ?2", id, Credential::EMAIL);
        server.sql.Do("DELETE FROM device WHERE account = ?1", id);
        server.sql.Do("UPDATE account SET password = ?2, verified = 1, failures = 0, nextTry = 0 WHERE id = ?1", id, password);
        server.sql.Do("DELETE FROM session WHERE account = ?1", id);
    }
    // Also the others: an old mailbox must not get the account back.
    server.sql.Do("DELETE FROM ticket WHERE account = ?1", id);
    return {};
});
}  // namespace

std::string WhoseLogin(Server& server, const Asker& asker) {
    return asker.origin.empty() ? SignedIn(server, asker) : RecentlyProved(server, asker);
}

std::string NewEmailAccount(Server& server, const Asker& asker, const std::string& email, const std::string& password) {
    return LinkEmail(server, asker, "", email, password);
}

void MakeOperator(Server& server, const std::string& email, const std::string& password, const std::string& device) {
    server.sql.Transaction([&] {
        const std::string address = CleanAddress(email);
        Sql::Run known = server.sql.Query("SELECT password FROM account WHERE email = ?1", address);
        // Anybody may have signed up with that address: the password shows that it is the one who is meant.
        if (!known.Next()) NewEmailAccount(server, {.device = device}, email, password);
        else if (!IsPassword(password, known.Text(0))) throw Refused(WRONG_PASSWORD, "That address has an account with another password.");
        server.sql.Do("UPDATE account SET operator = 1 WHERE email = ?1", address);
    });
}

}  // namespace services
