#pragma once

#include "game/Play.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"

namespace game {

// The title of a player with 500 items and every minion.
inline void ToTitleWithEverything() {
    Log::quietest = Log::Kind::Error;
    Play("device next");  // an earlier benchmark has left this one signed in
    Play("prepare saves/Rich.json; call parts/ToTitle.txt; home");
    PartyManager& party = *PartyManager::instance;
    for (int round = 0; Save().eq_equipments.size() < 500; ++round)
        for (const auto& kind : party.equipmentDatabase->data)
            if (!kind->SkinOnly && Save().eq_equipments.size() < 500) party.AddEquipment(kind->ID, round % 3, "", round, 1);
    for (const auto& minion : party.minionDatabase->datas)
        if (minion->rare != CharacterRarity::NotAvailable) party.AddMinionCards(minion->ID, 5);
    World::Run(3);
}

}  // namespace game
