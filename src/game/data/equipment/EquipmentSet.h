#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/tables/IdTable.h"

namespace game {

class AbilityScriptableObject;

// Equipment that grants more when worn together.
class EquipmentSet : public Asset {
public:
    int ID = 0;
    std::string Name;                                                    // "EQSet_" + name is its term
    Equipment::Rare MinRarity = Equipment::Rare::Normal;                 // items below don't count
    std::vector<int> SetDataTreeIDs;                                     // its members
    std::vector<std::shared_ptr<AbilityScriptableObject>> SetAbilities;  // entry i wants i + 1 different members

    // The member that an item is; -1: none.
    int EquipmentBelongsSetPartID(const Equipment& eq) const;
    int EquipmentBelongsSetPartID(int id) const;  // of an owned item
    int GetSetEquippingIndex() const;             // different members worn, as far as that adds abilities
    std::vector<std::shared_ptr<AbilityScriptableObject>> GetAvailableSetAbilities() const;
    std::string GetDescription(bool isDetailView) const;  // rich text in lines

    void Describe(Fields& f);

private:
    // Of the leading hero, or of the raid record that is open.
    static std::vector<std::shared_ptr<Equipment>> WornItems(const char* missing);
    std::string AbilityLine(int i, int worn) const;
};

class EquipmentSetDatabase : public Asset {
public:
    IdTable<EquipmentSet> data{"The table of equipment sets"};
};

}  // namespace game
