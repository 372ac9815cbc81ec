#pragma once

#include "game/Prelude.h"

namespace game {

// What the parts of the game call the kinds of rewards. Their numbers are stored: a new kind goes to the end.
enum class LootKind { Minion, Equipment, Stone, Coin, Hero, Gem, Ruby, Amethyst, Emerald };

enum class ProductKind {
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

enum class RedeemKind {
    Coin,
    Gem,
    Exp,
    Minion,
    Equipment,
    Stamina,
    Ruby,
    Amethyst,
    EnhancementStone,
    MinionUpgradeItem,
    EpicMinionUpgradeItem,
    Emerald,
};

// The few that bear several names.
inline constexpr std::array<std::array<const char*, 2>, 3> REWARD_SYNONYMS{
    {{"EnhancementStone", "Stone"}, {"SpecificPoolDraw", "LuckyDrawPool"}, {"Exp", "PlayerExp"}}};

// The kind of the same name in another enumeration; none where that hasn't any.
template <NamedEnum To, NamedEnum From> std::optional<To> SameKind(From kind) {
    const std::string& name = NameOf(kind);
    if (const std::optional<To> same = ValueNamed<To>(name)) return same;
    for (const auto& [first, second] : REWARD_SYNONYMS)
        if (name == first || name == second) return ValueNamed<To>(name == first ? second : first);
    return std::nullopt;
}

}  // namespace game
