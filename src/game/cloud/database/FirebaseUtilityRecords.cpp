// Small values that are read and written online.
#include "engine/records/Preferences.h"
#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
// Below the player's id, by the time.
std::string RecordPath(const std::string& node, const DateTime& time = FirebaseUtility::GetDateTime()) {
    // The default time is taken anew at each call, giving a path like GemsSpendRecord/u1/ followed
    // by the time.
    return node + "/" + FirebaseLoginManager::userID + "/" + FirebaseUtility::GetDateTimeString(time);
}
}  // namespace

// Calls back with true once for each new version: the number is stored before the callback, so the
// next call finds it equal. Any difference counts, a lower number too.
void FirebaseUtility::isNoticeShow(std::function<void(bool)> callback) {
    services::Get().database->Read("NoticeVersion", [callback = std::move(callback)](const Answer& answer, const Snapshot& notice) {
        if (!answer) ErrorMessageHandle("FirebaseUtility.isNoticeShow Error Caught: " + answer.message);
        // A failed read or a missing number ends here, and the stored version stays untouched.
        if (!notice.Get().IsWhole()) return callback(false);
        const int version = static_cast<int>(notice.Get().Whole());
        if (version == NewPlayerPrefs::GetInt("NoticeVersion")) return callback(false);
        NewPlayerPrefs::SetInt("NoticeVersion", version);
        PlayerSaveDataManager::instance->SaveData();
        callback(true);
    });
}

// An index of -1 means that no whole number was found; the answer tells whether the read itself
// failed.
void FirebaseUtility::GetGemsFirstChargeIndex(services::Reply<int> reply) {
    services::Get().database->Read("GemsFirstChargeIndex", [reply = std::move(reply)](const Answer& answer, const Snapshot& index) {
        reply(answer, index.Get().IsWhole() ? static_cast<int>(index.Get().Whole()) : -1);
    });
}

// Without the DownloadInited preference the answer is false and nothing is read online.
void FirebaseUtility::GetAddressableIgnoreVersion(std::function<void(bool)> callback) {
    if (!Preferences::Has("DownloadInited")) return callback(false);
    const auto read = [callback = std::move(callback)](const Answer&, const Snapshot& newest) {
        // True only if the installed version is lower than the online number; an equal one, or no
        // whole number there, gives false.
        callback(newest.Get().IsWhole() && FirebaseLoginManager::VersionCode() < newest.Get().Whole());
    };
    services::Get().database->Read("IgnoreAddressableChecking/QooApp", read);
}

// The path is built from the time of payment and the transaction, not from the present time, so
// sending the same purchase again writes to the same place instead of adding a record.
void FirebaseUtility::UploadPurchaseRecord(const DateTime& paid, const std::string& transaction, const std::string& json) {
    services::Get().database->Write(RecordPath("IAPPurchaseRecord", paid) + " @" + transaction, Value::Parse(json));
}

void FirebaseUtility::GemsSpendRecordUpload(const GemsSpendRecord& record) {
    static int gemsSpendRecordCount = 0;  // keeps records of the same second apart
    Value written;
    Fields::Writer(written).Write(record);
    services::Get().database->Write(RecordPath("GemsSpendRecord") + " @" + std::to_string(gemsSpendRecordCount++), std::move(written));
}

void FirebaseUtility::UploadDailyMissionInfo(bool isUpdated, const std::string& lastTime) {
    // Built once for both writes; two calls could fall into different seconds and split the pair.
    const std::string path = RecordPath("DailyMissionChecking");
    auto report = [](const Answer& answer) {
        if (!answer) ErrorMessageHandle("UploadDailyMissionInfo Error: " + answer.message);
    };
    services::Get().database->Write(path + "/isUpdated", isUpdated, report);
    services::Get().database->Write(path + "/lastTime", lastTime, report);
}

// --- Marks of cleared event dungeons ---

void FirebaseUtility::clear_clearedDescendedDungeons(const std::string& eventKey) {
    const std::shared_ptr<PlayerSaveData> save = PlayerSaveDataManager::data;
    if (!save->clearedDescendedDungeons.contains(eventKey)) return;
    Log::Info("I DID have " + eventKey + " saved, so clear it now");
    const std::vector<std::string> parts = Split(eventKey, '_');
    // Only keys with "Event" before the first underscore are erased: "Event_Fire_2" goes, while
    // "Tower_1" and a bare "Event" stay.
    if (parts.size() < 2 || parts[0] != "Event") return Log::Info("I can NOT clear " + eventKey + " because it is permanent content");
    save->clearedDescendedDungeons.erase(eventKey);
    SaveCaughtUp(save->clearedDescendedDungeons);
}

// Accounts made before February 2022 kept such marks for ever.
void FirebaseUtility::checkIfShouldClearDescendedDungeons() {
    Log::Info("BEGIN checkIfShouldClearDescendedDungeons");
    // This is 1 February 2022, 11:59:59.999 UTC; an account made at that very millisecond still
    // counts as old.
    constexpr std::int64_t LAST_OLD_ACCOUNT = 1643716799999;  // ms since 1970
    const std::string& user = FirebaseLoginManager::userID;
    // Outside 2022 by UTC nothing is done, nor without a user or for a newer account.
    if (DateTime::UtcNow().Year() != 2022 || user.empty() || FirebaseLoginManager::UserCreationTime() > LAST_OLD_ACCOUNT) return;
    const std::string path = "Event/ClearedDescendedDungeonsOnce/" + user;
    services::Get().database->Read(path, [path](const Answer& answer, const Snapshot& mark) {
        // Without knowing the mark nothing is cleared; a later call can try again.
        if (!answer) return;
        if (mark.Text() == "1") return Log::Info("already cleared once");
        Log::Info("need to clear once");
        // A copy, because clear_clearedDescendedDungeons erases from the saved map, which would
        // break a loop over that map and leave the key it was given dangling.
        const auto marks = PlayerSaveDataManager::data->clearedDescendedDungeons;
        for (const auto& [key, difficulties] : marks) {
            Log::Info("clear::" + key);
            clear_clearedDescendedDungeons(key);
        }
        // Written after the loop, so a run that is cut short is repeated rather than taken as
        // done. The mark is stored online by user, so it holds for the account's other devices
        // too.
        services::Get().database->Write(path, "1");
    });
}

}  // namespace game
