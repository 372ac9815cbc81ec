#include "services/online/OnlineAccounts.h"

#include <algorithm>
#include <filesystem>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/views/letters/CharacterKind.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/embedded/desktop/Desktop.h"
#include "services/online/Line.h"
#include "services/server/Server.h"

namespace services {

using engine::Files;

namespace {
constexpr std::int64_t MINUTE = 60000;  // ms
constexpr std::int64_t PROOF_HOLDS = 5 * MINUTE;
constexpr int FREE_ATTEMPTS = 5;  // with a wrong password, before each costs a wait

std::string SessionFile() { return Files::DataFolder() + "/session"; }

std::string CleanAddress(std::string address) {
    address = Credential::CleanAddress(std::move(address));
    const std::size_t at = address.find('@');
    if (at == 0 || at == std::string::npos || at + 1 == address.size())
        throw Refused(INVALID_EMAIL, "The e-mail address is badly formatted.");
    return address;
}

void CheckNewPassword(const std::string& password) {
    if (engine::ToCharacters(password).size() < 6) throw Refused(WEAK_PASSWORD, "The password needs six characters or more.");
}

std::string NewAccount(Server& server) {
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
void KnowDevice(Server& server, const std::string& account) {
    server.sql.Do("INSERT OR IGNORE INTO device(account, id, failures, nextTry) VALUES(?1, ?2, 0, 0)", account, Device::Id());
}

// Wrong passwords for an account: those of a device that has signed in to it before, or those of all others together. So a stranger who
// guesses can't keep its owner out.
struct Attempts {
    std::string account;
    bool isKnownDevice = false;
    int failures = 0;
    std::int64_t nextTry = 0;

    Attempts(Server& server, const std::string& id, int others, std::int64_t othersNext)
        : account(id), failures(others), nextTry(othersNext) {
        Sql::Run run = server.sql.Query("SELECT failures, nextTry FROM device WHERE account = ?1 AND id = ?2", id, Device::Id());
        isKnownDevice = run.Next();
        if (!isKnownDevice) return;
        failures = static_cast<int>(run.Whole(0));
        nextTry = run.Whole(1);
    }
    // Each failure above the free ones doubles the wait, up to a quarter of an hour.
    void Store(Server& server, int count) const {
        const std::int64_t wait =
            count < FREE_ATTEMPTS ? 0 : std::min<std::int64_t>(15 * MINUTE, 1000LL << std::min(count - FREE_ATTEMPTS, 20));
        if (isKnownDevice)
            server.sql.Do("UPDATE device SET failures = ?3, nextTry = ?4 WHERE account = ?1 AND id = ?2", account, Device::Id(), count,
                          server.Now() + wait);
        else server.sql.Do("UPDATE account SET failures = ?2, nextTry = ?3 WHERE id = ?1", account, count, server.Now() + wait);
    }
};

// Whose credential it is; empty: nobody's. Throws for a wrong one, in the same words whether the address is known or not.
std::string OwnerOf(Server& server, const Credential& credential) {
    if (credential.provider != Credential::EMAIL) {
        if (credential.secret.empty()) throw Refused(INVALID_ARGUMENT, "The credential is empty.");
        Sql::Run run = server.sql.Query("SELECT account FROM provider WHERE provider = ?1 AND subject = ?2", credential.provider,
                                        HashToken(credential.secret));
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
    const Attempts attempts(server, id, failures, nextTry);
    if (server.Now() < attempts.nextTry) throw Refused(TOO_MANY_ATTEMPTS, "Too many attempts. Please try again later.");
    static const std::string NOBODYS = HashPassword(RandomText(20));  // an unknown address takes as long as a known one
    const bool isRight = IsPassword(credential.secret, stored.empty() ? NOBODYS : stored);
    if (!isRight && !id.empty()) attempts.Store(server, attempts.failures + 1);
    if (!isRight) throw Refused(WRONG_PASSWORD, "The e-mail address or the password is wrong.");
    if (attempts.failures > 0) attempts.Store(server, 0);
    KnowDevice(server, id);
    return id;
}

void LinkEmail(Server& server, const std::string& id, const std::string& email, const std::string& password) {
    const std::string address = CleanAddress(email);
    CheckNewPassword(password);
    if (server.sql.Query("SELECT 1 FROM account WHERE email = ?1 AND id != ?2", address, id).Next())
        throw Refused(EMAIL_ALREADY_IN_USE, "The e-mail address is already in use by another account.");
    server.sql.Do("UPDATE account SET email = ?2, password = ?3 WHERE id = ?1", id, address, HashPassword(password));
    server.sql.Do("INSERT INTO provider(provider, subject, account) VALUES(?1, ?2, ?2)", Credential::EMAIL, id);
    KnowDevice(server, id);
}

void LinkSocial(Server& server, const std::string& id, const Credential& credential) {
    const std::string owner = OwnerOf(server, credential);
    if (!owner.empty()) throw Refused(CREDENTIAL_ALREADY_IN_USE, "This credential is already associated with a different user account.");
    server.sql.Do("INSERT INTO provider(provider, subject, account) VALUES(?1, ?2, ?3)", credential.provider, HashToken(credential.secret),
                  id);
}

// An account that has moved refuses its old login. That is free for a new account once nobody can log in to the one it moved to.
void ReleaseMoved(Server& server, const std::string& id) {
    server.sql.Do(
        "DELETE FROM provider WHERE (SELECT value FROM node WHERE path = 'User/' || account) = ?2 "
        "AND ?1 NOT IN (SELECT account FROM provider)",
        id, MOVED_MARK + id);
}

std::string SignedIn(Server& server, const std::string& session) {
    const std::string id = server.CallerOf(session).id;
    if (id.empty()) throw Refused(NOT_SIGNED_IN, "Nobody is signed in.");
    return id;
}

// For what an unattended device must not be able to do.
std::string RecentlyProved(Server& server, const std::string& session) {
    const std::string id = SignedIn(server, session);
    Sql::Run run = server.sql.Query("SELECT proved FROM session WHERE token = ?1", HashToken(session));
    run.Next();
    const bool canProve = !Find(server, id).providers.empty();
    if (canProve && server.Now() - run.Whole(0) > PROOF_HOLDS) throw Refused(RECENT_SIGN_IN_NEEDED, "Please sign in again first.");
    return id;
}

std::string NewTicket(Server& server, const std::string& kind, const std::string& account, const std::string& email, std::int64_t holds) {
    const std::string ticket = RandomText(24);
    server.sql.Do("DELETE FROM ticket WHERE until < ?1", server.Now());
    server.sql.Do("INSERT INTO ticket(token, kind, account, email, until) VALUES(?1, ?2, ?3, ?4, ?5)", HashToken(ticket), kind, account,
                  email, server.Now() + holds);
    return ticket;
}

std::string Quoted(std::string word) {  // for the shell
    for (std::size_t at = 0; (at = word.find('\'', at)) != word.npos; at += 4) word.replace(at, 1, "'\\''");
    return "'" + word + "'";
}

// `mail`: its text in content/server/mails, with its subject. It opens on the player's desktop if the server is his own. One that others
// share hands it to nobody, and its reader may have another program than the one that asked.
void SendMail(Server& server, const std::string& address, const std::string& mail, const std::string& code) {
    const std::string folder = Server::Folder().empty() ? Files::DataFolder() : std::filesystem::absolute(Server::Folder()).string();
    const bool isOwn = !Desktop::program.empty() && Server::Folder() == Files::DataFolder() + "/server";
    const std::string command = (isOwn ? Quoted(Desktop::program) : "./play") + " --server " + Quoted(folder) + " --mail-code " + code;
    const std::string text = Files::Read(engine::Content::Folder() + "/server/mails/" + mail + ".txt");
    const std::string path = folder + "/outbox/" + std::to_string(server.Now()) + "-" + RandomText(4) + ".txt";
    Files::Write(path, "To: " + address + "\n" + engine::Format(text, command));
    if (!isOwn) return;
    engine::Log::Warning("a mail: " + path);  // for who has no program that opens it
    Desktop::Open(path);
}

// All that accounts do happens in one transaction of the server.
template <class F> auto OnServer(F work) {
    return [work] {
        Server& server = Server::Get();
        if constexpr (std::is_void_v<decltype(work(server))>) {
            server.sql.Transaction([&] { work(server); });
        } else {
            decltype(work(server)) result{};
            server.sql.Transaction([&] { result = work(server); });
            return result;
        }
    };
}
}  // namespace

OnlineAccounts::OnlineAccounts() {
    if (Files::Exists(SessionFile())) engine::World::Try("the session", [] { Session::token = Files::Read(SessionFile()); });
    Resume();
}

// Finds whose the remembered session is. While the server can't be asked, it stays remembered.
void OnlineAccounts::Resume() const {
    if (current || Session::token.empty()) return;
    try {
        Server& server = Server::Get();
        current = Find(server, SignedIn(server, Session::token));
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
Account OnlineAccounts::Enter(const std::function<std::string(Server&)>& whose) {
    Server& server = Server::Get();
    const std::string token = RandomText(43);
    Account account;
    server.sql.Transaction([&] {
        account = Find(server, whose(server));
        server.sql.Do("INSERT INTO session(token, account, proved) VALUES(?1, ?2, ?3)", HashToken(token), account.id, server.Now());
    });
    Files::Write(SessionFile(), token);
    Session::token = token;
    current = account;
    return account;
}

// Its account as it is now. Meanwhile the player may have signed out, or in elsewhere.
Account OnlineAccounts::ReadAgain(Server& server, const std::string& session) {
    const Account account = Find(server, SignedIn(server, session));
    if (session == Session::token) current = account;
    return account;
}

void OnlineAccounts::Forget() const {
    Files::Remove(SessionFile());
    Session::token.clear();
    current.reset();
}

void OnlineAccounts::SignInAnonymously(Reply<Account> reply) {
    Line::Ask<Account>("SignInAnonymously", std::move(reply), [this] { return Enter(&NewAccount); });
}

void OnlineAccounts::Create(std::string email, std::string password, Reply<Account> reply) {
    Line::Ask<Account>("Create account", std::move(reply),
                       [this, email, password] { return Enter([&](Server& server) { return NewEmailAccount(server, email, password); }); });
}

void OnlineAccounts::SignIn(Credential credential, Reply<Account> reply) {
    Line::Ask<Account>("SignIn " + credential.provider, std::move(reply), [this, credential] {
        // A wrong password is counted, so this must not be undone with a transaction.
        const std::string owner = OwnerOf(Server::Get(), credential);
        return Enter([&](Server& server) {
            if (!owner.empty()) return owner;
            const std::string id = NewAccount(server);
            LinkSocial(server, id, credential);
            return id;
        });
    });
}

// The server keeps the session, until a new password ends it: another device that was set up from a copy of this one's data has the same.
void OnlineAccounts::SignOut() { Forget(); }

void OnlineAccounts::Link(Credential credential, Reply<Account> reply) {
    Line::Ask<Account>("Link " + credential.provider, std::move(reply),
                       OnServer([this, credential, session = Session::token](Server& server) {
                           const std::string id = SignedIn(server, session);
                           const std::vector<std::string> linked = Find(server, id).providers;
                           if (std::find(linked.begin(), linked.end(), credential.provider) != linked.end())
                               throw Refused(PROVIDER_ALREADY_LINKED, "The account is already linked to this provider.");
                           if (credential.provider == Credential::EMAIL) LinkEmail(server, id, credential.email, credential.secret);
                           else LinkSocial(server, id, credential);
                           return ReadAgain(server, session);
                       }));
}

void OnlineAccounts::Unlink(std::string provider, Reply<Account> reply) {
    Line::Ask<Account>("Unlink " + provider, std::move(reply), OnServer([this, provider, session = Session::token](Server& server) {
                           const std::string id = SignedIn(server, session);
                           if (!server.sql.Query("SELECT 1 FROM provider WHERE account = ?1 AND provider = ?2", id, provider).Next())
                               throw Refused(PROVIDER_NOT_LINKED, "The account is not linked to this provider.");
                           server.sql.Do("DELETE FROM provider WHERE account = ?1 AND provider = ?2", id, provider);
                           if (provider == Credential::EMAIL)
                               server.sql.Do("UPDATE account SET email = NULL, password = NULL, verified = 0 WHERE id = ?1", id);
                           ReleaseMoved(server, id);
                           return ReadAgain(server, session);
                       }));
}

void OnlineAccounts::Reload(Reply<Account> reply) {
    Line::Ask<Account>("Reload account", std::move(reply),
                       OnServer([this, session = Session::token](Server& server) { return ReadAgain(server, session); }));
}

void OnlineAccounts::Reauthenticate(Credential credential, Reply<> reply) {
    Line::Ask("Reauthenticate", std::move(reply), [this, credential, session = Session::token] {
        Server& server = Server::Get();
        const std::string id = SignedIn(server, session);
        if (OwnerOf(server, credential) != id) throw Refused(WRONG_PASSWORD, "The credential belongs to somebody else.");
        if (session != Session::token) throw Refused(NOT_SIGNED_IN, "The player has signed out.");
        // From now on with another session than a copy of this device's data folder has: a new password ends that one. It may have
        // ended this one while the credential was checked.
        Enter([session](Server& own) { return SignedIn(own, session); });
    });
}

void OnlineAccounts::Delete(Reply<> reply) {
    const auto erase = [session = Session::token](Server& server) {
        const std::string id = RecentlyProved(server, session);
        server.sql.Do("DELETE FROM session WHERE account = ?1", id);
        server.sql.Do("DELETE FROM provider WHERE account = ?1", id);
        ReleaseMoved(server, id);
        server.sql.Do("DELETE FROM device WHERE account = ?1", id);
        server.sql.Do("DELETE FROM account WHERE id = ?1", id);
        for (const std::string& path : server.rights.OwnNodes(id, server.tree)) server.tree.Write(path, {});
        server.sql.Do("DELETE FROM node WHERE path > 'UserID/' AND path < 'UserID0' AND value = ?1", id);
        server.sql.Do("DELETE FROM file WHERE path = ?1", "UserIcons/" + id + ".jpg");
    };
    // The device forgets the session once the server has done so: a full disk may yet stop it.
    Line::Ask("Delete account", std::move(reply), [this, work = OnServer(erase), session = Session::token] {
        work();
        if (session == Session::token) Forget();
    });
}

void OnlineAccounts::ChangePassword(std::string password, Reply<> reply) {
    Line::Ask("ChangePassword", std::move(reply), OnServer([password, session = Session::token](Server& server) {
                  const std::string id = RecentlyProved(server, session);
                  CheckNewPassword(password);
                  server.sql.Do("UPDATE account SET password = ?2 WHERE id = ?1", id, HashPassword(password));
                  server.sql.Do("DELETE FROM session WHERE account = ?1 AND token != ?2", id,
                                HashToken(session));  // who knew the old one is out
                  server.sql.Do("DELETE FROM ticket WHERE account = ?1", id);
              }));
}

void OnlineAccounts::ChangeEmail(std::string address, Reply<> reply) {
    Line::Ask("ChangeEmail", std::move(reply), OnServer([address, session = Session::token](Server& server) {
                  const std::string id = RecentlyProved(server, session);
                  const std::string clean = CleanAddress(address);
                  if (server.sql.Query("SELECT 1 FROM account WHERE email = ?1", clean).Next())
                      throw Refused(EMAIL_ALREADY_IN_USE, "The e-mail address is already in use by another account.");
                  const std::string code = NewTicket(server, "email", id, clean, 24 * 60 * MINUTE);
                  SendMail(server, clean, "NewAddress", code);
              }));
}

void OnlineAccounts::SendPasswordReset(std::string email, Reply<> reply) {
    Line::Ask("SendPasswordReset", std::move(reply), OnServer([email](Server& server) {
                  const std::string address = CleanAddress(email);
                  Sql::Run run = server.sql.Query("SELECT id FROM account WHERE email = ?1", address);
                  if (!run.Next()) return;  // who asks learns nothing about who plays
                  const std::string code = NewTicket(server, "password", run.Text(0), address, 60 * MINUTE);
                  SendMail(server, address, "NewPassword", code);
              }));
}

std::string NewEmailAccount(Server& server, const std::string& email, const std::string& password) {
    const std::string id = NewAccount(server);
    LinkEmail(server, id, email, password);
    return id;
}

void MakeOperator(const std::string& email, const std::string& password) {
    OnServer([&](Server& server) {
        const std::string address = CleanAddress(email);
        Sql::Run known = server.sql.Query("SELECT password FROM account WHERE email = ?1", address);
        // Anybody may have signed up with that address: the password shows that it is the one who is meant.
        if (!known.Next()) NewEmailAccount(server, email, password);
        else if (!IsPassword(password, known.Text(0))) throw Refused(WRONG_PASSWORD, "That address has an account with another password.");
        server.sql.Do("UPDATE account SET operator = 1 WHERE email = ?1", address);
    })();
}

static Sql::Run MailTicket(Server& server, const std::string& code) {
    return server.sql.Query("SELECT kind, account, email FROM ticket WHERE token = ?1 AND until > ?2 AND kind IN ('email', 'password')",
                            HashToken(code), server.Now());
}

bool NeedsNewPassword(const std::string& code) {
    Sql::Run run = MailTicket(Server::Get(), code);
    return run.Next() && run.Text(0) == "password";
}

void UseMailCode(const std::string& code, const std::string& newPassword) {
    OnServer([&](Server& server) {
        Sql::Run run = MailTicket(server, code);
        if (!run.Next()) throw Refused(NOT_FOUND, "The code is unknown or too old.");
        const std::string id = run.Text(1);
        if (run.Text(0) == "email") {
            server.sql.Do("UPDATE account SET email = ?2, verified = 1 WHERE id = ?1", id, run.Text(2));
        } else {
            CheckNewPassword(newPassword);
            // Anybody may have signed up with this address. Now that its owner is known, no other way leads in.
            if (!Find(server, id).emailVerified)
                server.sql.Do("DELETE FROM provider WHERE account = ?1 AND provider != ?2", id, Credential::EMAIL);
            server.sql.Do("DELETE FROM device WHERE account = ?1", id);
            server.sql.Do("UPDATE account SET password = ?2, verified = 1, failures = 0, nextTry = 0 WHERE id = ?1", id,
                          HashPassword(newPassword));
            server.sql.Do("DELETE FROM session WHERE account = ?1", id);
        }
        // Also the others: an old mailbox must not get the account back.
        server.sql.Do("DELETE FROM ticket WHERE account = ?1", id);
    })();
}

}  // namespace services
