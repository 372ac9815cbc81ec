#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/data/equipment/EquipPos.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/tables/IdTable.h"

namespace game {

class HeroEquipmentPos;

// On a worn item of `TriggerRarity` or above, the ability of `TargetRarity` is dropped.
struct EquipmentAbilityReplace {
    Equipment::Rare TriggerRarity = Equipment::Rare::Normal;
    Equipment::Rare TargetRarity = Equipment::Rare::Normal;

    void Describe(Fields& f);
};

// Something that a hero's model puts on.
struct VisualEquip {
    EquipPos pos = EquipPos::Head;
    std::string address;                     // content key
    float YPosAddition = 0;                  // raises the HP bar in a run, if that is over the head
    bool characterSeparateKey = false;       // there is one for each hero: address + "_" + hero ID
    std::vector<int> SeperateExceptionHero;  // who use the plain address all the same
    bool onlyDisplayInTitleView = false;     // in a run a companion stands in its place

    std::string KeyFor(int heroID) const;
    void Describe(Fields& f);
};

// Definitions that become a hero's looks together with this one.
struct ForceSkins {
    int heroId = 0;
    std::vector<int> skins;

    void Describe(Fields& f);
};

// What an equipment item is. Its name makes terms: "EQ_" + name, "EQ_" + name + "_DES".
class EquipmentDataTree : public Asset {
public:
    int ID = 0;
    std::string Name;
    std::shared_ptr<Picture> Icon;
    Equipment::Part Part = Equipment::Part::Weapon;
    Equipment::Rare MinRarity = Equipment::Rare::Normal;  // decides which draws hold it
    bool HideInProduction = false;                        // left out of the list of looks
    bool PickUpOnly = false;                              // left out of the draws by rarity
    bool GachaEquipmentBonus = false;                     // stats of two rarities higher
    bool EquipOneOnly = false;                            // a hero wears one at most
    int EquipmentSetID = 0;                               // 0: none
    std::shared_ptr<Buff> baseBuff;
    std::vector<std::shared_ptr<AbilityScriptableObject>> baseAbilities;
    std::vector<std::shared_ptr<AbilityScriptableObject>> abilities;  // by rarity; an item has those up to its own
    std::vector<EquipmentAbilityReplace> abilityReplaces;
    int potentialCount = 0;
    std::vector<int> extraPotentialPoolIDs;
    int breakThroughTarget = 0;       // of a material: the definition it serves; 0: all of a part
    bool SkinOnly = false;            // only a look
    std::vector<int> visualHeroOnly;  // who may show it; empty: everybody
    std::vector<VisualEquip> visualEquips;
    std::vector<ForceSkins> forceSkins;

    // --- Texts, rich and in lines ---
    std::string AbilityDescription(const std::shared_ptr<AbilityScriptableObject>& ability, int level, int rare) const;
    std::string AbilityDescription(int i, int level, int rare) const;  // of the ability of rarity i
    // Empty for a stat that is not told.
    std::string GetSingleBuffAbilityDescription(Buff& buff, BuffType type, int level, int rare, bool isTeamBuff) const;
    std::string GetAbilityDescriptions(int level, int rare) const;
    std::string GetBreakthroughAbilityList() const;  // potentials that a breakthrough material can give

    // --- Looks ---
    bool IsHeroSkin(int heroID) const;  // below 0: any hero
    void ApplySkin(const Ref<Hero>& hero) const;
    void ShowSkin(const Ref<Hero>& hero) const;  // on the model of another player's hero: nothing of the player's own changes
    void ClearSkin(const Ref<Hero>& hero) const;

    void Describe(Fields& f);

private:
    void PutOn(const VisualEquip& visual, const Ref<Hero>& hero, const Ref<HeroEquipmentPos>& places) const;
    void TakeOff(const VisualEquip& visual, const Ref<Hero>& hero, const Ref<HeroEquipmentPos>& places) const;
    void ApplyDummy(const std::string& address, const Ref<Hero>& hero) const;
    void ApplyForceSkin(int heroID) const;
    void ClearForceSkin() const;
    static void ShowSkinCell(int slot, int id);
    void AddRarityLines(std::vector<std::string>& lines, int i, int level, int rare) const;
    void AddPoolLines(std::vector<std::string>& lines, int pool) const;
};

// The translated name of a hero, and " (only for …)" of an ability that is bound to one.
std::string HeroTerm(int heroID);
std::string HeroNote(const AbilityScriptableObject& ability);

class EquipmentDatabase : public Asset {
public:
    IdTable<EquipmentDataTree> data{"The equipment table"};
};

}  // namespace game
