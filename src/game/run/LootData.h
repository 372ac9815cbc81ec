#pragma once

#include <string_view>

#include "game/Prelude.h"
#include "game/shop/MPStoreProduct.h"

namespace game {

// One loot drop or reward card.
struct LootData {
    enum class Type { Minion, Equipment, Stone, Coin, Hero, Gem, Ruby, Amethyst, Emerald };

    Type type = Type::Minion;
    int value = 0;                  // an ID, or the amount
    int secondValue = 0;            // of equipment: its Equipment::Rare

    static MPStoreProduct::ProductType ToMPStoreProductType(Type type);
    void Describe(Fields& f);
};

bool EnumFromText(std::string_view text, LootData::Type& value);

} // namespace game
