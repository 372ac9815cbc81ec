// Decides which copy of the save goes on, and binds the account to one device.
#include "engine/content/Content.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/account/SaveCopies.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/cloud/screens/SaveQuestionView.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/login/LoginEvent.h"
#include "game/run/flow/RestartGameData.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::MOVED_MARK;
using services::Snapshot;

namespace {
int VersionIn(const Value& version) {
    return version.IsWhole() ? static_cast<int>(std::clamp<std::int64_t>(version.Whole(), 0, INT32_MAX)) : 0;
}

Turns TurnsIn(const Snapshot& save) {
    Turns turns;
    for (const Snapshot& turn : save.Child("deviceVersions").Children()) turns[turn.Key()] = VersionIn(turn.Get());
    return turns;
}

void UploadTrace() { DebugLogDisplayer::instance->UpdateLog("SerializeUserData/", /*hide=*/true, /*completePath=*/false); }

// False: it can't be read, which the player is told.
bool TakeOnlineCopy(const Snapshot& node) {
    try {
        FirebaseUtility::ServerDataHandle(node);
        return true;
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("FirebaseUtility.ServerDataHandle Error Caught: ") + error.what());
        if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("ErrorExistPleaseContactUs", /*isSuccess=*/false);
        return false;
    }
}

// A new player's id is written before the save, which may never have followed.
bool HoldsSave(const Snapshot& node) { return node.Exists() && !(node.Children().size() == 1 && node.Child("readable_id").Exists()); }

// Of a run that was over, such as a killed raid, this device alone has the result. It counts as the start goes on.
bool HoldsResultFor(const std::string& user) {
    if (Session::OwnerOfLocalSave() != user) return false;
    try {
        const std::optional<RestartGameData> run = RestartGameData::Load();
        return run && run->heroCurrHP == 0;
    } catch (const std::exception&) {
        return false;
    }
}

void TakeAlongFrom(const Snapshot& online) {
    try {
        Save().TakeAlong(*FirebaseUtility::ReadSave(online));
    } catch (const std::exception& error) {
        FirebaseUtility::ErrorMessageHandle(std::string("What the online save has had can't be read: ") + error.what());
    }
}

// The game goes on with another account. Its id still leads to the old one, but what was paid for comes along.
void LeaveFormerAccount() {
    LoginEvent::TakeNewbieWeekAlong();
    if (!Save().readable_id.empty()) Save().former_ids.push_back(std::exchange(Save().readable_id, {}));
    for (const auto& [key, end] : Save().iap_passEnds) {
        PeriodPass pass;
        pass.PassKey = key;
        pass.EndDate = DateTime::FromMilliseconds(end);
        FirebaseUtility::UploadPeriodPass(pass);
    }
}
}  // namespace

void FirebaseLoginManager::CheckUploadCurrDataToServer(bool cachedLogin) {
    session.ReadProviders();
    Report(16.3f);
    const auto identify = [this] {
        if (session.IsLocalSaveForeign()) LeaveFormerAccount();
        if (!Save().readable_id.empty()) return;
        Report(16.43f);
        GenerateID();
        Report(16.432f);
    };
    if (cachedLogin && (noLoadData || session.IsLocalSaveForeign())) {
        Report(16.4f);
        dataFrom = 2;
        return LoadOnlineCopy(/*isChangedDevice=*/true, [this, identify](Loading end) {
            if (end == Loading::Moved) return MovedAway();
            if (end == Loading::Unreadable) return ShowUnreadable();
            if (end != Loading::Nothing) return Settled(16.8f);
            identify();
            UploadLocalCopy();
        });
    }
    Report(16.42f);
    identify();
    CheckIfUsingLocal();
}

// The save is read first: whoever takes the account after that raises its version, which Bind finds out.
void FirebaseLoginManager::CheckIfUsingLocal(bool isTakenMeanwhile) {
    const auto found = std::make_shared<Snapshot>();
    ReadForChoice("User/" + userID, [found](const Snapshot& online) { *found = online; });
    ReadForChoice("DeviceID/" + userID, [=, this](const Snapshot& device) {
        const Snapshot& online = *found;
        onlineVersion = VersionIn(online.Get()["versionIndex"]);
        if (device.Text().starts_with(MOVED_MARK)) return MovedAway(device.Text());
        const int local = Save().versionIndex;
        Log::Info("serverVersion: " + std::to_string(onlineVersion) + ", LocalVersion: " + std::to_string(local));
        const bool isChangedDevice = isTakenMeanwhile || device.Text() != services::Device::Id();
        const GoesOn choice = WhichGoesOn({.here = Save().deviceVersions,
                                           .online = TurnsIn(online),
                                           .device = services::Device::Id(),
                                           .isNewest = !device.Exists() || (!isChangedDevice && local >= onlineVersion),
                                           .isDamaged = session.isLocalSaveDamaged && HoldsSave(online)});
        if (choice == GoesOn::Ask) return AskWhichGoesOn(online);
        if (choice == GoesOn::Here && HoldsSave(online)) TakeAlongFrom(online);  // another device may have looked in meanwhile
        SelectUsingData(/*isUsingLocal=*/choice == GoesOn::Here, isChangedDevice);
    });
}

void FirebaseLoginManager::ReadForChoice(const std::string& path, std::function<void(const Snapshot&)> next) {
    auto read = [this, next = std::move(next), signIn = session.number](const Answer& answer, const Snapshot& found) {
        if (signIn != session.number) return;  // the player has begun anew meanwhile
        if (answer) next(found);
        else OfferNewTry(answer);
    };
    services::Get().database->Read(path, {this, std::move(read)});
}

void FirebaseLoginManager::AskWhichGoesOn(const Snapshot& online) {
    const Ref<StartLoadingViewController> screen = StartLoadingViewController::instance;
    screen->SetLoadingObj(false);
    const Ref<SaveQuestionView> question =
        Instantiate(Content::GetTemplate("SaveQuestion"), screen->CanvasTrans)->GetComponent<SaveQuestionView>();
    question->Ask(Save(), online, [this, signIn = session.number](bool isLocal) {
        if (signIn != session.number) return;
        if (StartLoadingViewController::instance) StartLoadingViewController::instance->SetLoadingObj(true);
        if (isLocal) return GoOnWithLocalCopy();
        NewPlayerPrefs::SetString(Session::OTHER_SAVE_KEY, ToJson(Save()));
        FirebaseUtility::RemoveCachedDataAfterChangingDevice();  // a run's result may be of an act that the other game has yet to reach
        SelectUsingData(/*isUsingLocal=*/false, /*isChangedDevice=*/true);
    });
}

// The player has chosen it. Another device may write until the account is bound: the copy that is kept aside has all of that.
void FirebaseLoginManager::GoOnWithLocalCopy() {
    session.isLocalSaveDamaged = false;
    dataFrom = 1;
    onlineVersion = ANY_VERSION;
    Bind([this](bool) {
        ReadForChoice("User/" + userID, [this](const Snapshot& online) {
            NewPlayerPrefs::SetString(Session::OTHER_SAVE_KEY, online.Json());
            // The player has decided about all that is there. This one's game isn't yet.
            Turns& turns = Save().deviceVersions;
            for (const auto& [turn, version] : TurnsIn(online)) turns[turn] = std::max(turns.Get(turn), version);
            RaiseAbove(VersionIn(online.Get()["versionIndex"]));
            NoteTurn(turns, services::Device::Id(), start, Save().versionIndex);
            TakeAlongFrom(online);
            MirrorLocalCopy();
        });
    });
}

// Either copy may be the newer one, so both stay as they are and the game doesn't go on with one.
void FirebaseLoginManager::OfferNewTry(const Answer& answer) {
    FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.CheckIfUsingLocal Error Caught: " + answer.message);
    StopMirroring();
    if (session.EndsBy(answer)) return LeaveForStart("Account_SessionEnded");
    ClearLoginPopUp();
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->OfferNewTry();
    else RestartWithSave();
}

// The account has a save, so that no new game may take its place. The player can only try again, or write to us.
void FirebaseLoginManager::ShowUnreadable() {
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->ShowUnreadableSave(unreadableID);
    else RestartWithSave();
}

void FirebaseLoginManager::SelectUsingData(bool isUsingLocal, bool isChangedDevice) {
    if (isUsingLocal) return UploadLocalCopy();
    dataFrom = 2;
    LoadOnlineCopy(isChangedDevice, [this](Loading end) {
        if (end == Loading::Moved) return MovedAway();
        if (end == Loading::Nothing) return UploadLocalCopy();
        Settled(end == Loading::Done ? 16.75f : 16.74f);
        if (end == Loading::Done) return;
        Log::Error("!!! SelectUsingData - GetValueAsync error: ");
        Log::Error(ToJson(*PlayerSaveDataManager::data));
        UploadTrace();
    });
}

void FirebaseLoginManager::UploadLocalCopy() {
    dataFrom = 1;
    Bind([this](bool isSame) {
        if (!isSame) return CheckIfUsingLocal(/*isTakenMeanwhile=*/true);
        if (Save().versionIndex <= onlineVersion) RaiseAbove(onlineVersion);  // or a device that has just read it would go on with it
        MirrorLocalCopy();
    });
}

void FirebaseLoginManager::MirrorLocalCopy() {
    PlayerSaveDataManager::instance->Write();  // first, so that a kill doesn't leave it behind
    session.BeginMirroring();
    isWholeUploadDue = isPlayed = true;  // partial updates alone would leave half a save there
    auto written = [this, signIn = session.number](const Answer& answer) {
        if (signIn != session.number) return;
        if (!answer) return LocalCopyKept(answer);
        isWholeUploadDue = isPlayed = false;
        dataFrom = 3;
        Settled(16.73f);
    };
    services::Get().database->Write(myUserDB, WholeSave(), {this, written});
}

// It could not be uploaded.
void FirebaseLoginManager::LocalCopyKept(const Answer& answer) {
    DisplayErrorMessage(answer);
    Log::Error("!!! SelectUsingData - SetRawJsonValueAsync error: ");
    Log::Error(ToJson(*PlayerSaveDataManager::data));
    UploadTrace();
    Settled(16.72f);
}

void FirebaseLoginManager::LoadOnlineCopy(bool isChangedDevice, std::function<void(Loading)> done) {
    ReadForChoice("User/" + userID, [this, isChangedDevice, done = std::move(done)](const Snapshot& node) {
        onlineVersion = VersionIn(node.Get()["versionIndex"]);
        if (!HoldsSave(node)) return done(Loading::Nothing);
        if (node.Text().starts_with(MOVED_MARK)) return done(Loading::Moved);
        if (TakeMovedSave()) return RestartWithSave();  // the start decides which of the two goes on
        const bool isAnothersGameHere = session.IsLocalSaveForeign(), holdsResult = HoldsResultFor(userID);
        if (!TakeOnlineCopy(node)) {
            unreadableID = node.Child("readable_id").Text();
            StopMirroring();  // the local copy goes on, but nothing of it may get there
            return done(Loading::Unreadable);
        }
        start = services::RandomText(6);  // a copy of the data folder may hold the game that this one leaves
        if (isAnothersGameHere) {
            ForgetGame();
            NewPlayerPrefs::SetString("data", ToJson(Save()));
            NewPlayerPrefs::SetBool("didUpdateOct22", true);
        }
        session.OwnLocalSave();    // whose it is reaches the disk with it, or after a kill it would be the former account's
        session.myUserDB.clear();  // until the account is bound
        if (isChangedDevice && !holdsResult) FirebaseUtility::RemoveCachedDataAfterChangingDevice();
        dataFrom = 4;
        session.noLoadData = session.isLocalSaveDamaged = false;
        Bind([this, isChangedDevice, done](bool isSame) {
            if (!isSame) return LoadOnlineCopy(isChangedDevice, done);  // the device that had the account wrote until now
            isRaised = isPlayed = false;                                // what was changed meanwhile went with the other copy
            session.BeginMirroring();
            done(Loading::Done);
        });
    });
}

// From then on the server lets no other device write the save. Only then it is sure that nobody has gone on with it
// since its version was read.
void FirebaseLoginManager::Bind(std::function<void(bool isSame)> done) {
    NewPlayerPrefs::Flush();
    auto compare = [this, done = std::move(done)](const Snapshot& version) {
        done(onlineVersion == ANY_VERSION || VersionIn(version.Get()) == onlineVersion);
    };
    auto written = [this, signIn = session.number](const Answer& answer) {
        if (signIn == session.number && !answer) OfferNewTry(answer);  // and what is read below counts for nothing
    };
    services::Get().database->Write("DeviceID/" + userID, services::Device::Id(), {this, written});
    ReadForChoice("User/" + userID + "/versionIndex", compare);
}

void FirebaseLoginManager::Settled(float percent) {
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    Report(percent);
    if (const std::function<void()> callback = loginCallback) callback();
}

void FirebaseLoginManager::MovedAway(const std::string& mark) {
    Report(16.55f);
    // A log-in to it was cut short: the game on this device is another account's.
    if (session.IsLocalSaveForeign()) return LeaveForStart("Setting_ChangedAccount");
    if (!mark.empty()) NewPlayerPrefs::SetString(Session::MOVED_SAVE_KEY, mark + ToJson(Save()));  // may hold what never got online
    ClearData();
    session.whyLeft = "Setting_ChangedAccount";
    ShowLinkAccountUI();
}

// What this device had played before another one moved the account is the local copy again. False: there is nothing of it.
bool FirebaseLoginManager::TakeMovedSave() {
    const std::string mark = MOVED_MARK + userID, left = NewPlayerPrefs::GetString(Session::MOVED_SAVE_KEY).value_or("");
    if (!left.starts_with(mark + "{")) return false;
    ForgetGame();
    NewPlayerPrefs::DeleteKey(Session::MOVED_SAVE_KEY);
    NewPlayerPrefs::SetString("data", left.substr(mark.size()));
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    LoadLocalData();
    session.OwnLocalSave();
    return true;
}

void FirebaseLoginManager::StopMirroring() {
    session.StopMirroring();
    childUpdates.clear();
    jsonUpdates.clear();
    isWholeUploadDue = isRaised = isPlayed = false;
    StopDeviceSync();
}

void FirebaseLoginManager::LeaveAccount() {
    StopMirroring();
    session.Leave();
}

void FirebaseLoginManager::SessionEnded() {
    Log::Info("the session has ended");
    StopMirroring();
    services::Get().accounts->SignOut();  // or the server would refuse what it tells everybody, such as the time
    StartRoutine(LeaveWhenAtTitle());
}

// A run goes on to its end.
Routine FirebaseLoginManager::LeaveWhenAtTitle() {
    const auto isInRun = [] { return !TitleViewMenuManager::instance || SceneController::instance->IsChangingScene(); };
    while (!StartLoadingViewController::instance && isInRun()) co_await NextFrame();
    if (session.hasEnded) LeaveForStart("Account_SessionEnded");
}

// The game on this device stays, and waits there for its player.
void FirebaseLoginManager::LeaveForStart(const char* why) {
    PlayerSaveDataManager::instance->Write();
    services::Get().accounts->SignOut();
    LeaveAccount();
    session.whyLeft = why;
    RestartWithSave();
}

void FirebaseLoginManager::SetUpDeviceSync() {
    if (myUserDB.empty() || deviceListener != 0) return;
    auto changed = [this](const Answer& answer, const Snapshot& device) { IDChangeHandle(answer, device); };
    deviceListener = services::Get().database->Listen("DeviceID/" + userID, {this, changed});
}

void FirebaseLoginManager::IDChangeHandle(const Answer& answer, const Snapshot& device) {
    if (!answer) FirebaseUtility::ErrorMessageHandle("KeepDeviceSync: " + answer.message);
    if (session.EndsBy(answer)) SessionEnded();
    if (!answer) return;
    Log::Info("device of the account: " + device.Text() + ", this device: " + services::Device::Id());
    if (!device.Exists() || device.Text() == services::Device::Id()) return;
    if (!device.Text().starts_with(MOVED_MARK)) return TakenOver();
    StopMirroring();
    NewPlayerPrefs::SetString(Session::MOVED_SAVE_KEY, device.Text() + ToJson(Save()), /*forceUpdate=*/true);
    LogOut();
    session.whyLeft = "Setting_ChangedAccount";
}

void FirebaseLoginManager::TakenOver() {
    const bool holdsMore = isPlayed;
    StopMirroring();  // what is pending must not overwrite what the other device writes
    session.isElsewhere = Session::AddressOfLocalSave().empty();
    if (session.isElsewhere) {  // no address leads back to it: it stays signed in
        PlayerSaveDataManager::instance->Write();
        return RestartWithSave();
    }
    // What never got online stays here until the next log-in.
    if (holdsMore) return LeaveForStart("Account_TakenOver");
    LogOut();
    session.whyLeft = "Account_TakenOver";
}

void FirebaseLoginManager::StopDeviceSync() {
    if (deviceListener != 0) services::Get().database->StopListening(std::exchange(deviceListener, 0));
}

}  // namespace game
