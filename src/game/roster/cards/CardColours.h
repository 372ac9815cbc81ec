#pragma once

#include <vector>

#include "game/shell/screens/ReferenceAssets.h"

namespace game {

// The entry of a shared table for a rarity, a part or a class. Other players' records may name one that doesn't exist.
template <class T, class Index> T EntryOr(const std::vector<T>& table, Index index, T otherwise = {}) {
    const auto at = static_cast<std::size_t>(index);
    return at < table.size() ? table[at] : otherwise;
}

template <class Rarity> glm::vec4 ItemColour(Rarity rare) {
    return EntryOr(ReferenceAssets::instance->EquipmentRareColors, rare, glm::vec4(1));
}
template <class Rarity> glm::vec4 CharacterColour(Rarity rare) {
    return EntryOr(ReferenceAssets::instance->RareBorderColors, rare, glm::vec4(1));
}

}  // namespace game
