#include "game/run/ending/LootData.h"

#include "engine/text/Numbers.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

BundleContent LootData::ToReward() const { return {SameKind<BundleContent::ContentType>(type).value(), value, secondValue}; }

void LootData::Describe(Fields& f) { FIELDS(type, value, secondValue); }

void RunTakings::Give() const {
    const Ref<PartyManager> party = PartyManager::instance;
    PlayerSaveDataManager& save = *PlayerSaveDataManager::instance;
    save.UpdateCoin(coins);
    save.GainPlayerExp(exp);
    for (const LootData& loot : loots) {
        if (loot.type == LootData::Type::Stone) {
            Save().eq_enhancementStone = CappedSum(Save().eq_enhancementStone, loot.value * factor);
        } else if (loot.type == LootData::Type::Minion) {
            party->AddMinionCards(loot.value, factor);
        } else if (loot.type == LootData::Type::Equipment) {
            const auto definition = party->equipmentDatabase->data[loot.value];
            const bool isMaterial = definition && definition->Part == Equipment::Part::Breakthrough;
            party->AddEquipment(loot.value, isMaterial ? static_cast<int>(Equipment::Rare::Mythic) : loot.secondValue, "", 0, factor);
        }
    }
    save.SaveMinionCardCount();
    SaveChanged(Save().eq_enhancementStone);
}

}  // namespace game
