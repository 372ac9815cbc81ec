#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

struct BundleContent;

// One thing that a level can drop.
struct SingleDropData {
    int ID = 0;                 // of a minion or an equipment definition
    float dropRate = 0;         // share within its list; a list's shares add up to 1
    bool isShowInCell = false;  // no rule reads it: whatever can drop is listed
    int showPriority = 0;       // higher ones are shown first

    void Describe(Fields& f);
};

struct SingleDropDataWithType {
    SingleDropData data;
    LootData::Type type = LootData::Type::Minion;  // or Equipment

    BundleContent ToReward() const;
};

// The loot of a level.
class LevelDropRateScriptableObject : public Asset {
public:
    float dropRate_Minion = 0;
    std::vector<SingleDropData> dropData_Minion;
    float dropRate_Equipment = 0;
    std::vector<SingleDropData> dropData_Equipment;
    bool HideStoneAndMoneyLootCard = false;
    float dropRate_EnhancementStone = 0;
    float dropRate_Coin = 0;
    float coinAmountMultiplier = 1;
    float expAmountMultiplier = 1;
    float RareEquipPercentage = 0;  // chance that a dropped item is Rare instead of Normal

    // What a killed enemy drops, if anything. `rand` is 0 to 1, scaled for the enemy; `amountIndex` is 1 for a
    // normal enemy, 2 for an elite, 3 for a boss; `levelFixedDrop`: the room owes a drop.
    std::optional<LootData> RandomDropLoot(float rand, int amountIndex, bool levelFixedDrop);
    std::shared_ptr<BundleContent> ExpeditionReward() const;  // may be none
    std::vector<SingleDropDataWithType> GetDropMinionAndEquipmentList() const;

    void Describe(Fields& f);

private:
    std::optional<LootData> EquipmentLoot() const;
};

}  // namespace game
