// Mirrors every change of the save document online, in batches.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
constexpr double GATHERING = 0.2;     // seconds in which the changes of one action come together
constexpr double MAKE_UP_AFTER = 30;  // seconds from a failed batch to a whole upload, when no change brings one earlier

// At the highest number it stays: of equal versions the local copy goes on.
void RaiseVersion() {
    if (Save().versionIndex < INT32_MAX) ++Save().versionIndex;
}
}  // namespace

// What is sent together.
struct FirebaseLoginManager::Batch {
    std::string user;  // path of the account's node
    int signIn = 0;    // during which it was made: a later one may go on with another save
    Value::Members plain;
    std::vector<std::pair<std::string, std::function<Value()>>> raw;

    std::string RawJson() const {
        Value values = Value::EmptyObject();
        for (const auto& [path, value] : raw) values.Set(path, value());
        return values.ToJson();
    }
};

std::shared_ptr<const void> FirebaseLoginManager::DocumentAround(const void* field) {
    const std::shared_ptr<PlayerSaveData>& save = PlayerSaveDataManager::data;
    const auto* begin = reinterpret_cast<const char*>(save.get());
    const auto* at = static_cast<const char*>(field);
    return std::less_equal<>()(begin, at) && std::less<>()(at, begin + sizeof(PlayerSaveData)) ? save : nullptr;
}

void FirebaseLoginManager::Queue(const std::string& key, std::function<Value()> value, bool jsonRawUpdate, bool hideIAPBlock) {
    FirebaseLoginManager& self = *instance;
    if (!myUserDB.empty()) {
        (jsonRawUpdate ? self.jsonUpdates : self.childUpdates).insert_or_assign(key, std::move(value));
        if (!std::exchange(self.isUploading, true)) self.StartRoutine(self.UploadSoon());
    }
    if (hideIAPBlock) self.HideIAPBlockAfterUpload();
}

void FirebaseLoginManager::HideIAPBlockAfterUpload() {
    hideIAPBlockAfterUpload = isUploading;
    const Ref<ReferenceAssets> assets = ReferenceAssets::instance;  // none between two scenes
    if (!isUploading && assets && assets->IAPUIBlock) assets->IAPUIBlock->SetActive(false);
}

// The version rises before the wait and the local copy is written within it. So that copy is never behind the online
// one, and a game that is killed while it uploads goes on with all that the player had.
Routine FirebaseLoginManager::UploadSoon() {
    const bool isRaisedByCaller = childUpdates.contains("/versionIndex");
    if (!isRaisedByCaller) {
        RaiseVersion();
        PlayerSaveDataManager::instance->SaveData();
    }
    co_await RealSeconds(GATHERING);
    SendBatch();
}

void FirebaseLoginManager::SendBatch() {
    if (myUserDB.empty()) return BatchEnded();
    auto batch = std::make_shared<Batch>();
    batch->user = myUserDB;
    batch->signIn = signIns;
    saveLastKey = "Start UpdateChildrenAsync";
    for (const auto& [path, value] : std::exchange(childUpdates, {})) batch->plain.emplace_back(path, value());
    const bool hasVersion =
        std::any_of(batch->plain.begin(), batch->plain.end(), [](const auto& update) { return update.first == "/versionIndex"; });
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    if (!hasVersion) batch->plain.emplace_back("/versionIndex", save->versionIndex);
    if (isWholeUploadDue) jsonUpdates.insert_or_assign("", [save] { return Written(*save); });
    for (const auto& [path, value] : std::exchange(jsonUpdates, {})) batch->raw.emplace_back(path, value);
    if (!IAPManager::instance->IsServerBlocking()) return SendPlain(batch);
    // The local copy waits for this batch, so the online one will be ahead: it gets all of a purchase in one write, or none.
    isWholeUploadDue = true;
    batch->raw = {{"", [whole = Written(*save)] { return whole; }}};
    SendRaw(batch, 0);
}

void FirebaseLoginManager::SendPlain(const std::shared_ptr<Batch>& batch) {
    services::Get().database->Update(batch->user, std::move(batch->plain), {this, [this, batch](const Answer& answer) {
                                                                                if (!answer)
                                                                                    return BatchFailed(answer.message, batch->RawJson());
                                                                                saveLastKey = "UpdateChildrenAsync Finished";
                                                                                SendRaw(batch, 0);
                                                                            }});
}

void FirebaseLoginManager::SendRaw(const std::shared_ptr<Batch>& batch, std::size_t next) {
    if (next == batch->raw.size()) {
        saveLastKey = "SetRawJsonValueAsync Finished";
        IAPManager::instance->PurchaseSaveFinish(/*localSide=*/false);
        return BatchEnded();
    }
    if (batch->signIn != signIns) return BatchEnded();
    const auto& [path, value] = batch->raw[next];
    saveLastKey = path;
    const std::string at = path.empty() || path.starts_with('/') ? batch->user + path : batch->user + "/" + path;
    services::Get().database->Write(at, value(), {this, [this, batch, next](const Answer& answer) {
                                                      if (!answer) return BatchFailed(answer.message, saveLastKey);
                                                      if (batch->raw[next].first.empty()) isWholeUploadDue = false;
                                                      SendRaw(batch, next + 1);
                                                  }});
}

// Its changes stay in the local copy, and the next batch brings the whole save: later changes alone would leave another
// device a mixture of old and new.
void FirebaseLoginManager::BatchFailed(const std::string& message, const std::string& lastKey) {
    saveLastKey = lastKey;
    FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.UpdateDateIEnumerator Error Caught: " + message +
                                        (lastKey.empty() ? ", LastKey not found" : ", LastKey: " + lastKey));
    isWholeUploadDue = true;
    StopRoutine(makingUp);
    makingUp = StartRoutine(MakeUpLater());
    IAPManager::instance->PurchaseSaveFailed(/*localSide=*/false);
    BatchEnded();
}

Routine FirebaseLoginManager::MakeUpLater() {
    co_await RealSeconds(MAKE_UP_AFTER);
    if (isWholeUploadDue && !isUploading) SaveData("", PlayerSaveDataManager::data, /*jsonRawUpdate=*/true);
}

void FirebaseLoginManager::BatchEnded() {
    if (!childUpdates.empty() || !jsonUpdates.empty()) {
        StartRoutine(UploadSoon());
        return;
    }
    isUploading = false;
    if (hideIAPBlockAfterUpload) HideIAPBlockAfterUpload();
}

// The local copy is about to go, with all that failed batches left in it alone.
void FirebaseLoginManager::SendAllNow() {
    if (myUserDB.empty()) return;
    RaiseVersion();
    SaveAllNow();
}

void FirebaseLoginManager::SaveAllNow() {
    if (!myUserDB.empty()) services::Get().database->Write(myUserDB, Written(*PlayerSaveDataManager::data));
}

}  // namespace game
