#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/data/equipment/Equipment.h"

namespace game {

using ItemList = std::vector<std::shared_ptr<Equipment>>;
using FuseCounts = std::unordered_map<std::string, int>;  // by Equipment::GetKey()

// What the screens ask about an item of the player's.
namespace Items {

bool IsOwned(const std::shared_ptr<Equipment>& item);
bool IsWornBy(const Equipment& item, int heroID);
bool IsLent(const Equipment& item);      // until a date
bool IsMaterial(const Equipment& item);  // of a breakthrough
bool HasHighestLevel(const Equipment& item);
bool CanUpgrade(const Equipment& item);  // it has a next level, and the player can pay for it

// A locked item is neither dismantled nor used up by a fuse. Only this device knows.
bool IsLocked(const Equipment& item);
void SetLocked(const Equipment& item, bool isLocked);

// --- Fusing ---
constexpr int COPIES_TO_FUSE = 3;
bool HasPotentials(const Equipment& item);    // slots for them
bool CanBreakThrough(const Equipment& item);  // once it has its highest level
bool IsDeadEnd(const Equipment& item);        // Mythic, and no breakthrough leads on
FuseCounts CountCopies();                     // of the owned items that can be fused
bool IsWorthFusing(const Equipment& item, const FuseCounts& counts);

}  // namespace Items

}  // namespace game
