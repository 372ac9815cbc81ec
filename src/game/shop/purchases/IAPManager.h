#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/shop/purchases/ProductKey.h"

namespace engine {
class Picture;
}

namespace game {

class LimitEvent;
class LimitEventBase;
class PeriodBonusEvent;
struct PeriodPass;

// Sells for real money, and keeps the season's live events. One for the whole application.
class IAPManager : public Component {
public:
    static inline Ref<IAPManager> instance;

    // --- Catalogue ---
    using ProductKey = game::ProductKey;
    static constexpr int PRODUCT_KEY_COUNT = 73;
    static const std::string& NameOf(ProductKey key);  // empty for an unknown one
    enum class ProductRefreshType { Daily, Weekly, Monthly };

    static OrderedMap<ProductKey, std::string> ProductKeyStrings;       // the permanent catalogue
    static OrderedMap<ProductKey, std::string> LimitProductKeyStrings;  // of events
    static const OrderedMap<ProductKey, int> LEVEL_BUNDLE_REQUIREMENT;  // player level
    static const OrderedMap<ProductKey, ProductRefreshType> ProductRefreshDict;
    static constexpr std::array<ProductKey, 2> PeriodPassKey{ProductKey::MonthlyPassA, ProductKey::MonthlyPassGems};
    static constexpr int SKIN_UNLOCK_REQUIREMENT = 1;  // RedeemItemCell::Type: gems
    static constexpr int SKIN_PRICE = 180;
    OrderedMap<ProductKey, int> PurchaseLimit;

    // --- Purchases ---
    bool IsServerBlocking() const;  // a purchase waits for its online save
    void PurchaseSaveFinish(bool localSide);

    // --- Period passes ---
    using Passes = OrderedMap<ProductKey, std::shared_ptr<PeriodPass>>;
    std::shared_ptr<Passes> passes;  // none until they are loaded
    DateTime lastPassCalculatedDate;
    void CheckPeriodPass();
    void CheckPeriodPassResourcePerDay(const std::shared_ptr<PeriodPass>& pass, bool isActivating);

    // --- Live events ---
    std::vector<std::shared_ptr<LimitEventBase>> eventBases;
    std::vector<std::shared_ptr<LimitEvent>> currDropEvents;
    OrderedMap<std::string, std::shared_ptr<Picture>> currDropEventMPSprites;  // their tokens, by event
    std::vector<std::shared_ptr<PeriodBonusEvent>> periodBonusEvents;
    std::vector<std::string> specialTreasureEnemyAvailableKeys;
    std::vector<std::string> openAllDailyDungeonKeys;
    std::shared_ptr<LimitEventBase> openAllDailyDungeonEvent;  // one of them; none: there is none
    std::vector<std::string> RankingEventKeys;
    void Init();
    void SetUpLimitSale();
    void UpdateLoginEvent();
    void CheckAutoPopUpForLoginEvents();
    void AddPersonalEventRuntime(const std::shared_ptr<LimitEventBase>& event);
    void ClearData();  // at log-out

    void OnCreate() override;
};

}  // namespace game
