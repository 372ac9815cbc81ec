#include "game/shell/start/StartLoadingViewController.h"

#include "engine/content/Content.h"
#include "engine/motion/Tween.h"
#include "engine/records/Files.h"
#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/cloud/screens/LoadingScreenController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/start/AddressableManager.h"
#include "game/shell/start/DownloadPopUpViewController.h"
#include "game/shop/purchases/IAPManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

REGISTER(StartLoadingViewController);

static std::string StoredPlayerID() { return NewPlayerPrefs::GetString("playerReadableID").value_or(std::string()); }

void StartLoadingViewController::OnCreate() { instance = this; }

void StartLoadingViewController::OnStart() {
    VersionText->text = Format("v.{0}.a", services::Device::version);
    GameManager::instance->currTips = GameManager::DRAW_TIP;
    if (LoadingScreenController::instance) LoadingScreenController::instance->UnloadLoadingScreen();  // it would cover what is asked here
    StartProgress();
}

// --- What it shows ---

void StartLoadingViewController::SetLoading(float percent) {
    const bool isShown = percent > 0;
    if (loadFill) loadFill->object->Parent()->SetActive(isShown);
    if (loadLabel) loadLabel->SetActive(isShown);
    if (!isShown) return;
    if (loadFill) {
        Tween::KillAll(loadFill);
        Tween::Fill(loadFill, percent * 0.01f, 0.4f);  // the steps are uneven, the bar isn't
    }
    if (loadTxt) loadTxt->text = ToText(percent) + "%";
}

void StartLoadingViewController::SetLoadingObj(bool enable) {
    LoadingObj->SetActive(enable);
    if (enable) {
        if (!badNetworkCoroutine) badNetworkCoroutine = StartRoutine(BadNetwork());
        return;
    }
    StopRoutine(badNetworkCoroutine);
    badNetworkObj->SetActive(false);  // it would cover what the player is asked now
}

// A full disk fails requests, too, where the server's file lies on this device.
static bool HasSpace() {
    const std::string tried = Files::DataFolder() + "/space";
    try {
        Files::Write(tried, std::string(512 << 10, ' '));
        Files::Remove(tried);
        return true;
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return false;
    }
}

void StartLoadingViewController::OfferNewTry() {
    if (TellOfFiles()) return;
    if (services::IsServerAnother()) OfferRetry("Start_FilesTitle", "Start_OtherServer");
    else OfferRetry("NoInternet_Title", "Start_NoNetwork");
}

bool StartLoadingViewController::TellOfFiles() {
    if (!HasSpace()) {
        OfferRetry("Start_NoSpaceTitle", "Start_NoSpace", Files::DataFolder());
        return true;
    }
    const std::string problem = services::FileProblem();
    if (!problem.empty()) OfferRetry("Start_FilesTitle", "Start_Files", problem);
    return !problem.empty();
}

void StartLoadingViewController::OfferRetry(const char* title, const char* message, const std::string& about) {
    NoNetworkPopUp->FindDeep("title")->GetComponent<Text>()->SetTerm(title);
    NoNetworkPopUp->FindDeep("message")->GetComponent<Text>()->SetTerm(message, {about});
    SetLoadingObj(false);
    NoNetworkPopUp->SetActive(true);
}

void StartLoadingViewController::ShowUnreadableSave(const std::string& playerID) {
    SetLoadingObj(false);
    UnreadableText->text = Format(Translations::Get("Start_Unreadable"), playerID);
    UnreadablePopUp->SetActive(true);
}

// The chain itself goes on: when it comes to its end after all, the player is taken along.
Routine StartLoadingViewController::BadNetwork() {
    co_await Seconds(20);
    badNetworkObj->SetActive(true);
    badNetworkCoroutine = {};
    Log::Info("Bad Network Pop up");
    DebugLogDisplayer::instance->UpdateLog("StartGame/", /*hide=*/true, /*completePath=*/false);
}

// --- The chain ---

void StartLoadingViewController::StartProgress() {
    if (isLoadingManagers || restartDataFinshHandleCalled) return KeepWaiting();  // the save is settled, and the next scene on its way
    ++pass;
    if (FirebaseLoginManager::instance->AutoLogDebug) StartTesterLog();
    SetLoading(0);
    const std::string id = StoredPlayerID();
    Log::Info("startprogress, tryget player id" + id);
    if (UserIDText && !id.empty()) UserIDText->text = "(" + id + ")";
    SettingMenuManager::Init(/*force=*/false);
    if (AudioManager::instance) AudioManager::instance->PlayMusic("Music");
    if (TellOfFiles()) return;
    if (!services::Device::hasNetwork) return OfferRetry("NoInternet_Title", "Start_NoNetwork");
    GameManager::instance->hasInternet = true;
    SetLoadingObj(false);  // a new pass has its own 20 s
    SetLoadingObj(true);
    if (GameManager::instance->isInited) {
        WarmRestart();
        return;
    }
    if (!std::exchange(GAInited, true)) services::Get().analytics->Start();
    FirebaseLoginManager::instance->isLatestVersion([check = Step(&StartLoadingViewController::CheckContent)](bool isLatest) {
        if (isLatest) check();
    });
}

// An answer that the present pass waits for. Those of earlier passes, and for a screen that has gone, come to nothing.
std::function<void()> StartLoadingViewController::Step(void (StartLoadingViewController::*step)()) {
    return [self = Ref<StartLoadingViewController>(this), asked = pass, step] {
        if (self && self->pass == asked) ((*self).*step)();
    };
}

void StartLoadingViewController::CheckContent() {
    AddressableManager::instance->Init(Step(&StartLoadingViewController::AddressablesReadyCallback));
}

void StartLoadingViewController::StartTesterLog() {
    Preferences::SetInt("DebugTime", Preferences::GetInt("DebugTime", -1) + 1);
    GameManager::instance->StartUploadDebugLogServer();
}

// After a log-out: the version, the content and the managers are there already.
void StartLoadingViewController::WarmRestart() {
    const std::string& id = PlayerSaveDataManager::data->readable_id;
    UserIDText->text = id.empty() ? "" : "ID: " + id;
    FirebaseLoginManager::instance->Init(Step(&StartLoadingViewController::StartLoadingContinue));
}

bool StartLoadingViewController::ShowDownloadPopUp() {
    if (!AddressableManager::instance->popUpCache) return false;
    AddressableManager::instance->popUpCache->object->SetActive(true);
    SetLoadingObj(false);
    return true;
}

void StartLoadingViewController::AddressablesReadyCallback() {
    Log::Info("~~~ AddressablesReadyCallback");
    if (ShowDownloadPopUp()) return;
    SetLoading(12);
    SceneController::instance->Init();
    SetLoading(13);
    const auto progress = [self = Ref<StartLoadingViewController>(this)](float percent) {
        if (self) self->SetLoading(percent);
    };
    FirebaseLoginManager::instance->Init(Step(&StartLoadingViewController::StartLoadingContinue), progress);
}

void StartLoadingViewController::StartLoadingContinue() {
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    SetLoading(20);
    Log::Info("~~~ Start Loading Continue: " + StoredPlayerID());
    NewPlayerPrefs::SetString("data", ToJson(save));
    Log::Info("startprogress TRYGET2did set string:" + StoredPlayerID());
    UserIDText->text = "ID: " + save.readable_id;
    NewPlayerPrefs::SetString("playerReadableID", save.readable_id);
    Log::Info("startprogress did set string:" + StoredPlayerID());
    SetLoading(21);
    FirebaseLoginManager::instance->SetUpDeviceSync();
    SetLoading(22);
    SetLoading(25);
    const auto catchUp = [this] {
        FirebaseLoginManager::instance->DataStructureUpdate();
        SetLoading(26);
        GameManager::instance->InitTimer();
    };
    FirebaseLoginManager::instance->CatchUp(catchUp);
    SetLoading(27);
    FirebaseLoginManager::instance->ClearLoginPopUp();
    SetLoading(28);
    if (isLoadingManagers || ShowDownloadPopUp()) return;
    isLoadingManagers = true;
    loadCoroutine = StartRoutine(StartLoadingContinueIEnumerator());
}

Routine StartLoadingViewController::StartLoadingContinueIEnumerator() {
    co_await NextFrame();
    SetLoadingObj(true);
    SetLoading(30);
    if (!GameManager::instance->isInited) {
        const ContentHandle audio = Content::Instantiate("AudioManager");
        SetLoading(30.1f);
        Log::Info("~~~ PartyManager");
        const ContentHandle party = Content::Instantiate("PartyManager");
        while (!party.IsDone()) co_await NextFrame();
        SetLoading(30.2f);
        Log::Info("~~~ MissionManager");
        const ContentHandle missions = Content::Instantiate("MissionManager");
        while (!missions.IsDone() || !audio.IsDone()) co_await NextFrame();
        if (audio.Failed() || party.Failed() || missions.Failed()) {  // nothing could follow without one of them
            isLoadingManagers = false;
            OfferNewTry();
            co_return;
        }
    }
    SetLoading(35);
    Log::Info("~~~ LoadAllData");
    PlayerSaveDataManager::instance->inited = false;  // a title that was left as it began may have taken the save before this one
    FirebaseLoginManager::instance->CatchUp([] { PlayerSaveDataManager::instance->LoadAllData(); });
    IAPManager::instance->Init();
}

// --- Where the game begins ---

// A run whose hero has fallen is closed by its end screen, in the run's scene.
bool StartLoadingViewController::IsRunEndedAtZeroHP() const {
    const std::string stored = NewPlayerPrefs::GetString(RestartGameData::KEY).value_or(std::string());
    if (!stored.starts_with('{') || !stored.ends_with('}')) return false;
    RestartGameData run;
    const bool isReadable = World::Try(object, [&] { FromJson(stored, run); });
    return isReadable && Approximately(run.heroCurrHP, 0);
}

void StartLoadingViewController::RestartDataFinishHandle() {
    if (!isLoadingManagers || std::exchange(restartDataFinshHandleCalled, true)) return;  // asked for by an earlier pass, or once more
    SetLoading(50);
    GameManager::instance->isInited = true;
    SceneController& scenes = *SceneController::instance;
    scenes.firstSceneLoaded = false;  // so that this screen goes when the next scene is ready
    if (PlayerSaveDataManager::data->t_tutorialPhase == 0 || IsRunEndedAtZeroHP()) {
        SetLoading(52);
        scenes.ChangeMainScene(SceneController::eScene::InGame, /*showLoading=*/false);
        return;
    }
    SetLoading(51.1f);
    scenes.tryLoadTitleView = true;
    scenes.ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/false);
}

// --- Controls ---

void StartLoadingViewController::RetryNetwork() {
    for (const Ref<Object>& popUp : {NoNetworkPopUp, UnreadablePopUp}) popUp->SetActive(false);
    StartProgress();
}

// Each request ends by itself, and offers a new try where it has failed: who began anew on a slow network would never get in.
void StartLoadingViewController::KeepWaiting() {
    badNetworkObj->SetActive(false);
    SetLoadingObj(true);
    Retries::Now();  // a stored run may wait for its dungeon
}

void StartLoadingViewController::ShowClearDataPopUp() {
    ClearDataPopUp->SetActive(true);
    clearDataBack.Push(this, [this] { HideClearDataPopUp(); });
}

void StartLoadingViewController::HideClearDataPopUp() {
    clearDataBack.Pop();
    ClearDataPopUp->SetActive(false);
}

void StartLoadingViewController::ClearLoginData() {
    FirebaseLoginManager::instance->ClearDownloads();
    StopAllRoutines();
    loadCoroutine = {};
    badNetworkCoroutine = {};
    isLoadingManagers = false;
    badNetworkObj->SetActive(false);
    HideClearDataPopUp();
    StartProgress();
}

void StartLoadingViewController::QuitGame() { World::Quit(); }

void StartLoadingViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(VersionText, UserIDText, LoginView, LoadingObj, NoNetworkPopUp, badNetworkObj, DownloadPopUpPrefab, VersionUpdatePrefab,
           ClearDataPopUp, UnreadablePopUp, UnreadableText, CanvasTrans, loadFill, loadTxt, loadLabel);
    CALLS(RetryNetwork, KeepWaiting, ShowClearDataPopUp, HideClearDataPopUp, ClearLoginData, QuitGame);
}

}  // namespace game
