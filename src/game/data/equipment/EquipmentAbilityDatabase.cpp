// Potentials: the pools, and how an item draws from them.
#include "game/data/equipment/EquipmentAbilityDatabase.h"

#include <span>

#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

EquipmentAbilityDrawData::EquipmentAbilityDrawData(int pool, int entry, const EquipmentAbilityPoolItem& item)
    : poolIndex(pool),
      abilityIndex(entry),
      probability(item.probability == 0 && !item.isFixProbability ? 1 : item.probability),
      isFixProbability(item.isFixProbability) {}

const std::vector<EquipmentAbilityPoolItem>& EquipmentAbilityDatabase::Pool(int pool) const {
    static const std::vector<EquipmentAbilityPoolItem> empty;
    return pool >= 0 && pool < static_cast<int>(data.size()) && data[static_cast<std::size_t>(pool)]
               ? data[static_cast<std::size_t>(pool)]->abilities
               : empty;
}

const EquipmentAbilityPoolItem* EquipmentAbilityDatabase::Find(int pool, int entry) const {
    const std::vector<EquipmentAbilityPoolItem>& entries = Pool(pool);
    return entry >= 0 && entry < static_cast<int>(entries.size()) ? &entries[static_cast<std::size_t>(entry)] : nullptr;
}

int EquipmentAbilityDatabase::CommonPool(const EquipmentDataTree& dataTree) {
    return dataTree.Part == Equipment::Part::Weapon ? WEAPON_COMMON_POTENTIAL_INDEX : NON_WEAPON_COMMON_POTENTIAL_INDEX;
}

std::vector<EquipmentAbilityDrawData> EquipmentAbilityDatabase::GetDrawAbilityList(const EquipmentDataTree& dataTree) const {
    std::vector<EquipmentAbilityDrawData> candidates;
    const auto add = [&](int pool) {
        const std::vector<EquipmentAbilityPoolItem>& entries = Pool(pool);
        for (std::size_t i = 0; i < entries.size(); ++i) candidates.emplace_back(pool, static_cast<int>(i), entries[i]);
    };
    add(CommonPool(dataTree));
    if (dataTree.breakThroughTarget < 1) {
        const int partPool = static_cast<int>(dataTree.Part) + PART_INDEX_OFFSET;
        if (partPool >= static_cast<int>(data.size())) Log::Error("Part corespond potential ability is not implemented");
        add(partPool);
    } else if (const auto target = PartyManager::instance->equipmentDatabase->data[dataTree.breakThroughTarget]) {
        for (const int pool : target->extraPotentialPoolIDs) add(pool);
    }
    return candidates;
}

UpgradeDeco EquipmentAbilityDatabase::RandomPickAbility(const EquipmentDataTree& dataTree) const {
    std::vector<int> pools{WEAPON_COMMON_POTENTIAL_INDEX};
    pools.insert(pools.end(), dataTree.extraPotentialPoolIDs.begin(), dataTree.extraPotentialPoolIDs.end());
    const int pool = pools[static_cast<std::size_t>(Random::Range(0, static_cast<int>(pools.size())))];
    return {pool, Random::Range(0, static_cast<int>(Pool(pool).size()))};
}

void EquipmentAbilityDatabase::DecoInitCheck(Equipment& eq) {
    const auto definition = eq.DataTree();
    const int count = definition ? std::max(definition->potentialCount, 0) : 0;
    if (count > 0 && !eq.upgrade.empty() && static_cast<int>(eq.upgrade.size()) != count)
        Log::Warning(Format("Deco Upgrade -- somehow inited equipment(ID: {0}, datatreeID: {1}).upgrade length is not correct.", eq.ID,
                            eq.dataTreeID));
    eq.upgrade.resize(static_cast<std::size_t>(count));
}

void EquipmentAbilityPoolItem::Describe(Fields& f) { FIELDS(probability, isFixProbability, ability); }

void EquipmentPotentialScriptableObject::Describe(Fields& f) { FIELDS(abilities); }

void EquipmentAbilityDatabase::Describe(Fields& f) { FIELDS(data); }

// --- The slots of an item ---

bool UpgradeDeco::HasAbility() const {
    std::shared_ptr<AbilityScriptableObject> ability;
    return HasAbility(ability);
}

bool UpgradeDeco::HasAbility(std::shared_ptr<AbilityScriptableObject>& ability) const {
    const auto& pools = PartyManager::instance->equipmentAbilityDatabase;
    const EquipmentAbilityPoolItem* entry = pools ? pools->Find(pool, abilityNumber) : nullptr;
    ability = entry ? entry->ability : nullptr;
    return ability != nullptr;
}

// Fixed chances come first. The others share the rest by their weights, and are returned.
static std::span<const EquipmentAbilityDrawData> ShareChances(std::vector<EquipmentAbilityDrawData>& draw) {
    const auto isFixed = [](const EquipmentAbilityDrawData& candidate) { return candidate.probability > 0 && candidate.isFixProbability; };
    const std::span<EquipmentAbilityDrawData> weighted = std::ranges::stable_partition(draw, isFixed);
    float rest = 1, weights = 0;
    for (const EquipmentAbilityDrawData& fixed : std::span(draw).first(draw.size() - weighted.size())) rest -= fixed.probability;
    for (const EquipmentAbilityDrawData& candidate : weighted) weights += candidate.probability;
    for (EquipmentAbilityDrawData& candidate : weighted) candidate.probability = weights > 0 ? rest / weights * candidate.probability : 0;
    return weighted;
}

static const EquipmentAbilityDrawData* Walk(const std::vector<EquipmentAbilityDrawData>& draw, float value) {
    for (const EquipmentAbilityDrawData& candidate : draw) {
        if (candidate.probability >= value) return &candidate;
        value -= candidate.probability;
    }
    return nullptr;
}

void Equipment::DecoUpgrade(bool save) {
    constexpr int LAST_ROUND = 19;
    EquipmentAbilityDatabase::DecoInitCheck(*this);
    if (upgrade.empty()) return;
    std::vector<EquipmentAbilityDrawData> draw = PartyManager::instance->equipmentAbilityDatabase->GetDrawAbilityList(*DataTree());
    const std::span<const EquipmentAbilityDrawData> weighted = ShareChances(draw);
    if (draw.empty()) return;

    // When rounding leaves a gap at the end, any of the weighted ones is taken that the item doesn't have yet.
    const std::span<const EquipmentAbilityDrawData> others = weighted.empty() ? draw : weighted;
    UpgradeDeco drawn;
    for (int round = 0; round <= LAST_ROUND; ++round) {
        const EquipmentAbilityDrawData* hit = Walk(draw, Random::Value());
        const EquipmentAbilityDrawData& taken =
            hit ? *hit : others[static_cast<std::size_t>(Random::Range(0, static_cast<int>(others.size())))];
        drawn = {taken.poolIndex, taken.abilityIndex};
        if (hit || std::ranges::find(upgrade, drawn) == upgrade.end()) break;
    }
    DecoUpgrade(drawn, save);
}

void Equipment::DecoUpgrade(const UpgradeDeco& deco, bool save) {
    int place = -1;
    if (!HasEmptyDeco(place) && !upgrade.empty()) place = Random::Range(0, static_cast<int>(upgrade.size()));
    DecoUpgrade(place, deco, save, /*skipCheck=*/true);
}

bool Equipment::HasEmptyDeco(int& emptyPlace) {
    EquipmentAbilityDatabase::DecoInitCheck(*this);
    const auto filled = std::ranges::find_if(upgrade, [](const UpgradeDeco& slot) { return slot.HasAbility(); });
    emptyPlace = filled == upgrade.end() ? -1 : static_cast<int>(filled - upgrade.begin());
    return emptyPlace >= 0;
}

void Equipment::DecoUpgrade(int place, const UpgradeDeco& deco, bool save, bool skipCheck) {
    if (!skipCheck) EquipmentAbilityDatabase::DecoInitCheck(*this);
    if (place < 0 || place >= static_cast<int>(upgrade.size())) {
        Log::Error(Format("Deco Upgrade -- equipment upgrade size is incorrect. (ID: {0}, datatreeID: {1})", ID, dataTreeID));
        return;
    }
    upgrade[static_cast<std::size_t>(place)] = deco;
    Log::Info(Format("Deco Upgrade -- ID: {0}, fromPool: {1}, abilityNumber: {2}, place: {3}", ID, deco.pool, deco.abilityNumber, place));
    if (!save) return;
    FirebaseLoginManager::SaveData(Format("/eq_equipments/{0}", ID), *this, /*jsonRawUpdate=*/true);
    PlayerSaveDataManager::instance->SaveData();
}

}  // namespace game
