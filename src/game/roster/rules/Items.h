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

ItemList Listed();  // all that the screens show: of a kind that exists, under their own ID, and no face
void MendSave();    // gives items their lost IDs back, and empties slots that hold what is not owned

bool OwnsKind(int dataTreeID);
bool KeepsKind(int dataTreeID);   // owns an item of it that isn't lent
bool IsKindLent(int dataTreeID);  // it is owned, and every item of it is lent
bool IsOwned(const std::shared_ptr<Equipment>& item);
bool IsWornBy(const Equipment& item, int heroID);
bool IsLent(const Equipment& item);      // until a date
bool IsMaterial(const Equipment& item);  // of a breakthrough
bool HasHighestLevel(const Equipment& item);
bool CanUpgrade(const Equipment& item);  // it has a next level, and the player can pay for it
bool OwnsSpareFor(int slot);             // an item that the leader could wear there, and doesn't wear

// A locked item is neither dismantled nor used up by a fuse. Only this device knows.
bool IsLocked(const Equipment& item);
void SetLocked(const Equipment& item, bool isLocked);
void ForgetLocksOfOthers();  // another game was played here: its items bore the same numbers

// --- Fusing ---
constexpr int COPIES_TO_FUSE = 3;
bool HasPotentials(const Equipment& item);                                  // slots for them
std::shared_ptr<AbilityScriptableObject> Potential(const Equipment& item);  // of its last breakthrough; may be none
bool CanBreakThrough(const Equipment& item);                                // once it has its highest level
FuseCounts CountCopies();                                                   // of the owned items that can be fused
bool IsWorthFusing(const Equipment& item, const FuseCounts& counts);

}  // namespace Items

}  // namespace game
