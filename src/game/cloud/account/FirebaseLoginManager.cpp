#include "game/cloud/account/FirebaseLoginManager.h"

#include "engine/content/Content.h"
#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/SaveCopies.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/settings/SettingMenuViewController.h"
#include "game/title/settings/WebAddresses.h"
#include "services/Accounts.h"
#include "services/Answer.h"
#include "services/Database.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/Services.h"

namespace game {

using services::Account;
using services::Answer;
using services::Snapshot;

REGISTER(FirebaseLoginManager);

void FirebaseLoginManager::OnCreate() {
    if (!BecomeOnlyInstance(*this)) return;
    Preferences::SetInt("NotFirstLaunch", 1);
    session = {};
    start = services::RandomText(6);
    FirebaseUtility::serverAdditionSecond = FirebaseUtility::NOT_SYNCHRONISED;
    FirebaseUtility::hideHeroes.clear();
    FirebaseUtility::hideMinions.clear();
    FirebaseUtility::PersonalCachedGift.clear();
}

void FirebaseLoginManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(AutoLogDebug);
}

std::int64_t FirebaseLoginManager::UserCreationTime() {
    const std::optional<Account> account = services::Get().accounts->Current();
    return account ? account->createdMS : 1;
}

std::string FirebaseLoginManager::GetUserEmail() {
    const std::optional<Account> account = services::Get().accounts->Current();
    return account ? account->email : std::string();
}

void FirebaseLoginManager::Report(float percent) const {
    if (progressUpdate) progressUpdate(percent);
}

// --- Start ---

void FirebaseLoginManager::Init(std::function<void()> callback, std::function<void(float)> progress) {
    loginCallback = std::move(callback);
    progressUpdate = std::move(progress);
    Report(14);
    if (GameManager::instance->isInited) {
        if (!myUserDB.empty()) return Settled(14.1f);  // signed in from the title's settings
        // A run may have ended in the last frames of its scene, and given to nobody's game.
        if (noLoadData && Save().readable_id.empty()) PlayerSaveDataManager::instance->ReInit();
        Report(14.1f);
        return CheckLogin();
    }
    StopMirroring();  // an earlier try may still ask, and must not decide once the game goes on
    LoadLocalData();
    ReadOldMark();
    Report(14.2f);
    FirebaseUtility::SetDateTime(
        [self = Ref<FirebaseLoginManager>(this), signIn = session.number] {
            if (self && signIn == session.number) self->CheckLogin();
        },
        progressUpdate);
}

void FirebaseLoginManager::LoadLocalData() {
    session.noLoadData = session.isLocalSaveDamaged = false;
    PlayerSaveDataManager::data = nullptr;
    if (NewPlayerPrefs::HasKey("data") && NewPlayerPrefs::GetBool("didUpdateOct22")) {
        const std::string json = NewPlayerPrefs::GetString("data").value_or("");
        bool isWhole = true;
        const bool isGood = World::Try("the local save", [&] { PlayerSaveDataManager::data = PlayerSaveData::Read(json, &isWhole); });
        session.isLocalSaveDamaged = !isWhole;
        if (!isGood || !isWhole) NewPlayerPrefs::SetString("unreadableData", json);  // so that it can still be mended
        if (isGood) return;
    }
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    session.noLoadData = true;
    PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
}

// An earlier version noted beside the save that some of it never got online.
void FirebaseLoginManager::ReadOldMark() const {
    if (!NewPlayerPrefs::HasKey("dataIsAhead")) return;
    NoteTurn(Save().deviceVersions, services::Device::Id(), start, Save().versionIndex);
    NewPlayerPrefs::SetString("data", ToJson(Save()));
    NewPlayerPrefs::DeleteKey("dataIsAhead");
}

void FirebaseLoginManager::CheckLogin() {
    const std::optional<Account> account = services::Get().accounts->Current();
    if (!account) {
        if (!noLoadData && !Session::AddressOfLocalSave().empty()) {
            session.address = Session::AddressOfLocalSave();
            if (session.whyLeft.empty()) session.whyLeft = "Account_SessionEnded";
        }
        Report(15.2f);
        return ShowLinkAccountUI();
    }
    Report(16.2f);
    if (std::exchange(session.isElsewhere, false))
        return StartLoadingViewController::instance->OfferRetry("Account_ElsewhereTitle", "Account_Elsewhere");
    services::Get().accounts->Reload({});  // another device may have changed its address
    EnterAccount(*account);
    CheckUploadCurrDataToServer(/*cachedLogin=*/true);
}

void FirebaseLoginManager::EnterAccount(const Account& account) {
    if (account.id != userID) StopMirroring();
    session.Enter(account);
}

void FirebaseLoginManager::DisplayErrorMessage(const Answer& answer) {
    if (answer.message.empty()) return;
    FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.DisplayErrorMessage: " + answer.message);
    Log::Info(userID.empty() ? answer.message : answer.message + " #" + userID);
}

// --- The sign-in pop-up ---

void FirebaseLoginManager::AnonymousLoginToFirebase() {
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->SetLoadingObj(true);
    const auto signedIn = [this](const Answer& answer, const Account& account) {
        if (!answer) {
            DisplayErrorMessage(answer);
            return ShowMessage(answer.message);  // which also lets the player try again
        }
        EnterAccount(account);
        CheckUploadCurrDataToServer(/*cachedLogin=*/false);
        ClearLoginPopUp();
    };
    services::Get().accounts->SignInAnonymously({this, signedIn});
}

void FirebaseLoginManager::ShowLinkAccountUI() {
    if (const Ref<StartLoadingViewController> screen = StartLoadingViewController::instance) {
        screen->SetLoading(0);
        if (!LinkAccountController::instance) Instantiate(screen->LoginView, screen->CanvasTrans);
        screen->SetLoadingObj(false);
    } else if (ReferenceAssets::instance) {  // none between two scenes
        OpenPopUp<LinkAccountController>("LinkAccountUI", this, {});
    }
}

void FirebaseLoginManager::ClearLoginPopUp() {
    if (!LinkAccountController::instance) return;
    const Ref<Object> popUp = LinkAccountController::instance->object;
    if (!Content::ReleaseInstance(popUp)) Destroy(popUp);
    const Ref<SceneController> scenes = SceneController::instance;
    if (StartLoadingViewController::instance) {
        scenes->ClearBackActions();
        StartLoadingViewController::instance->SetLoadingObj(true);
    } else if (SettingMenuViewController::instance) {
        // Below the pop-up were the title's question and the settings; the settings' own entry would be gone with it.
        scenes->ClearBackActions();
        if (TitleViewMenuManager::instance)
            scenes->AddBackAction(TitleViewMenuManager::instance, [] { TitleViewMenuManager::instance->AskQuitGame(); });
        scenes->AddBackAction(SettingMenuViewController::instance, [] { SettingMenuViewController::instance->ClosePopUp(); });
    }
}

void FirebaseLoginManager::ShowMessage(const std::string& message) {
    if (const Ref<StartLoadingViewController> screen = StartLoadingViewController::instance) {
        screen->SetLoading(0);
        screen->SetLoadingObj(false);
    }
    if (!LinkAccountController::instance) return;
    LinkAccountController::instance->ErrorMessage(Translations::OfMessage(message));
}

// --- Version ---

namespace {
void ShowUpdateView() {
    const Ref<Object> view = Instantiate(StartLoadingViewController::instance->VersionUpdatePrefab, Object::FindAnywhere("Canvas"));
    if (const Ref<Object> close = view->Child("Panel/DownloadView/CloseButton"))
        close->GetComponent<Button>()->click.Add(view, [] { World::Quit(); });
    if (const Ref<Object> store = view->Child("Panel/DownloadView/StoreButton")) {
        store->SetActive(!WebAddresses::Get().storePage.empty());
        store->GetComponent<Button>()->click.Add(view, [] { WebAddresses::OpenPage(WebAddresses::Get().storePage); });
    }
    SceneController::instance->AddBackAction(view, [] { World::Quit(); });
}
}  // namespace

int FirebaseLoginManager::VersionCode() {
    const std::vector<std::string> parts = Split(services::Device::version, '.');
    return ParseInt(parts[0]).value_or(0) * 100000 + (parts.size() > 1 ? ParseInt(parts[1]).value_or(0) : 0);
}

void FirebaseLoginManager::isLatestVersion(std::function<void(bool)> callback) {
    if (!services::Device::hasNetwork) return callback(true);
    const auto read = [this, callback = std::move(callback)](const Answer& answer, const Snapshot& newest) {
        const Ref<StartLoadingViewController> screen = StartLoadingViewController::instance;
        // The session has ended while this screen stood.
        if (answer.code == services::UNAUTHENTICATED && services::Get().accounts->Current()) {
            services::Get().accounts->SignOut();
            return isLatestVersion(callback);
        }
        if (!answer) {
            DisplayErrorMessage(answer);
            if (screen) screen->OfferNewTry();
            return callback(false);
        }
        const int code = VersionCode();
        Log::Info("version: " + std::to_string(code) + ", newest: " + newest.Json());
        const bool isLatest = !newest.Get().IsWhole() || newest.Get().Whole() <= code;
        if (!isLatest && screen) {
            screen->SetLoadingObj(false);
            ShowUpdateView();
        }
        callback(isLatest);
    };
    services::Get().database->Read("PlatformVersionNumber/" + services::Device::platform, {this, read});
}

}  // namespace game
