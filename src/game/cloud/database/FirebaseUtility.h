#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/shop/purchases/IAPManager.h"
#include "services/Answer.h"

namespace services {
class Snapshot;
}

namespace game {

class DescendedLevel;
class LimitEventBase;
class LoginEvent;
class LuckyDrawData;
class PlayerSaveData;
struct GemsSpendRecord;
struct MPStoreData;
struct PeriodPass;
struct RedeemCodeData;
struct ShopAvailableSetting;

struct LiveEvents {
    std::vector<std::shared_ptr<LimitEventBase>> running;
    bool isWhole = true;  // false: a record can't be read, and was left out
};

// The game's clock, its error report, and what it reads and writes online beside the save.
//
// Callbacks come on the main thread, at most once. A read that fails is reported, and replies so: what it would have answered is unknown
// then, not empty. `UntilKnown` asks again.
class FirebaseUtility {
public:
    // --- Clock ---
    // The device's time in UTC, put right by the server. Every date decision uses it. Until it is synchronised it
    // reads as 1970-01-01, while the server can't be reached as the smallest date.
    static DateTime GetDateTime();
    static std::string GetDateTimeString(const DateTime& time = GetDateTime());   // "yyyy-MM-dd HH:mm:ss"
    static bool IsClockSet() { return serverAdditionSecond > NOT_SYNCHRONISED; }  // not before the server's answer, nor offline
    static bool HasCome(const DateTime& moment) { return IsClockSet() && GetDateTime() >= moment; }
    static void SetDateTime(std::function<void()> done = {}, std::function<void(float percent)> progress = {});
    static void HasInternet(std::function<void(bool)> callback);
    static void CheckServerStatus(std::function<void(bool)> callback);
    static void CheckDataExists(const std::string& path, std::function<void(bool)> callback);  // below the player's node
    static constexpr double NOT_SYNCHRONISED = -2147483648.0;
    static inline double serverAdditionSecond = NOT_SYNCHRONISED;  // the server's time less the device's
    static inline std::vector<int> hideHeroes;                     // ids that the player doesn't see yet
    static inline std::vector<int> hideMinions;

    // --- Errors ---
    // Into the log and the online report; the player sees nothing of it.
    static void ErrorMessageHandle(const std::string& message);
    // Runs the action. When it fails, that is reported under the name and the caller goes on.
    static void ErrorFunctionTryCatch(const std::function<void()>& action, const std::string& name);

    // --- The online save ---
    static std::shared_ptr<PlayerSaveData> ReadSave(const services::Snapshot& node);  // throws when it can't be read
    static void ServerDataHandle(const services::Snapshot& node);                     // makes it the save in use; else changes nothing
    static void RemoveCachedDataAfterChangingDevice();

    // --- Live settings of the season ---
    static constexpr const char* EVENT_TYPE = "2025-09_ZazIderiRuvoravo";
    static std::string GetEventKey();    // path of the events, without a final slash
    static std::string GetEditorPath();  // of the operators' working copy, with a final slash
    static std::string GetAddressableCatalogJsonPath();
    static void CheckEvent(services::Reply<LiveEvents> reply);
    static std::shared_ptr<LimitEventBase> EventBaseDataHandle(const std::string& json, const DateTime& now);  // none: it doesn't run now
    static void CheckLoginEvent(services::Reply<std::vector<std::shared_ptr<LoginEvent>>> reply);
    static void CheckShopAvailableSetting(services::Reply<std::shared_ptr<ShopAvailableSetting>> reply);
    using PickUpPools = IAPManager::PickUpPools;
    static void GetPickUpData(services::Reply<PickUpPools> reply);  // each list by its start dates, without gaps
    static std::shared_ptr<LuckyDrawData> FitGapPickUpData(const DateTime& start, const DateTime& end, LuckyDrawPool::Type type);
    // A failure comes with those that follow from the date alone.
    static void CheckDescendedLevel(services::Reply<OrderedMap<std::string, std::shared_ptr<DescendedLevel>>> reply);
    static void UploadPersonalEvent(const LimitEventBase& event);

    // --- Gifts ---
    using Gifts = OrderedMap<std::string, std::shared_ptr<RedeemCodeData>>;  // by code
    static void GetGiftItems(services::Reply<Gifts> reply);
    static Gifts GiftsJsonHandle(const services::Snapshot& node, bool isPublic);
    static void RemovePlayerRedeemCodes(const std::vector<std::string>& codes, std::function<void()> removed = {});
    static void InputQooAppRedeemCode(const std::string& code,
                                      std::function<void(const std::string& error, std::shared_ptr<RedeemCodeData>)> callback);
    static inline Gifts PersonalCachedGift;  // of the latest reading

    // --- Passes and the token store ---
    static void GetAllPeriodPass(services::Reply<IAPManager::Passes> reply);  // a failure comes with those that are known
    static void GetPeriodPass(const std::string& key, services::Reply<std::shared_ptr<PeriodPass>> reply);  // none: there is no such pass
    static void UploadPeriodPass(const PeriodPass& pass);  // a later end date that is stored stays
    static void GetAllMPStoreData(const std::function<void(std::vector<std::shared_ptr<MPStoreData>>)>& callback);  // within the call
    static std::shared_ptr<MPStoreData> FitGapMPStoreData(const DateTime& start, const DateTime& end);

    // --- Files ---
    // `size`: most bytes that are accepted. The callback doesn't come when the file can't be had.
    static void LoadImageFromStorage(const std::string& path, std::int64_t size, std::function<void(const std::string& bytes)> callback);
    static void UploadImageToStorage(const std::string& path, const std::string& bytes,
                                     std::function<void(const std::string& error)> callback);
    static void GetVideoRef(const std::string& kind, std::function<void(const std::string& name)> callback);    // empty: none
    static void DownloadVideo(const std::string& name, std::function<void(const std::string& path)> callback);  // empty: not to be had

    // --- Small records ---
    static void isNoticeShow(std::function<void(bool)> callback);     // true once for each new notice
    static void GetGemsFirstChargeIndex(services::Reply<int> reply);  // -1: there is none
    static void GetAddressableIgnoreVersion(std::function<void(bool)> callback);
    // One entry for a transaction, however often it is told.
    static void UploadPurchaseRecord(const DateTime& paid, const std::string& transaction, const std::string& json);
    static void GemsSpendRecordUpload(const GemsSpendRecord& record);
    static void UploadDailyMissionInfo(bool isUpdated, const std::string& lastTime);
    static void clear_clearedDescendedDungeons(const std::string& eventKey);
    static void checkIfShouldClearDescendedDungeons();

    // --- Fixed tables ---
    static const std::array<int, 30> MPSTORE_RARE_EQUIPMENT_POOL;
    static const std::array<int, 5> MPSTORE_EPIC_EQUIPMENT_POOL;
    static const std::array<int, 15> MPSTORE_RARE_MINION_POOL;
    static const std::array<int, 2> MPSTORE_LEGENDARY_MINION_POOL;
    static const std::array<int, 10> MPSTORE_EMERALD_EQUIPMENT_POOL;  // pairs
    static const std::array<int, 3> MPSTORE_EMERALD_MINION_POOL;
    static const std::array<int, 6> MPSTORE_BREAKTHROUGH_POOL;
    static const std::array<int, 10> PICKUP_EPIC_MINION_POOL;
    static const std::array<const char*, 6> DESCENDED_BASIC_LOOP;
};

}  // namespace game
