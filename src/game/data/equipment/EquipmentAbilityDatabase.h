#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"
#include "game/data/equipment/Equipment.h"

namespace game {

class AbilityScriptableObject;

struct EquipmentAbilityPoolItem {
    float probability = 0;  // a chance when it is fixed, else a weight; a weight of 0 counts as 1
    bool isFixProbability = false;
    std::shared_ptr<AbilityScriptableObject> ability;  // may be none

    void Describe(Fields& f);
};

// One pool of potentials.
class EquipmentPotentialScriptableObject : public Asset {
public:
    std::vector<EquipmentAbilityPoolItem> abilities;

    void Describe(Fields& f);
};

// A candidate of a draw.
struct EquipmentAbilityDrawData {
    int poolIndex = 0;
    int abilityIndex = 0;
    float probability = 0;
    bool isFixProbability = false;

    EquipmentAbilityDrawData() = default;
    EquipmentAbilityDrawData(int pool, int entry, const EquipmentAbilityPoolItem& item);
};

// The abilities that the potential slots of equipment can hold.
class EquipmentAbilityDatabase : public Asset {
public:
    static constexpr int PART_INDEX_OFFSET = 5;           // a part's own pool is its number plus this
    static constexpr int BREAK_THROUGHT_ID_OFFSET = 205;  // and its common breakthrough material
    static constexpr int WEAPON_COMMON_POTENTIAL_INDEX = 0;
    static constexpr int NON_WEAPON_COMMON_POTENTIAL_INDEX = 11;

    std::vector<std::shared_ptr<EquipmentPotentialScriptableObject>> data;

    // None when there is no such entry.
    const EquipmentAbilityPoolItem* Find(int pool, int entry) const;
    const std::vector<EquipmentAbilityPoolItem>& Pool(int pool) const;  // empty when there is none
    static int CommonPool(const EquipmentDataTree& dataTree);

    std::vector<EquipmentAbilityDrawData> GetDrawAbilityList(const EquipmentDataTree& dataTree) const;
    UpgradeDeco RandomPickAbility(const EquipmentDataTree& dataTree) const;
    // Makes the item's slots as many as its definition has.
    static void DecoInitCheck(Equipment& eq);

    void Describe(Fields& f);
};

}  // namespace game
