// What the records of a run have in common: they are read and written.
#include "game/combat/EnumNames.h"
#include "game/run/GameMode.h"
#include "game/run/LevelArrangeData.h"
#include "game/run/LootData.h"

namespace game {

namespace {
constexpr std::array<std::string_view, 9> GAME_MODES{"NormalLevel", "NightmareLevel", "DailyLevel", "DescendedLevel", "HellLevel",
                                                     "BuiltLevel", "RaidBoss", "TrialMode", "WorldEndLevel"};
constexpr std::array<std::string_view, 9> LOOT_TYPES{"Minion", "Equipment", "Stone", "Coin", "Hero", "Gem", "Ruby", "Amethyst", "Emerald"};
} // namespace

std::string_view NameOf(GameMode mode) {
    const auto number = static_cast<std::size_t>(mode);
    return number < GAME_MODES.size() ? GAME_MODES[number] : std::string_view();
}
bool EnumFromText(std::string_view text, GameMode& value) { return FindName(GAME_MODES, text, value); }
bool EnumFromText(std::string_view text, LootData::Type& value) { return FindName(LOOT_TYPES, text, value); }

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

void LootData::Describe(Fields& f) {
    f("type", type);
    f("value", value);
    f("secondValue", secondValue);
}

void LevelArrangeData::Describe(Fields& f) {
    f("name", name);
    f("zoneNumber", zoneNumber);
    f("difficulty", difficulty);
    f("isMapMustAppear", isMapMustAppear);
}

} // namespace game
