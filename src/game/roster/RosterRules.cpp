// What others need of the roster screens before these are built.
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

namespace game {

int ChangeEquipmentSkinViewController::getPartIndex(Equipment::Part part) {
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    const PlayerSaveData::Equippings worn = save.TryGetEquippings(save.h_leader);
    // Of two slots the free one; the first when both are.
    const auto freeOf = [&worn](int first) {
        return worn[static_cast<std::size_t>(first)] != 0 && worn[static_cast<std::size_t>(first + 1)] == 0 ? first + 1 : first;
    };
    switch (part) {
        case Equipment::Part::Head: return 1;
        case Equipment::Part::Accessories: return freeOf(2);
        case Equipment::Part::Shoes: return 4;
        case Equipment::Part::Chest: return 5;
        case Equipment::Part::Ring: return freeOf(6);
        case Equipment::Part::Hair: return 8;
        case Equipment::Part::Face: return 9;
        default: return 0;
    }
}

// Its look goes with the last item of that kind.
static void ForgetLook(PlayerSaveData& save, int dataTreeID) {
    const auto& definition = PartyManager::instance->equipmentDatabase->data[dataTreeID];
    if (!definition || definition->visualEquips.empty()) return;
    for (const auto& [id, item] : save.eq_equipments)
        if (item->dataTreeID == dataTreeID) return;
    for (auto& [hero, skins] : save.eq_skinSetting)
        if (const auto slot = std::ranges::find(skins, dataTreeID); slot != skins.end()) *slot = 0;
    SaveChanged(save.eq_skinSetting);
}

void EquipmentViewController::RemoveEquipment(const std::shared_ptr<Equipment>& eq, int id) {
    PlayerSaveData& save = *PlayerSaveDataManager::data;
    if (id == -1) id = eq->ID;
    save.eq_equipments.erase(id);
    for (auto& [hero, items] : save.eq_hero_equippings) {
        const auto slot = std::ranges::find(items, id);
        if (id <= 0 || slot == items.end()) continue;
        *slot = 0;
        if (hero != save.h_leader) continue;
        eq->ClearVisualEffect();
        PartyManager::instance->InitEquipmentBuff();
    }
    SaveChanged(save.eq_hero_equippings);
    ForgetLook(save, eq->dataTreeID);
    SaveEntryChanged(save.eq_equipments, id);
}

}  // namespace game
