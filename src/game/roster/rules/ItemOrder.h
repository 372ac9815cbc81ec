#pragma once

#include "game/roster/rules/FuseChoice.h"

namespace game {

enum class EquipmentSortOrder { Rarity, Level };

// The order of the equipment screen's lists. All items have a definition; equal ones come newest first.
namespace ItemOrder {

// Looks lead and breakthrough materials close the list.
void SortOwned(ItemList& items, EquipmentSortOrder order, bool groupsByPart);

// What can be fused now comes first.
void SortCandidates(ItemList& items, const FuseChoice& choice, const FuseCounts& counts);

}  // namespace ItemOrder

}  // namespace game
