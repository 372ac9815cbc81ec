// Decides which copy of the save goes on, and binds the account to one device.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
// Local preferences: whose the local save is; and, as long as it isn't sure that no other device has gone on with the
// account, the version of the online copy that it follows.
constexpr const char* OWNER_KEY = "dataUserID";
constexpr const char* UNSURE_KEY = "dataOnlineVersion";

int VersionIn(const Value& version) { return version.IsWhole() ? static_cast<int>(version.Whole()) : 0; }

void UploadTrace() { DebugLogDisplayer::instance->UpdateLog("SerializeUserData/", true, false); }

// A sign-in that was cut short can leave another account's save here.
bool IsLocalCopyForeign() {
    const std::string owner = NewPlayerPrefs::GetString(OWNER_KEY).value_or("");
    return !owner.empty() && owner != FirebaseLoginManager::userID;
}
}  // namespace

void FirebaseLoginManager::CheckUploadCurrDataToServer(bool cachedLogin) {
    UpdateProviderList();
    Report(16.3f);
    if (cachedLogin && (noLoadData || IsLocalCopyForeign())) {
        Report(16.4f);
        dataFrom = 2;
        LoadOnlineCopy([this](Loading end) {
            if (end == Loading::Moved) return MovedAway();
            if (end == Loading::Nothing) return UploadLocalCopy();
            // There is no other copy to go on with. The start screen offers another try.
            if (end == Loading::Failed) return Report(16.5f);
            if (end == Loading::Done) FirebaseUtility::RemoveCachedDataAfterChangingDevice();
            Settled(16.8f);
        });
        return;
    }
    Report(16.42f);
    if (PlayerSaveDataManager::data->readable_id.empty()) {
        Report(16.43f);
        GenerateID();
        Report(16.432f);
    }
    CheckIfUsingLocal([this, signIn = signIns](bool isUsingLocal, bool isChangedDevice) {
        if (signIn == signIns) SelectUsingData(isUsingLocal, isChangedDevice);  // else the player has cleared all data meanwhile
    });
}

void FirebaseLoginManager::CheckIfUsingLocal(std::function<void(bool, bool)> callback) {
    auto failed = [](const Answer& answer) {
        FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.CheckIfUsingLocal Error Caught: " + answer.message);
        DisplayErrorMessage(answer);
    };
    services::Get().database->Read(
        "DeviceID/" + userID,
        {this, [this, failed, callback = std::move(callback)](const Answer& answer, const Snapshot& device) {
             if (!answer) {
                 failed(answer);
                 return callback(false, true);
             }
             onlineVersion = ANY_VERSION;
             if (!device.Exists()) return callback(true, true);
             if (device.Text().starts_with(MOVED_MARK)) return MovedAway();
             if (device.Text() != services::Device::Id()) {
                 Log::Info("Use server data instead of local");
                 return callback(false, true);
             }
             services::Get().database->Read(
                 "User/" + userID + "/versionIndex",
                 {this, [this, failed, callback](const Answer& answer, const Snapshot& version) {
                      if (!answer) {
                          failed(answer);
                          return callback(false, false);
                      }
                      onlineVersion = VersionIn(version.Get());
                      const int local = PlayerSaveDataManager::data->versionIndex;
                      Log::Info("serverVersion: " + std::to_string(onlineVersion) + ", LocalVersion: " + std::to_string(local));
                      const bool isUnsure = NewPlayerPrefs::HasKey(UNSURE_KEY);
                      callback(isUnsure ? onlineVersion == NewPlayerPrefs::GetInt(UNSURE_KEY) : local >= onlineVersion, false);
                  }});
         }});
}

void FirebaseLoginManager::SelectUsingData(bool isUsingLocal, bool isChangedDevice) {
    if (isUsingLocal) return UploadLocalCopy();
    dataFrom = 2;
    LoadOnlineCopy([this, isChangedDevice](Loading end) {
        if (end == Loading::Moved) return MovedAway();
        if (end == Loading::Nothing) return UploadLocalCopy();
        if (end == Loading::Done && isChangedDevice) FirebaseUtility::RemoveCachedDataAfterChangingDevice();
        Settled(end == Loading::Done ? 16.75f : 16.74f);
        if (end == Loading::Done) return;
        Log::Error("!!! SelectUsingData - GetValueAsync error: ");
        Log::Error(ToJson(*PlayerSaveDataManager::data));
        UploadTrace();
    });
}

void FirebaseLoginManager::UploadLocalCopy() {
    dataFrom = 1;
    Bind([this, signIn = signIns](const Answer& answer, bool isSame) {
        if (signIn != signIns) return;
        if (answer && !isSame) return SelectUsingData(false, true);  // another device has just gone on with it
        StartMirroring();
        isWholeUploadDue = true;  // partial updates alone would leave half a save there
        if (!answer) return LocalCopyKept(answer);
        services::Get().database->Write(myUserDB, Written(*PlayerSaveDataManager::data), {this, [this](const Answer& answer) {
                                                                                              if (!answer) return LocalCopyKept(answer);
                                                                                              isWholeUploadDue = false;
                                                                                              dataFrom = 3;
                                                                                              Settled(16.73f);
                                                                                          }});
    });
}

// It could not be uploaded.
void FirebaseLoginManager::LocalCopyKept(const Answer& answer) {
    DisplayErrorMessage(answer);
    Log::Error("!!! SelectUsingData - SetRawJsonValueAsync error: ");
    Log::Error(ToJson(*PlayerSaveDataManager::data));
    UploadTrace();
    Settled(16.72f);
}

void FirebaseLoginManager::LoadOnlineCopy(std::function<void(Loading)> done) {
    services::Get().database->Read(
        "User/" + userID,
        {this, [this, done = std::move(done), signIn = signIns](const Answer& answer, const Snapshot& node) {
             if (signIn != signIns) return;
             // The local copy may be older than the online one: it goes on, but nothing of it may get there.
             if (!answer) {
                 DisplayErrorMessage(answer);
                 StopMirroring();
                 return done(Loading::Failed);
             }
             onlineVersion = VersionIn(node.Get()["versionIndex"]);
             if (!node.Exists()) return done(Loading::Nothing);
             if (node.Text().starts_with(MOVED_MARK)) return done(Loading::Moved);
             try {
                 FirebaseUtility::ServerDataHandle(node);
             } catch (const std::exception& error) {
                 FirebaseUtility::ErrorMessageHandle(std::string("FirebaseUtility.ServerDataHandle Error Caught: ") + error.what());
                 if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("ErrorExistPleaseContactUs", false);
                 StopMirroring();
                 return done(Loading::Unreadable);
             }
             dataFrom = 4;
             noLoadData = false;
             Bind([this, done, signIn](const Answer& answer, bool isSame) {
                 if (signIn != signIns) return;
                 if (answer && !isSame) return LoadOnlineCopy(done);  // the device that had the account wrote until now
                 StartMirroring();
                 done(Loading::Done);
             });
         }});
}

// From then on the server lets no other device write the save. Only then it is sure that nobody has gone on with it
// since its version was read. When the answer doesn't come, the next upload tries again.
void FirebaseLoginManager::Bind(std::function<void(const Answer&, bool isSame)> done) {
    if (onlineVersion != ANY_VERSION) NewPlayerPrefs::SetInt(UNSURE_KEY, onlineVersion);
    NewPlayerPrefs::Flush();
    services::Get().database->Write("DeviceID/" + userID, services::Device::Id(),
                                    {this, [this, done = std::move(done), signIn = signIns](const Answer& answer) {
                                         if (!answer) return done(answer, false);
                                         services::Get().database->Read(
                                             "User/" + userID + "/versionIndex",
                                             {this, [this, done, signIn](const Answer& answer, const Snapshot& version) {
                                                  if (signIn != signIns) return done(Answer::Cancelled(), false);
                                                  isBound =
                                                      answer && (onlineVersion == ANY_VERSION || VersionIn(version.Get()) == onlineVersion);
                                                  if (isBound) NewPlayerPrefs::DeleteKey(UNSURE_KEY);
                                                  done(answer, isBound);
                                              }});
                                     }});
}

void FirebaseLoginManager::Settled(float percent) {
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    Report(percent);
    if (const std::function<void()> callback = loginCallback) callback();
}

void FirebaseLoginManager::MovedAway() {
    Report(16.55f);
    ClearData();
    ShowLinkAccountUI();
}

void FirebaseLoginManager::StartMirroring() {
    myUserDB = "User/" + userID;
    NewPlayerPrefs::SetString(OWNER_KEY, userID);
}

void FirebaseLoginManager::StopMirroring() {
    ++signIns;
    myUserDB.clear();
    childUpdates.clear();
    jsonUpdates.clear();
    isWholeUploadDue = false;
    StopDeviceSync();
}

void FirebaseLoginManager::SetUpDeviceSync() {
    if (!isBound || deviceListener != 0) return;  // the upload that binds it calls again
    deviceListener = services::Get().database->Listen(
        "DeviceID/" + userID, {this, [this](const Answer& answer, const Snapshot& device) { IDChangeHandle(answer, device); }});
}

void FirebaseLoginManager::IDChangeHandle(const Answer& answer, const Snapshot& device) {
    if (!answer) return FirebaseUtility::ErrorMessageHandle("KeepDeviceSync: " + answer.message);
    Log::Info("device of the account: " + device.Text() + ", this device: " + services::Device::Id());
    if (!device.Exists() || device.Text() == services::Device::Id()) return;
    StopMirroring();  // what is pending must not overwrite what the other device writes
    LogOut();
}

void FirebaseLoginManager::StopDeviceSync() {
    if (deviceListener != 0) services::Get().database->StopListening(std::exchange(deviceListener, 0));
    isBound = false;
}

}  // namespace game
