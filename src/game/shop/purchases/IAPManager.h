#pragma once

#include <array>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shop/purchases/ProductKey.h"
#include "services/PurchaseStore.h"

namespace game {

class LimitEvent;
class LimitEventBase;
class LoginEvent;
class LuckyDrawData;
class PeriodBonusEvent;
class UIHold;
struct BundleContent;
struct LiveEvents;
struct MPStoreData;
struct PeriodPass;
struct Sale;
struct ShopAvailableSetting;

// Sells for real money, and keeps the season's live events. One for the whole application.
class IAPManager : public Component {
public:
    static inline Ref<IAPManager> instance;

    void Init();       // once the save is loaded: reads the schedule and the passes, then opens the store
    void ClearData();  // at log-out

    // --- Catalogue ---
    using ProductKey = game::ProductKey;
    using Product = services::PurchaseStore::Product;
    using Rewards = std::vector<std::shared_ptr<BundleContent>>;
    enum class ProductRefreshType { Daily, Weekly, Monthly };

    static constexpr int PRODUCT_KEY_COUNT = 73;
    static constexpr const char* PRODUCT_KEY_PREFIX = "org.example.quillmere.";  // with a key string: an id in the store
    static const OrderedMap<ProductKey, std::string> ProductKeyStrings;          // of all products
    static const OrderedMap<ProductKey, std::string> LimitProductKeyStrings;     // of those that only events sell
    static const OrderedMap<ProductKey, int> LEVEL_BUNDLE_REQUIREMENT;           // player level, from 0
    static const OrderedMap<ProductKey, ProductRefreshType> ProductRefreshDict;
    static constexpr std::array<std::int64_t, 7> GEMS_PACK_AMOUNT{50, 105, 220, 450, 950, 2500, 7560};
    static constexpr std::array<ProductKey, 2> PeriodPassKey{ProductKey::MonthlyPassA, ProductKey::MonthlyPassGems};
    static constexpr int SKIN_UNLOCK_REQUIREMENT = 1;  // RedeemItemCell::Type: gems
    static constexpr int SKIN_PRICE = 180;

    static inline OrderedMap<ProductKey, Rewards> BundleContents;  // the fixed bundles, and those of running events
    OrderedMap<ProductKey, int> PurchaseLimit;                     // of events' products; without an entry: once

    static const std::string& NameOf(ProductKey key) { return engine::NameOf(key); }
    static int GemPackIndex(ProductKey key);                         // in GEMS_PACK_AMOUNT; -1: it is no gem pack
    static const OrderedMap<ProductKey, ProductKey> EARLY_PRODUCTS;  // what events sell for less, and what it costs afterwards
    static ProductKey OtherPriceOf(ProductKey key);                  // of the same hero; `key` for all else
    bool IsSoldByEvent(ProductKey key) const;                        // one that runs
    void SetUpBundleContent();

    // --- Purchases ---
    int gemsFirstChargeIndex = 0;  // each gem pack is doubled once for each value; 0: not read yet, -1: unknown

    bool IsInitialized() const { return gemsFirstChargeIndex != 0 && isStoreReady; }
    const Product* GetProductLocalizedData(ProductKey key) const;  // none: not on sale, or the store isn't ready
    bool IsGemsDouble(ProductKey key) const;
    // `callback` comes once: with the product when it is granted and saved, else with none. When the store isn't ready or
    // is busy, that is within this call. It may come after its screen has gone.
    void PurchaseItem(ProductKey key, std::function<void(const Product*)> callback, const std::string& eventKey = {});
    // It may be paid for, which the store hasn't said yet. Until then it isn't sold, at neither price.
    bool IsBeingChecked(ProductKey key) const { return beingChecked.contains(key) || beingChecked.contains(OtherPriceOf(key)); }
    std::string failure;  // a term, within a callback that hears of none; empty: the player has cancelled

    // A purchase is over when both copies of the save hold it: first the online one, while the local one waits.
    bool IsServerBlocking() const { return CurrentProcessingProduct && !isServerSaved; }
    void PurchaseSaveFinish(bool localSide);
    void PurchaseSaveFailed(bool localSide);  // the other copy goes on alone, and the store keeps the purchase until the next start

    // --- Period passes ---
    using Passes = OrderedMap<ProductKey, std::shared_ptr<PeriodPass>>;
    std::shared_ptr<Passes> passes;  // none until they are loaded
    DateTime lastPassCalculatedDate;

    void CheckPeriodPass();
    void CheckPassPermission();
    // Ends passes and hands out their daily gems, once a day; with a pass, only that one.
    void CheckPeriodPassResourcePerDay(const std::shared_ptr<PeriodPass>& pass, bool isActivating);

    // --- Live events ---
    int isEventInited = 0;                                                     // 0: not loaded, 1: loading, 2: all of the schedule is there
    bool eventInited = false;                                                  // `eventBases` is there
    std::vector<std::shared_ptr<LimitEventBase>> eventBases;                   // by their start
    std::vector<std::shared_ptr<LimitEvent>> currDropEvents;                   // those with a store of their own
    OrderedMap<std::string, std::shared_ptr<Picture>> currDropEventMPSprites;  // their tokens, by event
    std::vector<std::shared_ptr<PeriodBonusEvent>> periodBonusEvents;
    std::vector<std::string> specialTreasureEnemyAvailableKeys;
    std::vector<std::string> openAllDailyDungeonKeys;
    std::shared_ptr<LimitEventBase> openAllDailyDungeonEvent;
    std::vector<std::string> RankingEventKeys;

    void CheckEvent();         // reads the schedule
    void CheckForNewEvents();  // and reads it again, with what the operators have changed
    void SetUpLimitSale();     // applies it to the game as it is now, and again whenever an event begins, changes or ends
    void AddPersonalEventRuntime(const std::shared_ptr<LimitEventBase>& event);
    void RaidBossEventEarlyHandle();
    void UpdateLoginEvent();
    void CheckAutoPopUpForLoginEvents();

    // --- What the shop offers this week ---
    std::shared_ptr<ShopAvailableSetting> shopAvailableSetting;  // none until it is read
    struct PickUpPools : OrderedMap<LuckyDrawPool::Type, std::vector<std::shared_ptr<LuckyDrawData>>> {
        using OrderedMap::OrderedMap;
        bool isWhole = true;  // no record was left out
    };
    PickUpPools pickUpDrawDatas;
    std::vector<std::shared_ptr<MPStoreData>> mpStoreDatas;  // the first is this week's
    bool IsMPStoreAvailable = false;

    void SetUpMPStore();
    void RemoveAllEndedDrawCounts();

    void OnCreate() override;

private:
    using Purchase = services::PurchaseStore::Purchase;

    void InitializeStorePurchase();
    void OnInitialized(const std::vector<Purchase>& pending);
    void OnInitializeFailed(const services::Answer& answer);
    Sale Offer(ProductKey key, const std::string& eventKey) const;
    void OnPurchaseFailed(ProductKey key, const services::Answer& answer);
    Routine ProcessWhenClockIsSet(Purchase purchase);
    Routine ProcessPendingPurchases(std::vector<Purchase> pending);
    void ProcessPurchase(const Purchase& purchase);
    void PurchaseCompletedHandler(const Purchase& purchase);
    static bool IsGranted(const Purchase& purchase);
    std::string WhyNotGrantable(ProductKey key, const Sale& sale) const;
    void Grant(ProductKey key, const Sale& sale, const std::string& transaction);
    void AfterEventPurchase(ProductKey key);
    void PurchaseBundleApply(ProductKey key, const Sale& sale);
    void EndPurchase(const Product* product);

    void PurchasePass(ProductKey key, const std::string& transaction);
    static void OweToday(const std::string& pass);
    static void GenerateDailyResourceCode(const PeriodPass& pass);
    static void GiveDay(const PeriodPass& pass, const DateTime& day);

    // The step comes once the answer is known, however often it has to be asked for; not after a log-out.
    template <class T> void Load(void (*ask)(services::Reply<T>), void (IAPManager::*step)(const T&)) {
        UntilKnown<T>(ask, {this, [this, step](const services::Answer& answer, const T& found) {
                                if (answer) (this->*step)(found);
                            }});
    }
    void FirstChargeLoaded(const int& index);
    void PassesLoaded(const Passes& read);
    static void PassesUnread();
    void EventsLoaded(const LiveEvents& events);
    void AddNewEvents(const std::vector<std::shared_ptr<LimitEventBase>>& read);
    void LoginEventsLoaded(const std::vector<std::shared_ptr<LoginEvent>>& loginEvents);
    void ShopSettingLoaded(const std::shared_ptr<ShopAvailableSetting>& setting);
    void PickUpsLoaded(const PickUpPools& pools);
    void SortEvents();
    void LoadEventSaleOneByOne();
    DateTime ApplyRunningEvent(const std::shared_ptr<LimitEventBase>& event, const DateTime& now);
    void SetUpLimitCell(const std::shared_ptr<LimitEventBase>& event, const DateTime& refreshTime, int displayMode);
    void SetUpEventTokens(const std::shared_ptr<LimitEvent>& event, bool isOver);
    void SetTreasureEnemy(const LimitEventBase& event, bool isOn);
    void SetAllDailyDungeonsOpen(const std::shared_ptr<LimitEventBase>& event, bool isOn);
    void UpdateDungeonLocks(const std::string& dungeon);
    void ClearLimitCell(const std::shared_ptr<LimitEventBase>& event);
    Routine CheckLimitSaleTime(DateTime moment);
    Routine MPStoreUpdate();
    Routine PickUpUpdate();
    Routine WaitForLoginEvents();
    Routine WaitForClock(DateTime moment);
    void ShowBlock(bool isShown);

    bool isStoreReady = false;
    bool isAsking = false;                                 // from the request until it is over
    std::function<void(const Product*)> PurchaseComplete;  // of the request that is under way
    std::optional<Purchase> CurrentProcessingProduct;      // granted, and not yet saved
    bool isLocalSaved = false, isServerSaved = false;
    bool hasSaveFailed = false;
    bool isNewlyGranted = false;        // not only confirmed
    std::int64_t gemsInstead = 0;       // of what was bought, which opens nothing any more
    std::set<ProductKey> beingChecked;  // asked for without a clear answer, or still to be delivered
    Routine delivery;
    std::shared_ptr<UIHold> block;

    bool isScheduleWhole = false;  // no record was left out
    DateTime scheduleReadAt;       // a day later, or once a wrong clock is set right, other events may run
    Routine countDown, mpStoreRoutine, loginEventWait;
};

}  // namespace game
