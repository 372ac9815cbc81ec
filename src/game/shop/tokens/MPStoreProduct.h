#pragma once

#include <array>
#include <string>

#include "game/Prelude.h"

namespace game {

// What a token store sells.
struct MPStoreProduct {
    enum class ProductType {
        Minion,
        Equipment,
        Gem,
        EnhancementStone,
        Coin,
        Ruby,
        Amethyst,
        PlayerExp,
        Message,
        LuckyDrawPool,
        MinionUpgradeItem,
        EpicMinionUpgradeItem,
        Emerald,
    };
    enum class MPType { Minion, Equipment, Event, Coin, Emerald };  // what is paid with
    static const char* NameOf(ProductType type);
    static const char* NameOf(MPType type);
    static constexpr std::array<const char*, 1> MessageProductKeys{"Ancient2022"};
    static std::string MessageIconKey(int id);  // empty for an unknown message

    ProductType Type = ProductType::Minion;
    int ID = 0;  // of the item; for currencies the amount
    int rareInt = 0;
    int equipAmount = 0;
    int BuyLimit = 0;  // 0 or less: none
    int MessageReward = 0;
    int cellIndex = 0;
    int EventRare = 0;
    MPType mpType = MPType::Minion;
    int CustomPrice = 0;  // 0: the store's own rule

    std::string ProductKey() const;  // under which the save counts purchases
    int GetBoughtCount(const std::string& eventKey) const;
    void AddBoughtRecord(int count, const std::string& eventKey) const;
    void ShowDetail() const;  // the card of a minion or an item; nothing for looks and all other products

    void Describe(Fields& f);
};

}  // namespace game
