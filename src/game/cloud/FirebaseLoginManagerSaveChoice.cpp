// Decides which copy of the save goes on, and binds the account to one device.
#include "game/cloud/FirebaseLoginManager.h"
#include "game/cloud/FirebaseUtility.h"
#include "game/data/NewPlayerPrefs.h"
#include "game/data/PlayerSaveData.h"
#include "game/data/PlayerSaveDataManager.h"
#include "game/shell/DebugLogDisplayer.h"
#include "game/shell/ReferenceAssets.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr const char* OWNER_KEY = "dataUserID";     // local preference: whose the local save is

int VersionOf(const Snapshot& node) {
    const Value& version = node.Get()["versionIndex"];
    return version.IsNumber() ? static_cast<int>(version.Whole()) : 0;
}

void UploadTrace() {
    if (DebugLogDisplayer::instance) DebugLogDisplayer::instance->UpdateLog("SerializeUserData/", true, false);
}

// A sign-in that was cut short can leave another account's save here.
bool IsLocalCopyForeign() {
    const std::string owner = NewPlayerPrefs::GetString(OWNER_KEY).value_or("");
    return !owner.empty() && owner != FirebaseLoginManager::userID;
}
} // namespace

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
    CheckIfUsingLocal([this](bool isUsingLocal, bool isChangedDevice) { SelectUsingData(isUsingLocal, isChangedDevice); });
}

void FirebaseLoginManager::CheckIfUsingLocal(std::function<void(bool, bool)> callback) {
    auto failed = [](const Answer& answer) {
        FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.CheckIfUsingLocal Error Caught: " + answer.message);
        DisplayErrorMessage(answer);
    };
    services::Get().database->Read("DeviceID/" + userID, {this, [this, failed, callback = std::move(callback)](const Answer& answer, const Snapshot& device) {
        if (!answer) {
            failed(answer);
            return callback(false, true);
        }
        if (!device.Exists()) return callback(true, true);
        if (device.Text().starts_with(MOVED_MARK)) return MovedAway();
        if (device.Text() != services::Device::Id()) {
            Log::Info("Use server data instead of local");
            return callback(false, true);
        }
        services::Get().database->Read("User/" + userID + "/versionIndex", {this, [failed, callback](const Answer& answer, const Snapshot& version) {
            if (!answer) {
                failed(answer);
                return callback(false, false);
            }
            const int online = version.Get().IsNumber() ? static_cast<int>(version.Get().Whole()) : 0;
            const int local = PlayerSaveDataManager::data->versionIndex;
            Log::Info("serverVersion: " + std::to_string(online) + ", LocalVersion: " + std::to_string(local));
            callback(local >= online, false);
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
    StartMirroring();
    const Value document = Written(*PlayerSaveDataManager::data);
    onlineVersion = PlayerSaveDataManager::data->versionIndex;
    services::Get().database->Write(myUserDB, document, {this, [this, document](const Answer& answer) {
        if (answer) {
            dataFrom = 3;
            return Settled(16.73f);
        }
        isWholeUploadDue = true;        // partial updates alone would leave half a save there
        DisplayErrorMessage(answer);
        Log::Error("!!! SelectUsingData - SetRawJsonValueAsync error: ");
        Log::Error(document.ToJson());
        UploadTrace();
        Settled(16.72f);
    }});
}

void FirebaseLoginManager::LoadOnlineCopy(std::function<void(Loading)> done) {
    services::Get().database->Read("User/" + userID, {this, [this, done = std::move(done)](const Answer& answer, const Snapshot& node) {
        // The local copy may be older than the online one: it goes on, but nothing of it may get there.
        if (!answer) {
            DisplayErrorMessage(answer);
            StopMirroring();
            return done(Loading::Failed);
        }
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
        BindAndCheck(VersionOf(node), done);
    }});
}

// The device that had the account may have written until it was taken from it: then the copy is read again.
void FirebaseLoginManager::BindAndCheck(int loadedVersion, std::function<void(Loading)> done) {
    onlineVersion = loadedVersion;
    auto ready = [this, done] {
        StartMirroring();
        done(Loading::Done);
    };
    if (services::Device::Id().empty()) return ready();
    services::Get().database->Write("DeviceID/" + userID, services::Device::Id(), {this, [this, loadedVersion, ready, done](const Answer& answer) {
        isBound = static_cast<bool>(answer);
        if (!answer) return ready();                    // each upload tries again
        services::Get().database->Read("User/" + userID + "/versionIndex", {this, [this, loadedVersion, ready, done](const Answer& answer, const Snapshot& version) {
            const bool isSame = !answer || !version.Get().IsNumber() || version.Get().Whole() == loadedVersion;
            if (isSame) ready();
            else LoadOnlineCopy(done);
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
    myUserDB.clear();
    childUpdates.clear();
    jsonUpdates.clear();
    isWholeUploadDue = false;
    StopDeviceSync();
}

void FirebaseLoginManager::SetUpDeviceSync() {
    if (services::Device::Id().empty() || myUserDB.empty()) return;
    const std::string path = "DeviceID/" + userID;
    services::Get().database->Write(path, services::Device::Id(), {this, [this, path, user = userID](const Answer& answer) {
        if (!answer || user != userID) return;          // each upload tries again
        StopDeviceSync();
        isBound = true;
        deviceListener = services::Get().database->Listen(path, {this, [this](const Answer& answer, const Snapshot& device) { IDChangeHandle(answer, device); }});
    }});
}

void FirebaseLoginManager::IDChangeHandle(const Answer& answer, const Snapshot& device) {
    if (!answer) return FirebaseUtility::ErrorMessageHandle("KeepDeviceSync: " + answer.message);
    Log::Info("device of the account: " + device.Text() + ", this device: " + services::Device::Id());
    if (!device.Exists() || device.Text() == services::Device::Id()) return;
    StopMirroring();        // what is pending must not overwrite what the other device writes
    LogOut();
}

void FirebaseLoginManager::StopDeviceSync() {
    if (deviceListener != 0) services::Get().database->StopListening(std::exchange(deviceListener, 0));
    isBound = false;
}

} // namespace game
