// The records of the shop.
#include "engine/text/Numbers.h"
#include "game/shop/MPStoreData.h"
#include "game/shop/PeriodPass.h"
#include "game/shop/ShopAvailableSetting.h"

namespace game {

void ShopAvailableSetting::Describe(Fields& f) {
    f("isHidePickUp", isHidePickUp);
    f("isHideEquipmentMPStore", isHideEquipmentMPStore);
    f("isHideMinionMPStore", isHideMinionMPStore);
    f("isHideEmeraldMPStore", isHideEmeraldMPStore);
}

void PeriodPass::Describe(Fields& f) {
    f("PassKey", PassKey);
    f("PassType", PassType);
    f("SkipAds", SkipAds);
    f("IsEventMPBonus", IsEventMPBonus);
    f("DayLong", DayLong);
    f("GetGems", GetGems);
    f("DailyDungeonCountBonus", DailyDungeonCountBonus);
    f("GemPerDay", GemPerDay);
}

const char* MPStoreProduct::NameOf(ProductType type) {
    static constexpr const char* NAMES[] = {"Minion", "Equipment", "Gem", "EnhancementStone", "Coin", "Ruby", "Amethyst", "PlayerExp",
                                            "Message", "LuckyDrawPool", "MinionUpgradeItem", "EpicMinionUpgradeItem", "Emerald"};
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(NAMES) ? NAMES[index] : "";
}

const char* MPStoreProduct::NameOf(MPType type) {
    static constexpr const char* NAMES[] = {"Minion", "Equipment", "Event", "Coin", "Emerald"};
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(NAMES) ? NAMES[index] : "";
}

std::string MPStoreProduct::ProductKey() const {
    const std::string key = std::string(NameOf(Type)) + "_" + ToText(ID) + "_" + ToText(rareInt);
    return mpType == MPType::Event ? key : key + "_" + ToText(cellIndex);
}

void MPStoreProduct::Describe(Fields& f) {
    f("Type", Type);
    f("ID", ID);
    f("rareInt", rareInt);
    f("equipAmount", equipAmount);
    f("BuyLimit", BuyLimit);
    f("MessageReward", MessageReward);
    f("cellIndex", cellIndex);
    f("EventRare", EventRare);
    f("mpType", mpType);
    f("CustomPrice", CustomPrice);
}

std::string MPStoreData::GetStoreRecordKey() const { return EndDate.Format("MM-dd-yyyy"); }

void MPStoreData::Describe(Fields& f) {
    f("StartDate", StartDate);
    f("EndDate", EndDate);
    f("Products", Products);
    f("MpStoreIndex", MpStoreIndex);
}

} // namespace game
