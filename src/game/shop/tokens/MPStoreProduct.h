#pragma once

#include <array>
#include <string>

#include "game/data/rewards/RewardKinds.h"

namespace game {

struct BundleContent;
struct RewardLook;

// What a token store sells.
struct MPStoreProduct {
    using ProductType = ProductKind;
    enum class MPType { Minion, Equipment, Event, Coin, Emerald };  // what is paid with
    static constexpr std::array<const char*, 1> MessageProductKeys{"Ancient2022"};
    static std::string MessageKey(int id);  // this and the next: empty for an unknown message
    static std::string MessageIconKey(int id);

    ProductType Type = ProductType::Minion;
    int ID = 0;  // of the item or message; for currencies the amount
    int rareInt = 0;
    int equipAmount = 0;
    int BuyLimit = 0;       // in a week, or in an event; 0 or less: none. Of a message: its pages
    int MessageReward = 0;  // gems for each page
    int cellIndex = 0;      // in its week
    int EventRare = 0;      // row of its event's store
    MPType mpType = MPType::Minion;
    int CustomPrice = 0;  // 0: the store's own rule

    std::string ProductKey() const;  // under which the save counts purchases
    int GetBoughtCount(const std::string& eventKey) const;
    void AddBoughtRecord(int count, const std::string& eventKey) const;
    BundleContent ToBundleContent() const;
    RewardLook Look() const;

    void Describe(Fields& f);
};

}  // namespace game
