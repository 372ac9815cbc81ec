#include "game/roster/rules/Items.h"

#include "engine/records/Preferences.h"
#include "engine/text/Numbers.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/rules/Slots.h"

namespace game::Items {

static constexpr const char* LOCKS = "lockEquip_";

static std::string LockKey(const Equipment& item) { return LOCKS + ToText(item.ID); }

ItemList Listed() {
    ItemList items;
    for (const auto& [id, item] : Save().eq_equipments) {
        const auto& definition = PartyManager::instance->equipmentDatabase->data[item->dataTreeID];
        if (definition && definition->Part != Equipment::Part::Face && id != 0 && item->ID == id) items.push_back(item);
    }
    return items;
}

void MendSave() {
    for (auto& [hero, worn] : Save().eq_hero_equippings)
        for (int& id : worn) {
            if (id <= 0 || Save().eq_equipments.contains(id)) continue;
            FirebaseUtility::ErrorMessageHandle("Remove error Equipings: " + ToText(id));
            id = 0;
        }
    for (const auto& [id, item] : Save().eq_equipments) {
        if (item->ID != 0 || id == 0) continue;
        item->ID = id;
        SaveEntryChanged(Save().eq_equipments, id);
    }
}

bool OwnsKind(int dataTreeID) {
    return std::ranges::any_of(Save().eq_equipments, [=](const auto& entry) { return entry.second->dataTreeID == dataTreeID; });
}

bool KeepsKind(int dataTreeID) {
    const auto isKept = [=](const auto& entry) { return entry.second->dataTreeID == dataTreeID && !IsLent(*entry.second); };
    return std::ranges::any_of(Save().eq_equipments, isKept);
}

bool IsKindLent(int dataTreeID) { return OwnsKind(dataTreeID) && !KeepsKind(dataTreeID); }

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

bool OwnsSpareFor(int slot) {
    return std::ranges::any_of(Save().eq_equipments, [slot](const auto& owned) {
        const auto definition = owned.second->DataTree();
        return definition && definition->Part == Slots::PARTS.at(slot) && !definition->SkinOnly &&
               !IsWornBy(*owned.second, Save().h_leader) && owned.second->EquipOneChecking();
    });
}

bool IsLocked(const Equipment& item) { return Preferences::GetInt(LockKey(item)) == 1; }

void SetLocked(const Equipment& item, bool isLocked) {
    if (isLocked) Preferences::SetInt(LockKey(item), 1);
    else Preferences::Remove(LockKey(item));
}

void ForgetLocksOfOthers() {
    constexpr const char* OWNER = "lockEquipOwner";  // whose items are locked
    const std::string owner = Preferences::GetText(OWNER), &player = Save().readable_id;
    if (owner == player) return;
    const bool isOwn = owner.empty() || std::ranges::count(Save().former_ids, owner) > 0;
    if (!isOwn) Preferences::RemoveAll(LOCKS);
    Preferences::SetText(OWNER, player);
}

// --- Fusing ---

bool HasPotentials(const Equipment& item) {
    const auto definition = item.DataTree();
    return definition && definition->potentialCount > 0;
}

// The first breakthrough fills any of the slots, and later ones that same slot.
std::shared_ptr<AbilityScriptableObject> Potential(const Equipment& item) {
    std::shared_ptr<AbilityScriptableObject> ability;
    for (const UpgradeDeco& slot : item.upgrade)
        if (slot.HasAbility(ability)) return ability;
    return nullptr;
}

bool CanBreakThrough(const Equipment& item) { return item.rare == Equipment::Rare::Mythic && HasPotentials(item) && !IsLent(item); }

FuseCounts CountCopies() {
    FuseCounts counts;
    for (const std::shared_ptr<Equipment>& item : Listed())
        if (!item->DataTree()->SkinOnly && item->rare != Equipment::Rare::Mythic && !IsLent(*item)) ++counts[item->GetKey()];
    return counts;
}

bool IsWorthFusing(const Equipment& item, const FuseCounts& counts) {
    if (item.rare == Equipment::Rare::Mythic) return CanBreakThrough(item) && HasHighestLevel(item);
    const auto count = counts.find(item.GetKey());
    return count != counts.end() && count->second >= COPIES_TO_FUSE;
}

}  // namespace game::Items
