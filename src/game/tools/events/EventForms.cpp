#include "game/tools/events/EventForms.h"

#include "engine/content/Content.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/shop/bundles/BundleSaleContainer.h"
#include "game/shop/tokens/MPStoreProduct.h"
#include "game/tools/operator/Form.h"

namespace game {

// --- The event ---

Value::Members EventDates::Values() const {
    if (end <= start) throw Form::Mistake("The end must come after the start");
    return {{"StartDate", start.ToText()}, {"EndDate", end.ToText()}};
}

// The title and the shop have room only for these.
static void CheckShopPiece(const ShopCellGenerateData& piece) {
    const std::string& key = piece.keyString;
    const bool isNamedSo = key.find("Bundles") != key.npos || key.find("Button") != key.npos;
    const Ref<Object> shown = isNamedSo && Content::Exists(key) ? Content::GetTemplate(key) : nullptr;
    const bool isPager = shown && shown->GetComponent<BundleSaleContainer>(), isButton = shown && shown->GetComponent<Button>();
    if (!isPager && !isButton) throw Form::Mistake("There is no shop element " + key);
    if (isPager && piece.targetParent == 0) throw Form::Mistake(key + " belongs on the page");
    if (isButton && piece.targetParent != 0) throw Form::Mistake(key + " is a button: it doesn't belong on the page");
}

Value::Members EventForm::Values() const {
    Value::Members values = dates.Values();
    values.emplace_back("EventKey", key);
    values.emplace_back("RedeemEndDate", hasTokenStore ? Value(RedeemEnd().ToText()) : Value());
    if (!hasTokenStore) values.emplace_back("EventMPProducts", Value());  // without their date the game would take the event as ended
    for (int i = static_cast<int>(shopUIs.size()); i < shopUICount; ++i) values.emplace_back(Format("ShopUIs/{0}", i), Value());
    for (std::size_t i = 0; i < shopUIs.size(); ++i) {
        CheckShopPiece(shopUIs[i]);
        values.emplace_back(Format("ShopUIs/{0}/keyString", i), shopUIs[i].keyString);
        values.emplace_back(Format("ShopUIs/{0}/targetParent", i), shopUIs[i].targetParent);
    }
    return values;
}

// --- Products ---

namespace {
const std::vector<BundleCategory>& BundleCategories() {
    using enum ProductKey;
    // clang-format off
    static const std::vector<BundleCategory> categories{
        {{EquipmentBundleA, EquipmentBundleB, EquipmentBundleC, EquipmentBundleD, EquipmentBundleF, EquipmentBundleG},
         "orange", "100k coin + 700 gem", 100'000, 700, /*hasEquipment=*/true, /*hasMinion=*/false},
        {{MinionBundleA, MinionBundleB, MinionBundleC, MinionBundleD, MinionBundleF, MinionBundleG},
         "blue", "100k coin + 750 gem", 100'000, 750, /*hasEquipment=*/false, /*hasMinion=*/true},
        {{SpecialBundleA, SpecialBundleB, SpecialBundleC, SpecialBundleD, SpecialBundleF, SpecialBundleG},
         "purple", "100k coin + 1500 gem", 100'000, 1500, /*hasEquipment=*/true, /*hasMinion=*/true},
        {{GemsSpecialSale, GemsSpecialSaleB, GemsSpecialSaleC, GemsSpecialSaleD, GemsSpecialSaleE, GemsSpecialSaleF, GemsSpecialSaleG},
         "red", "3750 gem only", 0, 3750, /*hasEquipment=*/false, /*hasMinion=*/false},
    };
    // clang-format on
    return categories;
}
}  // namespace

const BundleCategory* BundleCategory::Of(ProductKey key) {
    for (const BundleCategory& category : BundleCategories())
        if (std::ranges::count(category.keys, key) > 0) return &category;
    return nullptr;
}

std::vector<ProductKey> BundleCategory::AllKeys() {
    std::vector<ProductKey> all;
    for (const BundleCategory& category : BundleCategories()) std::ranges::copy(category.keys, std::back_inserter(all));
    std::ranges::sort(all);
    return all;
}

std::vector<std::shared_ptr<BundleContent>> ProductForm::Contents() const {
    using Kind = BundleContent::ContentType;
    std::vector<std::shared_ptr<BundleContent>> contents;
    const auto add = [&](Kind kind, int first, int second = -1) {
        contents.push_back(std::make_shared<BundleContent>(kind, first, second));
    };
    if (coin2add > 0) add(Kind::Coin, coin2add);
    if (gem2add > 0) add(Kind::Gem, gem2add);
    if (EquipToAdd) add(Kind::Equipment, *EquipToAdd, EquipRarity);
    if (MinionToAdd) add(Kind::Minion, *MinionToAdd);
    return contents;
}

Value::Members ProductForm::Values() const {
    Value::Members values{{"productEnum", static_cast<int>(CachedIAPKey)}, {"contents", Value()}};  // what it held before goes
    for (int n = 0; const auto& content : Contents()) {
        const std::string path = Format("contents/{0}/", n++);
        values.emplace_back(path + "contentType", static_cast<int>(content->contentType));
        values.emplace_back(path + "firstValue", content->firstValue);
        values.emplace_back(path + "secondValue", content->secondValue >= 0 ? Value(content->secondValue) : Value());
    }
    return values;
}

std::vector<Value> ProductForm::PickUpPools(const EventDates& dates) const {
    constexpr int FIRST_EQUIPMENT_BANNER = 1000;
    std::vector<Value> pools;
    const auto add = [&](int id, LuckyDrawPool::Type type) -> Value& {
        Value& pool = pools.emplace_back(dates.Values());
        pool.Set("EventLimit", true);
        pool.Set("ID", id);
        pool.Set("PoolType", static_cast<int>(type));
        return pool;
    };
    if (pickupEquip) add(*EquipToAdd, LuckyDrawPool::Type::Equipment).Set("EquipmentBGID", FIRST_EQUIPMENT_BANNER + *EquipToAdd);
    if (pickupMinion) add(*MinionToAdd, LuckyDrawPool::Type::Minion);
    return pools;
}

// --- The token store ---

void ApplyTokenPreset(MPStoreProduct& item, bool isSkin) {
    using enum ProductKind;
    constexpr int NO_LIMIT = -1;
    const auto terms = [&](int price, int limit) {
        item.CustomPrice = price;
        item.BuyLimit = limit;
    };
    const auto currency = [&](int amount, int price, int limit) {
        item.ID = amount;
        item.EventRare = item.Type == Gem;
        terms(price, limit);
    };
    switch (item.Type) {
        case Minion: return item.EventRare ? terms(150, 9) : terms(140, 4);
        case Equipment:
            item.rareInt = isSkin ? 4 : 1;
            if (isSkin) return terms(SKIN_TOKEN_PRICE, 1);
            return item.EventRare ? terms(50, 27) : terms(45, 3);
        case Gem: return currency(150, 100, 10);
        case EnhancementStone: return currency(2, 3, NO_LIMIT);
        case Coin: return currency(1000, 1, NO_LIMIT);
        case Ruby: return currency(5, 50, 10);
        case Amethyst: return currency(15, 50, NO_LIMIT);
        default: return;
    }
}

Value::Members TokenItemValues(const MPStoreProduct& item) {
    const auto ifPositive = [](int number) { return number > 0 ? Value(number) : Value(); };
    return {{"BuyLimit", ifPositive(item.BuyLimit)},
            {"CustomPrice", ifPositive(item.CustomPrice)},
            {"ID", item.ID},
            {"rareInt", item.Type == MPStoreProduct::ProductType::Equipment ? Value(item.rareInt) : Value()},
            {"EventRare", item.EventRare},
            {"Type", static_cast<int>(item.Type)},
            {"mpType", static_cast<int>(item.mpType)}};
}

}  // namespace game
