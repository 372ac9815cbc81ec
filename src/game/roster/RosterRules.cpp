// What others need of the roster screens before these are built.
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

namespace game {

REGISTER(HeroMinionDisplay);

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

void HeroMinionDisplay::ChangePuppeteer() {
    object->DestroyChildren();
    if (!minionDisplay) return;
    const Ref<Object> shown = Instantiate(minionDisplay, object, Attach::Zero);
    if (const Ref<Object> effect = shown->Child("MinionUIFX")) effect->SetActive(false);
}

void HeroMinionDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(minionDisplay, origMinion);
}

void PartyViewController::UnuseMinion(int minionID) {
    for (int& slot : PlayerSaveDataManager::data->p_usingMinion)
        if (slot == minionID) slot = PartyManager::EMPTY_MINION_INDEX;
    PlayerSaveDataManager::instance->SaveUsingMinionList();
}

bool PartyViewController::SortingListCompareTo(int x, int y, int sortIndex) {
    enum Order { ById = 0, ByLevel = 2, ByType = 3 };
    const OrderedMap<int, int>& levels = PlayerSaveDataManager::data->p_minionLevels;
    if (levels.contains(x) != levels.contains(y)) return levels.contains(x);
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    const auto keys = [&](int id) {
        const auto& row = minions[id];
        const int rarity = row ? -static_cast<int>(row->rare) : 0, type = row ? static_cast<int>(row->characterType) : 0;
        if (sortIndex == ById) return std::array{id, 0, 0};
        if (sortIndex == ByLevel) return std::array{-levels.Get(id), rarity, id};
        if (sortIndex == ByType) return std::array{type, rarity, id};
        return std::array{rarity, id, 0};
    };
    return keys(x) < keys(y);
}

}  // namespace game
