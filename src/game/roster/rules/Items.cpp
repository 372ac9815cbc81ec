#include "game/roster/rules/Items.h"

#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game::Items {

static std::string LockKey(const Equipment& item) { return "lockEquip_" + ToText(item.ID); }

bool IsOwned(const std::shared_ptr<Equipment>& item) { return item && Save().eq_equipments.Get(item->ID) == item; }

bool IsWornBy(const Equipment& item, int heroID) {
    const PlayerSaveData::Equippings worn = Save().TryGetEquippings(heroID);
    return item.ID > 0 && std::ranges::find(worn, item.ID) != worn.end();
}

bool IsLent(const Equipment& item) { return Save().eq_timeLimitEquipments.contains(item.ID); }

bool IsMaterial(const Equipment& item) {
    const auto definition = item.DataTree();
    return definition && definition->Part == Equipment::Part::Breakthrough;
}

bool HasHighestLevel(const Equipment& item) { return item.UpgradeCost() < 0; }

bool CanUpgrade(const Equipment& item) {
    return !HasHighestLevel(item) && Save().iap_coin >= item.UpgradeCost() && Save().eq_enhancementStone >= item.UpgradeStone();
}

bool IsLocked(const Equipment& item) { return Preferences::GetInt(LockKey(item)) == 1; }

void SetLocked(const Equipment& item, bool isLocked) {
    if (isLocked) Preferences::SetInt(LockKey(item), 1);
    else Preferences::Remove(LockKey(item));
}

// --- Fusing ---

bool HasPotentials(const Equipment& item) {
    const auto definition = item.DataTree();
    return definition && definition->potentialCount > 0;
}

bool CanBreakThrough(const Equipment& item) { return item.rare == Equipment::Rare::Mythic && HasPotentials(item); }
bool IsDeadEnd(const Equipment& item) { return item.rare == Equipment::Rare::Mythic && !HasPotentials(item); }

FuseCounts CountCopies() {
    FuseCounts counts;
    for (const auto& [id, item] : Save().eq_equipments) {
        const auto definition = item->ID == id ? item->DataTree() : nullptr;
        if (definition && !definition->SkinOnly && item->rare != Equipment::Rare::Mythic && !IsLent(*item)) ++counts[item->GetKey()];
    }
    return counts;
}

bool IsWorthFusing(const Equipment& item, const FuseCounts& counts) {
    if (item.rare == Equipment::Rare::Mythic) return CanBreakThrough(item) && HasHighestLevel(item);
    const auto count = counts.find(item.GetKey());
    return count != counts.end() && count->second >= COPIES_TO_FUSE;
}

}  // namespace game::Items
