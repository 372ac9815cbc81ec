#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/events/records/LimitEventBase.h"
#include "game/shop/purchases/ProductKey.h"

// What the event editor's forms mean, as paths and values. Whatever finds a wrong value throws a Form::Mistake.
namespace game {

struct BundleContent;
struct MPStoreProduct;

struct EventDates {
    DateTime start, end;

    Value::Members Values() const;
};

struct EventForm {
    static constexpr int REDEEM_DAYS = 7;  // after its end, in which tokens still buy

    std::string key;
    EventDates dates;
    bool hasTokenStore = false;
    std::vector<ShopCellGenerateData> shopUIs;
    int shopUICount = 0;  // places of the form: those that it leaves empty are removed

    DateTime RedeemEnd() const { return dates.end.AddDays(REDEEM_DAYS); }
    Value::Members Values() const;
};

// The store products that events sell, and what each begins with.
struct BundleCategory {
    std::vector<ProductKey> keys;
    const char* colour;
    const char* description;
    int coins, gems;
    bool hasEquipment, hasMinion;

    static const BundleCategory* Of(ProductKey key);  // none: no event sells it
    static std::vector<ProductKey> AllKeys();         // in the order of their values
};

struct ProductForm {
    ProductKey CachedIAPKey{};
    int coin2add = 0, gem2add = 0;
    std::optional<int> EquipToAdd, MinionToAdd;
    int EquipRarity = 2;
    bool pickupEquip = false, pickupMinion = false;  // it gets a pick-up pool for the time of the event

    std::vector<std::shared_ptr<BundleContent>> Contents() const;
    Value::Members Values() const;
    std::vector<Value> PickUpPools(const EventDates& dates) const;
};

// The usual terms for the item's type, rarity flag and skin flag.
void ApplyTokenPreset(MPStoreProduct& item, bool isSkin);
Value::Members TokenItemValues(const MPStoreProduct& item);
constexpr int SKIN_TOKEN_PRICE = 1350;

}  // namespace game
