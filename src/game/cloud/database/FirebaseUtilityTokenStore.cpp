// The token store's stock: the same for every player, another every Thursday.
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/database/Weeks.h"
#include "game/shop/tokens/MPStoreData.h"

namespace game {

const std::array<int, 30> FirebaseUtility::MPSTORE_RARE_EQUIPMENT_POOL{2,  20, 16, 21, 40, 61, 8,  84, 0,  85, 18, 86, 43, 87, 56,
                                                                       32, 22, 31, 25, 23, 55, 26, 9,  34, 27, 7,  35, 30, 44, 37};
const std::array<int, 5> FirebaseUtility::MPSTORE_EPIC_EQUIPMENT_POOL{126, 52, 53, 64, 46};
const std::array<int, 15> FirebaseUtility::MPSTORE_RARE_MINION_POOL{36, 31, 17, 51, 4, 5, 36, 37, 51, 34, 35, 12, 51, 24, 37};
const std::array<int, 2> FirebaseUtility::MPSTORE_LEGENDARY_MINION_POOL{47, 97};
const std::array<int, 10> FirebaseUtility::MPSTORE_EMERALD_EQUIPMENT_POOL{59, 62, 95, 96, 99, 100, 102, 104, 105, 107};
const std::array<int, 3> FirebaseUtility::MPSTORE_EMERALD_MINION_POOL{57, 58, 67};
const std::array<int, 6> FirebaseUtility::MPSTORE_BREAKTHROUGH_POOL{205, 206, 207, 208, 209, 210};

std::shared_ptr<MPStoreData> FirebaseUtility::FitGapMPStoreData(const DateTime& start, const DateTime& end) {
    using Product = MPStoreProduct::ProductType;
    using Pay = MPStoreProduct::MPType;
    const int week = WeeksBetween(DateTime(2023, 3, 23), start);  // a Thursday
    const int rareMinion = EntryOfWeek(MPSTORE_RARE_MINION_POOL, week), rareEquipment = EntryOfWeek(MPSTORE_RARE_EQUIPMENT_POOL, week);
    const auto emeraldPair = static_cast<std::size_t>(2 * FloorModulo(week, 5));

    struct Offer {
        Pay pay;
        Product type;
        int id, rarity, limit, price;  // price 0: the store's own rule
    };
    const Offer offers[] = {
        {Pay::Minion, Product::Minion, EntryOfWeek(MPSTORE_LEGENDARY_MINION_POOL, week), 0, 3, 0},
        {Pay::Minion, Product::Minion, rareMinion, 0, 3, 0},
        {Pay::Minion, Product::Coin, 100000, 0, 3, 500},
        {Pay::Minion, Product::Gem, 100, 0, 3, 50},
        {Pay::Minion, Product::Gem, 200, 0, 3, 100},
        {Pay::Minion, Product::Coin, 100000, 0, 3, 500},
        {Pay::Equipment, Product::Equipment, EntryOfWeek(MPSTORE_EPIC_EQUIPMENT_POOL, week), 2, 3, 0},
        {Pay::Equipment, Product::Equipment, rareEquipment, 1, 3, 0},
        {Pay::Equipment, Product::Coin, 100000, 0, 3, 500},
        {Pay::Equipment, Product::Equipment, EntryOfWeek(MPSTORE_BREAKTHROUGH_POOL, week), 4, 1, 600},
        {Pay::Equipment, Product::Coin, 100000, 0, 3, 500},
        {Pay::Equipment, Product::EnhancementStone, 500, 0, 3, 15},
        {Pay::Coin, Product::Minion, rareMinion, 0, 3, 0},
        {Pay::Coin, Product::Equipment, rareEquipment, 1, 3, 0},
        {Pay::Coin, Product::EnhancementStone, 500, 0, 3, 10000},
        {Pay::Emerald, Product::Minion, EntryOfWeek(MPSTORE_EMERALD_MINION_POOL, week), 0, 2, 0},
        {Pay::Emerald, Product::Equipment, MPSTORE_EMERALD_EQUIPMENT_POOL[emeraldPair], 1, 3, 0},
        {Pay::Emerald, Product::Equipment, MPSTORE_EMERALD_EQUIPMENT_POOL[emeraldPair + 1], 1, 3, 0},
    };
    auto store = std::make_shared<MPStoreData>();
    store->StartDate = start;
    store->EndDate = end;
    for (const Offer& offer : offers) {
        auto product = std::make_shared<MPStoreProduct>();
        product->mpType = offer.pay;
        product->Type = offer.type;
        product->ID = offer.id;
        product->rareInt = offer.rarity;
        product->BuyLimit = offer.limit;
        product->CustomPrice = offer.price;
        product->cellIndex = static_cast<int>(store->Products.size());
        store->Products.push_back(std::move(product));
    }
    return store;
}

void FirebaseUtility::GetAllMPStoreData(const std::function<void(std::vector<std::shared_ptr<MPStoreData>>)>& callback) {
    const DateTime now = GetDateTime(), thursday = NextDay(now, 4);
    callback({FitGapMPStoreData(now, thursday), FitGapMPStoreData(thursday, thursday.AddDays(7))});
}

}  // namespace game
