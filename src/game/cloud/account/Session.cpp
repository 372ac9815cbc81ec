#include "game/cloud/account/Session.h"

#include "game/data/preferences/NewPlayerPrefs.h"
#include "services/Services.h"

namespace game {

using services::Account;

namespace {
constexpr const char* OWNER_KEY = "dataUserID";  // local preference: whose the local save is
}  // namespace

void Session::Enter(const Account& account) {
    if (account.id != userID || myUserDB.empty()) StopMirroring();  // else it was only linked
    userID = account.id;
    hasEnded = false;
    ReadProviders();
}

void Session::ReadProviders() {
    providerIds.clear();
    const std::optional<Account> account = services::Get().accounts->Current();
    if (!account) return;
    for (const std::string& provider : account->providers) {
        const bool isKnown = provider == services::Credential::EMAIL || provider == services::Credential::SOCIAL_NETWORK;
        Log::Info((isKnown ? "provider: " : "unexpected provider: ") + provider);
        if (isKnown) providerIds.push_back(provider);
    }
}

void Session::BeginMirroring() {
    myUserDB = "User/" + userID;
    NewPlayerPrefs::SetString(OWNER_KEY, userID);
}

void Session::StopMirroring() {
    ++number;
    myUserDB.clear();
}

bool Session::EndsBy(const services::Answer& answer) {
    if (answer.code != services::UNAUTHENTICATED && answer.code != services::NOT_SIGNED_IN) return false;
    hasEnded = !userID.empty();
    return hasEnded;
}

void Session::Leave() {
    StopMirroring();
    userID.clear();
    providerIds.clear();
    hasEnded = false;
}

std::string Session::OwnerOfLocalSave() { return NewPlayerPrefs::GetString(OWNER_KEY).value_or(""); }

bool Session::IsLocalSaveForeign() const {
    const std::string owner = OwnerOfLocalSave();
    return !owner.empty() && owner != userID;
}

}  // namespace game
