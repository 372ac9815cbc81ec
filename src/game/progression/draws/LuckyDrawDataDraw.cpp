// One draw: the roll, and what it grants.
#include "game/progression/draws/LuckyDrawData.h"

#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

// -1 when there is none.
static int AnyOf(const std::vector<int>& ids) { return ids.empty() ? -1 : ids[Random::Range(0, static_cast<int>(ids.size()))]; }

std::vector<LuckyDrawResult> LuckyDrawData::DrawCard() {
    const Outcome outcome = Roll();
    if (outcome.id < 0) {
        FirebaseUtility::ErrorMessageHandle("LuckyDrawError@" + GetPoolName());
        ReferenceAssets::instance->DisplayFailureMessage("ErrorExistPleaseContactUs", /*isSuccess=*/false);
        return {};
    }
    if (isServerData) Save().AddDrawCount(*this);
    return Grant(outcome);
}

LuckyDrawData::Outcome LuckyDrawData::Roll() const {
    std::vector<float> shares = rarityProbabilities;
    for (const PickUpContent& entry : pickUpData) shares.push_back(entry.percentage);

    float roll = Random::Value();
    int hit = -1;
    for (int i = 0; i < std::ssize(shares) && roll >= 0; ++i) {
        if (shares[i] > 0) hit = i;
        roll -= shares[i];
    }
    if (hit < 0 || roll > LuckyDrawPool::ROUNDING) return {};  // a roll of 1 passes all shares, and belongs to the last
    if (hit < std::ssize(rarityProbabilities)) return ChooseRegular(hit);
    const PickUpContent& pickUp = pickUpData[hit - rarityProbabilities.size()];
    return {pickUp.rareInt, pickUp.ID};
}

LuckyDrawData::Outcome LuckyDrawData::ChooseRegular(int rarity) const {
    const PartyManager& party = *PartyManager::instance;
    std::vector<int> pickUps;
    for (const PickUpContent& entry : pickUpData) pickUps.push_back(entry.ID);
    if (PoolType == LuckyDrawPool::Type::EquipmentSet) return {rarity, AnyOf(pickUps)};

    if (PoolType == LuckyDrawPool::Type::Equipment) {
        std::vector<int> items;
        for (const auto& [lowest, ids] : party.equipmentRarityDict)
            if (static_cast<int>(lowest) <= rarity) items.insert(items.end(), ids.begin(), ids.end());
        return {rarity, AnyOf(items)};
    }

    for (; rarity >= 0; --rarity) {  // all minions of a rarity may be pick-ups
        std::vector<int> minions = party.minionRarityDict.Get(static_cast<CharacterRarity>(rarity));
        std::erase_if(minions, [&](int id) { return std::ranges::count(pickUps, id) > 0; });
        if (!minions.empty()) return {rarity, AnyOf(minions)};
    }
    return {};
}

std::vector<LuckyDrawResult> LuckyDrawData::Grant(const Outcome& outcome) const {
    PartyManager& party = *PartyManager::instance;
    if (PoolType == LuckyDrawPool::Type::Minion)
        return {{LootData::Type::Minion, outcome.id, outcome.rarity, !party.AddMinionCards(outcome.id, 1)}};

    const bool isSet = PoolType == LuckyDrawPool::Type::EquipmentSet;
    std::vector<LuckyDrawResult> pieces;
    for (const int id : isSet ? party.equipmentSetDatabase->data[outcome.id]->SetDataTreeIDs : std::vector{outcome.id}) {
        party.AddEquipment(id, outcome.rarity, /*expiryDate=*/"", /*level=*/0, /*count=*/1);
        pieces.push_back({LootData::Type::Equipment, id, outcome.rarity, party.IsEquipmentNew(id, /*isTreeID=*/true)});
    }
    return pieces;
}

}  // namespace game
