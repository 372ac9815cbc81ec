// Ending and changing the account.
#include "engine/content/Content.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/roster/lists/EquipmentSelectOrderView.h"
#include "game/run/flow/RestartGameData.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/purchases/IAPManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Account;
using services::Answer;
using services::Credential;

namespace {
// Local preferences that belong to the device, not to the account.
const std::vector<std::string> KEPT_LOCAL_DATA{
    "SortingMinionOption", "AbilityTutorial", "DeviceFPS",  "isNotificationOn",      "isHapticOn",           "isMusicOn", "isSoundOn",
    "usingLanguage",       "DeviceQuality",   "OldEquList", Session::OTHER_SAVE_KEY, Session::MOVED_SAVE_KEY};

constexpr const char* SETTINGS[] = {"SortingMinionOption", "DeviceFPS", "isNotificationOn", "isHapticOn",
                                    "isMusicOn",           "isSoundOn", "usingLanguage",    "DeviceQuality"};

// All that was loaded for the account in use; the save in memory becomes a new one.
void ForgetAll() {
    PlayerSaveDataManager::instance->ReInit();
    Retries::Forget();
    GameManager::instance->timedSave.reset();
    IAPManager::instance->ClearData();
    RankingEventManager::ClearAllCached();
    FirebaseUtility::PersonalCachedGift.clear();
    EquipmentSelectOrderView::FilterPart.clear();
    VezaruEquipmentPos::ForgetPuppet();
}

// What the running game uses stays: a warm restart doesn't look for missing content.
void ClearContentCache() { Content::DeleteUnlisted(); }

// The callback hears how a request ended: nothing, a term or the service's message.
template <class... T> auto Telling(FirebaseLoginManager::TextCallback callback, void (*report)(const Answer&)) {
    return [callback = std::move(callback), report](const Answer& answer, const T&...) {
        if (!answer) report(answer);
        if (callback) callback(answer ? "" : FirebaseLoginManager::ReasonOf(answer));
    };
}
}  // namespace

// What this device remembers of the game that leaves it. Its own settings stay.
void FirebaseLoginManager::ForgetGame() {
    RestartGameData::Forget();
    NotificationManager::instance->ClearAllNotification();
    NewPlayerPrefs::DeleteAll(KEPT_LOCAL_DATA);
}

void FirebaseLoginManager::ClearData() {
    ForgetGame();
    NewPlayerPrefs::DeleteAll({Session::OTHER_SAVE_KEY, Session::MOVED_SAVE_KEY});
    LeaveAccount();
    session.noLoadData = true;
    ForgetAll();  // what is in memory must not go to the next account
    if (services::Get().accounts->Current()) services::Get().accounts->SignOut();
    ClearContentCache();
}

void FirebaseLoginManager::ClearDownloads() {
    for (const char* key : SETTINGS) NewPlayerPrefs::DeleteKey(key);
    NewPlayerPrefs::Flush();
    ClearContentCache();
}

void FirebaseLoginManager::LogOut() {
    if (services::Get().accounts->Current()) {
        SendAllNow();
        services::Get().accounts->SignOut();  // at once, so that no later start finds the player signed in
        RemoveUserLocalData();
    }
    BackToStart();
    GameManager::instance->StopUploadDebugLogServer();
}

// The local copy goes with the log-out, and may hold what never got online. A refusal is final, and must not keep the player in.
void FirebaseLoginManager::LogOutOnceSaved(std::function<void()> failed) {
    if (myUserDB.empty()) return LeaveForStart("Account_SessionEnded");  // the game is on this device alone
    auto written = [this, signIn = session.number, failed = std::move(failed)](const Answer& answer) {
        if (signIn != session.number) return;
        if (answer.code == services::PERMISSION_DENIED) return TakenOver();
        if (answer && isUploading) return LogOutOnceSaved(failed);  // something has changed meanwhile
        if (answer) return LogOut();
        DisplayErrorMessage(answer);
        failed();
    };
    services::Get().database->Write(myUserDB, WholeSave(), {this, written});
}

void FirebaseLoginManager::RemoveUserLocalData() {
    ForgetGame();
    NewPlayerPrefs::Flush();
    ForgetAll();
    session.noLoadData = true;
    LeaveAccount();
}

// The title has loaded what another account owns: the start screen loads it anew.
void FirebaseLoginManager::RestartWithSave() {
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    ForgetAll();
    PlayerSaveDataManager::data = save;
    session.noLoadData = false;
    BackToStart();
}

void FirebaseLoginManager::BackToStart() {
    ClearContentCache();
    SceneController::instance->ChangeMainScene(SceneController::eScene::StartGame, /*showLoading=*/true);
}

void FirebaseLoginManager::UnlinkAccount(const std::string& provider, TextCallback callback) {
    auto ended = [tell = Telling<>(std::move(callback), &DisplayErrorMessage)](const Answer& answer) {
        if (answer) session.ReadProviders();
        tell(answer);
    };
    services::Get().accounts->Unlink(
        provider, {this, [=, this](const Answer& answer, const Account&) { LinkChanged(provider, /*isLinked=*/false, answer, ended); }});
}

void FirebaseLoginManager::GetAuth(TextCallback callback, const std::string& password) {
    const auto token = services::Get().social->CurrentToken();
    auto known = [=, this, tell = Telling<>(std::move(callback), &DisplayErrorMessage)](const Answer& answer, const Account& account) {
        if (!answer) return tell(answer);
        session.ReadProviders();
        const Credential credential =
            password.empty() ? Credential::Social(token ? token->text : "") : Credential::Email(account.email, password);
        services::Get().accounts->Reauthenticate(credential, {this, tell});
    };
    services::Get().accounts->Reload({this, known});  // a new address may have been confirmed since the game began
}

void FirebaseLoginManager::DeleteAccount(TextCallback callback) {
    StopDeviceSync();  // it may hear of the deletion before the answer
    const auto ended = [this, tell = Telling<>(std::move(callback), &DisplayErrorMessage)](const Answer& answer) {
        tell(answer);
        if (!answer) return SetUpDeviceSync();
        services::Get().accounts->SignOut();
        RemoveUserLocalData();
        BackToStart();
    };
    const auto deleted = [=, this](const Answer& answer) {
        if (!answer.NoConnection()) return ended(answer);
        // When only the answer was lost, nobody is signed in any more.
        const auto asked = [=](const Answer& now, const Account&) { ended(session.EndsBy(now) ? Answer() : answer); };
        services::Get().accounts->Reload({this, asked});
    };
    services::Get().accounts->Delete({this, deleted});
}

void FirebaseLoginManager::UpdateEmail(const std::string& newEmail, TextCallback callback) {
    services::Get().accounts->ChangeEmail(newEmail, {this, Telling<>(std::move(callback), &DisplayErrorMessage)});
}

void FirebaseLoginManager::UpdatePassword(const std::string& newPassword, TextCallback callback) {
    const auto changed = [=, this, tell = Telling<>(std::move(callback), &DisplayErrorMessage)](const Answer& answer) {
        if (!answer.NoConnection()) return tell(answer);
        // When only the answer was lost, the new one is right.
        GetAuth([=](const std::string& error) { tell(error.empty() ? Answer() : answer); }, newPassword);
    };
    services::Get().accounts->ChangePassword(newPassword, {this, changed});
}

// --- Moving to a new account ---

void FirebaseLoginManager::FacebookLinkToEmail(const std::string& email, const std::string& password, TextCallback callback) {
    LinkAccountWithEmail(email, password,
                         [self = Ref<FirebaseLoginManager>(this), callback = std::move(callback)](const std::string& error) {
                             if (error.empty() && self) self->UnlinkAccount(Credential::SOCIAL_NETWORK, callback);
                             else callback(error);
                         });
}

// The server makes the new account and hands all over in one step: after a failure the player is where it was. When only the
// answer is lost, the old account's mark logs this device out, and the new address leads to all that it had.
void FirebaseLoginManager::FacebookLinkToEmailv2(const std::string& email, const std::string& password, TextCallback callback) {
    if (!services::Get().accounts->Current()) return callback("Setting_LogOutFail");
    // The old account's mark may be heard of before the answer, and would log this device out.
    StopDeviceSync();
    auto moved = [=, this, signIn = session.number, tell = Telling<>(std::move(callback), &DisplayErrorMessage)](const Answer& answer,
                                                                                                                 const Value&) {
        if (signIn != session.number) return;
        if (answer) return EnterMovedAccount(email, password, tell);
        SetUpDeviceSync();
        tell(answer);
    };
    Value move =
        Value::Members{{"email", email}, {"password", password}, {"device", services::Device::Id()}, {"document", Written(Save())}};
    services::Get().functions->Call("MoveAccount", std::move(move), {this, moved});
}

void FirebaseLoginManager::EnterMovedAccount(const std::string& email, const std::string& password,
                                             std::function<void(const Answer&)> tell) {
    StopMirroring();
    auto signedIn = [this, tell = std::move(tell)](const Answer& answer, const Account& account) {
        if (!answer) {
            tell(answer);
            return LogOut();
        }
        EnterAccount(account);
        onlineVersion = ANY_VERSION;
        Bind([this](bool) {
            session.BeginMirroring();
            SaveData("", PlayerSaveDataManager::data, /*jsonRawUpdate=*/true);  // what changed meanwhile isn't there yet
            SetUpDeviceSync();
        });
        tell(answer);
    };
    services::Get().accounts->SignIn(Credential::Email(email, password), {this, signedIn});
}

}  // namespace game
