// Mirrors every change of the save document online, in batches.
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/account/SaveCopies.h"
#include "game/cloud/database/BestKnownTime.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/Outbox.h"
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
}  // namespace

// What is sent together: all of it is stored, or nothing.
struct FirebaseLoginManager::Batch {
    int signIn = 0;  // during which it was made: a later one may go on with another save
    bool isWhole = false;
    bool holdsPurchase = false;  // it was made after the grant
    Updates raw;

    std::string RawJson() const {
        Value values = Value::EmptyObject();
        for (const auto& [path, value] : raw) values.Set(path, path.empty() ? "the whole save" : value());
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
    if (key == "/versionIndex") self.isRaised = true;  // by the caller
    if (!self.isCatchingUp) self.NotePlay();
    if (!myUserDB.empty()) {
        (jsonRawUpdate ? self.jsonUpdates : self.childUpdates).insert_or_assign(key, std::move(value));
        if (!self.isCatchingUp) self.BeginUpload();
    }
    if (hideIAPBlock) self.HideIAPBlockAfterUpload();
}

// Also where nothing can be sent, as in a run that goes on after its session: this device alone has what it brings.
void FirebaseLoginManager::NotePlay() {
    if (userID.empty()) return;
    isPlayed = true;
    RaiseVersion();
    NoteTurn(Save().deviceVersions, services::Device::Id(), start, Save().versionIndex);
    Save().lastPlayed = BestKnownTime().Milliseconds();
    Save().lastDevice = services::Device::model;
}

// At once, also while a batch without the change is on its way: a game that is killed then knows that it has more than that. And once
// the local copy was written, as the data folder may be copied while the game goes on.
void FirebaseLoginManager::RaiseVersion() {
    const bool isWritten = Save().versionIndex == PlayerSaveDataManager::instance->writtenVersion;
    if (std::exchange(isRaised, true) && !isWritten) return;
    RaiseAbove(Save().versionIndex);
    PlayerSaveDataManager::instance->SaveData();
}

// At the highest number it stays: of equal versions the local copy goes on.
void FirebaseLoginManager::RaiseAbove(int version) {
    Save().versionIndex = std::min(std::max(Save().versionIndex, version), INT32_MAX - 1) + 1;
}

void FirebaseLoginManager::BeginUpload() {
    if (!std::exchange(isUploading, true)) StartRoutine(UploadSoon());
}

void FirebaseLoginManager::CatchUp(const std::function<void()>& change, bool isServerThere) {
    const bool isPartOfAnother = std::exchange(isCatchingUp, true);  // as the calendar's new day is of the day's change
    World::Try(object, change);
    if (isPartOfAnother) return;
    isCatchingUp = false;
    if (!isServerThere || (childUpdates.empty() && jsonUpdates.empty())) return;
    RaiseVersion();
    BeginUpload();
}

void FirebaseLoginManager::ShowIAPBlock() { iapBlock = ReferenceAssets::instance->HoldUI(this, ReferenceAssets::Cover::Waiting); }

void FirebaseLoginManager::HideIAPBlockAfterUpload() {
    hideIAPBlockAfterUpload = isUploading;
    if (!isUploading) iapBlock.reset();
}

// The version has risen before the wait, and the local copy is written within it. So that copy is never behind the online
// one, and a game that is killed while it uploads goes on with all that the player had.
Routine FirebaseLoginManager::UploadSoon() {
    co_await RealSeconds(GATHERING);
    SendBatch();
}

void FirebaseLoginManager::SendBatch() {
    if (myUserDB.empty()) return BatchEnded();
    const Updates plain = std::exchange(childUpdates, {}), raw = std::exchange(jsonUpdates, {});
    isRaised = false;
    const Batch batch{.signIn = session.number,
                      .isWhole = isWholeUploadDue || raw.contains(""),
                      .holdsPurchase = IAPManager::instance->IsServerBlocking(),
                      .raw = raw};
    const auto answered = [this, batch](const Answer& answer) { BatchAnswered(batch, answer); };
    if (batch.isWhole) return services::Get().database->Write(myUserDB, WholeSave(), {this, answered});

    Value::Members values;
    for (const Updates* updates : {&plain, &raw})
        for (const auto& [path, value] : *updates) values.emplace_back(path, value());
    if (!plain.contains("/versionIndex")) values.emplace_back("/versionIndex", Save().versionIndex);
    values.emplace_back("/deviceVersions", Written(Save().deviceVersions));
    values.emplace_back("/lastPlayed", Save().lastPlayed);
    values.emplace_back("/lastDevice", Save().lastDevice);
    services::Get().database->Update(myUserDB, std::move(values), {this, answered});
}

Value FirebaseLoginManager::WholeSave() {
    isRaised = false;
    return Written(Save());
}

void FirebaseLoginManager::BatchAnswered(const Batch& batch, const Answer& answer) {
    if (batch.signIn != session.number) return BatchEnded();
    if (!answer) return BatchFailed(batch, answer);
    saveLastKey = "SetRawJsonValueAsync Finished";
    if (batch.isWhole) isWholeUploadDue = false;
    if (batch.holdsPurchase) IAPManager::instance->PurchaseSaveFinish(/*localSide=*/false);
    BatchEnded();
}

// Its changes stay in the local copy, and the next batch brings the whole save: later changes alone would leave another
// device a mixture of old and new.
void FirebaseLoginManager::BatchFailed(const Batch& batch, const Answer& answer) {
    saveLastKey = batch.RawJson();
    FirebaseUtility::ErrorMessageHandle("FirebaseLoginManager.UpdateDateIEnumerator Error Caught: " + answer.message +
                                        ", LastKey: " + saveLastKey);
    isWholeUploadDue = true;
    PlayerSaveDataManager::instance->SaveData();
    StopRoutine(makingUp);
    makingUp = StartRoutine(MakeUpLater());
    if (batch.holdsPurchase) IAPManager::instance->PurchaseSaveFailed(/*localSide=*/false);
    if (session.EndsBy(answer)) SessionEnded();
    if (answer.code == services::PERMISSION_DENIED) TakenOver();  // also by a copy of this device, which the listener can't tell
    BatchEnded();
}

Routine FirebaseLoginManager::MakeUpLater() {
    co_await RealSeconds(MAKE_UP_AFTER);
    if (!isWholeUploadDue || isUploading) co_return;
    CatchUp([] { SaveData("", PlayerSaveDataManager::data, /*jsonRawUpdate=*/true); });
}

void FirebaseLoginManager::BatchEnded() {
    if (!childUpdates.empty() || !jsonUpdates.empty()) {
        StartRoutine(UploadSoon());
        return;
    }
    isUploading = false;
    isPlayed = isPlayed && isWholeUploadDue;
    if (hideIAPBlockAfterUpload) HideIAPBlockAfterUpload();
    Outbox::Send();
}

bool FirebaseLoginManager::IsSaveOnline() const {
    return !myUserDB.empty() && !isUploading && !isWholeUploadDue && childUpdates.empty() && jsonUpdates.empty();
}

// The local copy is about to go, with all that failed batches left in it alone.
void FirebaseLoginManager::SendAllNow() {
    if (myUserDB.empty()) return;
    RaiseAbove(Save().versionIndex);
    SaveAllNow();
}

void FirebaseLoginManager::SaveAllNow() {
    if (!myUserDB.empty()) services::Get().database->Write(myUserDB, WholeSave());
}

}  // namespace game
