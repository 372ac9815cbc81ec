// The records of the shop.
#include "engine/text/Numbers.h"
#include "game/shop/tokens/MPStoreData.h"

namespace game {

const char* MPStoreProduct::NameOf(ProductType type) {
    static constexpr const char* NAMES[] = {"Minion",
                                            "Equipment",
                                            "Gem",
                                            "EnhancementStone",
                                            "Coin",
                                            "Ruby",
                                            "Amethyst",
                                            "PlayerExp",
                                            "Message",
                                            "LuckyDrawPool",
                                            "MinionUpgradeItem",
                                            "EpicMinionUpgradeItem",
                                            "Emerald"};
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
    FIELDS(Type, ID, rareInt, equipAmount, BuyLimit, MessageReward, cellIndex, EventRare, mpType, CustomPrice);
}

std::string MPStoreData::GetStoreRecordKey() const { return EndDate.Format("MM-dd-yyyy"); }

void MPStoreData::Describe(Fields& f) { FIELDS(StartDate, EndDate, Products, MpStoreIndex); }

}  // namespace game
