#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class AbilityScriptableObject;
class ActionSituation;
class Buff;
class BuffScriptableObject;
class EquipmentDataTree;
class EquipmentSet;
class Hero;

// One potential slot of an item: an entry of a pool of abilities.
struct UpgradeDeco {
    int pool = 0;
    int abilityNumber = 0;

    bool HasAbility() const;
    bool HasAbility(std::shared_ptr<AbilityScriptableObject>& ability) const;

    bool operator==(const UpgradeDeco&) const = default;
    void Describe(Fields& f);
};

// Buff tables by the situation whose condition decides over them.
using ConditionalBuffs = OrderedMap<std::shared_ptr<ActionSituation>, std::vector<std::shared_ptr<BuffScriptableObject>>>;

// An item that the player owns. Five fields are stored; Init makes the rest from its definition.
class Equipment {
public:
    enum class Part { Weapon, Ring, Head, Chest, Shoes, Accessories, Hair, Face, Breakthrough };
    static constexpr int PART_COUNT = 9;
    enum class Rare { Normal, Rare, Epic, Legendary, Mythic };
    static constexpr int RARE_COUNT = 5;

    static constexpr std::array<float, 7> RARE_BOUNS{0.1f, 0.11f, 0.125f, 0.15f, 0.18f, 0.22f, 0.24f};  // a level
    static constexpr std::array<float, 7> RARE_OFFSET{0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.2f, 1.3f};        // at level 0
    static constexpr std::array<int, RARE_COUNT> LEVEL_BOUND{9, 19, 29, 39, 49};                        // highest level

    // --- Stored ---
    int ID = 0;           // its key in eq_equipments
    int dataTreeID = -1;  // of its definition; -1: none
    Rare rare = Rare::Normal;
    int level = 0;
    std::vector<UpgradeDeco> upgrade;  // none, or as many as the definition's `potentialCount`

    // --- Made by Init ---
    std::shared_ptr<Buff> baseBuff;                                   // the definition's
    PropertyContainer baseProperties;                                 // Attack, Defense and MaxHP
    std::vector<std::shared_ptr<AbilityScriptableObject>> abilities;  // may hold empty entries
    ConditionalBuffs conditionalAddBuffs;                             // for the title's stats: while the situation's condition holds
    ConditionalBuffs oppositeConditionalAddBuffs;                     // while it doesn't

    // `isEquip`: the leader wears it, so that it also takes effect on the spawned hero.
    void Init(bool isEquip);
    void SetUpValue();
    void ApplyEffect(const Ref<Hero>& hero);
    void ClearVisualEffect();  // takes its effects off the spawned hero

    std::shared_ptr<EquipmentDataTree> DataTree() const;       // may be none
    std::shared_ptr<game::EquipmentSet> EquipmentSet() const;  // may be none
    std::string GetKey() const;                                // "12|Epic"
    std::vector<int> EquippingByAny() const;                   // heroes
    bool EquipOneChecking() const;                             // false: the leader wears such an item already
    int GetBreakthroughSource() const;

    // --- Stats ---
    float CalculateValue(BuffType type, float baseValue) const;
    static float CalculateValue(BuffType type, float baseValue, int level, Rare rare, bool GachaEquipmentBonus, bool forDisplay);
    float GetProperty(BuffType) const { return 0; }

    // --- Prices; -1: it has its highest level ---
    int UpgradeStone() const { return UpgradeStone(level); }
    int UpgradeStone(int no) const;
    std::int64_t UpgradeCost() const;  // coins
    int GetDismantleCoin() const;
    int GetDismantleStone() const;
    int GetDismantleMP() const;  // equipment tokens

    // --- Potentials ---
    void DecoUpgrade(bool save);  // draws one
    void DecoUpgrade(const UpgradeDeco& deco, bool save);
    void DecoUpgrade(int place, const UpgradeDeco& deco, bool save, bool skipCheck);
    bool HasEmptyDeco(int& emptyPlace);  // reports the first slot that holds an ability

    void Describe(Fields& f);

private:
    int LevelBound() const;  // -1 for a rarity out of range
    static bool AppliesTo(const AbilityScriptableObject& ability, int heroID);
    void KeepConditionalBuffs(AbilityScriptableObject& ability);
    void ApplySkin(const Ref<Hero>& hero);
};

}  // namespace game
