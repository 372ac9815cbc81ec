#pragma once

#include <string_view>

#include "game/Prelude.h"
#include "game/shop/tokens/MPStoreProduct.h"

namespace game {

// One loot drop or reward card.
struct LootData {
    enum class Type { Minion, Equipment, Stone, Coin, Hero, Gem, Ruby, Amethyst, Emerald };

    Type type = Type::Minion;
    int value = 0;        // an ID, or the amount
    int secondValue = 0;  // of equipment: its Equipment::Rare

    static MPStoreProduct::ProductType ToMPStoreProductType(Type type);
    void Describe(Fields& f);
};

}  // namespace game
