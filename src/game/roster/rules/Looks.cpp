#include "game/roster/rules/Looks.h"

#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/rules/Slots.h"

namespace game::Looks {

// A setting can't name the definition 0.
bool Suits(const EquipmentDataTree& definition, int heroID) {
    return definition.ID != AS_WORN && definition.IsHeroSkin(heroID) && (definition.SkinOnly || !definition.HideInProduction);
}

static std::shared_ptr<EquipmentDataTree> WornLook(int heroID, int slot) {
    const std::shared_ptr<Equipment> item = Slots::ItemIn(heroID, slot);
    const auto definition = item ? item->DataTree() : nullptr;
    return definition && definition->IsHeroSkin(heroID) ? definition : nullptr;
}

std::shared_ptr<EquipmentDataTree> ShownIn(int heroID, int slot) {
    const int chosen = Save().SkinAt(heroID, slot);
    if (slot == Slots::FACE || chosen == NOTHING) return nullptr;
    return chosen == AS_WORN ? WornLook(heroID, slot) : PartyManager::instance->equipmentDatabase->data[chosen];
}

void MakeSetting(int heroID) {
    std::vector<int>& setting = Save().eq_skinSetting[heroID];
    if (setting.size() == Slots::COUNT) return;
    setting.assign(Slots::COUNT, AS_WORN);
    SaveChanged(Save().eq_skinSetting);
}

// --- Choosing ---

// Both come off first, since taking a look off one slot takes it off the model, wherever else it is to be.
static void SetPair(int slot, int id, int otherSlot, int otherID) {
    Save().SetEquipmentSkin(slot, NOTHING);
    Save().SetEquipmentSkin(otherSlot, NOTHING);
    Save().SetEquipmentSkin(slot, id);
    Save().SetEquipmentSkin(otherSlot, otherID);
}

void ResetAccessoriesSkin(int heroID, int slot, int otherSlot) {
    if (Save().SkinAt(heroID, slot) != AS_WORN || Save().SkinAt(heroID, otherSlot) != AS_WORN) SetPair(slot, AS_WORN, otherSlot, AS_WORN);
}

// The look moves over from the other slot of the pair, which takes this one's.
static void Swap(int heroID, int slot, int otherSlot, int id) {
    int given = Save().SkinAt(heroID, slot);
    for (const int from : {slot, otherSlot})
        if (const auto worn = WornLook(heroID, from); worn && given == AS_WORN) given = worn->ID;
    if (given != id) SetPair(slot, id, otherSlot, given);
}

void Choose(int heroID, int slot, int id, bool forcePart) {
    const int otherSlot = Slots::OtherOfPair(slot);
    if (id == AS_WORN && otherSlot != Slots::NONE) return ResetAccessoriesSkin(heroID, slot, otherSlot);
    if (id == Save().SkinAt(heroID, slot)) return Save().SetEquipmentSkin(slot, AS_WORN);
    if (id == NOTHING || id == AS_WORN) return Save().SetEquipmentSkin(slot, id);

    int freeSlot = Slots::NONE;
    for (const int candidate : {slot, otherSlot}) {
        if (candidate == Slots::NONE) continue;
        const int chosen = Save().SkinAt(heroID, candidate);
        if (chosen == id) return forcePart ? Swap(heroID, slot, candidate, id) : Save().SetEquipmentSkin(candidate, AS_WORN);
        if (chosen != AS_WORN) continue;
        const std::shared_ptr<Equipment> worn = Slots::ItemIn(heroID, candidate);
        const bool isOnHim = worn && worn->dataTreeID == id;
        if (isOnHim && freeSlot == Slots::NONE) {
            Save().eq_skinSetting[heroID].at(candidate) = id;
            return SaveChanged(Save().eq_skinSetting);
        }
        if (isOnHim && forcePart) return;
        if (freeSlot == Slots::NONE) freeSlot = candidate;
    }
    Save().SetEquipmentSkin(forcePart || freeSlot == Slots::NONE ? slot : freeSlot, id);
}

void Forget(int dataTreeID) {
    if (dataTreeID == AS_WORN) return;
    const Ref<Hero> spawned = PartyManager::instance->SpawnedHero;
    for (auto& [heroID, setting] : Save().eq_skinSetting)
        for (int slot = 0; slot < std::min<int>(Slots::FACE, static_cast<int>(setting.size())); ++slot) {
            if (setting[slot] != dataTreeID) continue;
            if (spawned && spawned->ID == heroID) Save().SetEquipmentSkin(slot, AS_WORN);
            setting[slot] = AS_WORN;
            SaveChanged(Save().eq_skinSetting);
        }
}

}  // namespace game::Looks
