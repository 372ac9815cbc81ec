#include "game/run/ending/LootData.h"

namespace game {

MPStoreProduct::ProductType LootData::ToMPStoreProductType(Type type) {
    using Product = MPStoreProduct::ProductType;
    switch (type) {
        case Type::Minion: return Product::Minion;
        case Type::Equipment: return Product::Equipment;
        case Type::Stone: return Product::EnhancementStone;
        case Type::Gem: return Product::Gem;
        case Type::Ruby: return Product::Ruby;
        case Type::Amethyst: return Product::Amethyst;
        case Type::Emerald: return Product::Emerald;
        default: return Product::Coin;
    }
}

void LootData::Describe(Fields& f) { FIELDS(type, value, secondValue); }

}  // namespace game
