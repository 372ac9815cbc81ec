#include "game/cloud/account/Session.h"

#include "game/data/preferences/NewPlayerPrefs.h"
#include "services/Services.h"

namespace game {

using services::Account;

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
    address = account->email;
    if (!IsLocalSaveForeign()) NewPlayerPrefs::SetString(ADDRESS_KEY, account->email);
}

void Session::OwnLocalSave() {
    NewPlayerPrefs::SetString(OWNER_KEY, userID);
    ReadProviders();
}

void Session::BeginMirroring() {
    myUserDB = "User/" + userID;
    OwnLocalSave();
}

void Session::StopMirroring() {
    ++number;
    myUserDB.clear();
}

bool Session::EndsBy(const services::Answer& answer) {
    const bool saysSo = answer.code == services::UNAUTHENTICATED || answer.code == services::NOT_SIGNED_IN;
    if (!saysSo || userID.empty() || hasEnded) return false;
    return hasEnded = true;
}

void Session::Leave() {
    StopMirroring();
    userID.clear();
    providerIds.clear();
    hasEnded = false;
}

std::string Session::OwnerOfLocalSave() { return NewPlayerPrefs::GetString(OWNER_KEY).value_or(""); }

std::string Session::AddressOfLocalSave() { return NewPlayerPrefs::GetString(ADDRESS_KEY).value_or(""); }

bool Session::IsLocalSaveForeign() const {
    const std::string owner = OwnerOfLocalSave();
    return !owner.empty() && owner != userID;
}

}  // namespace game
