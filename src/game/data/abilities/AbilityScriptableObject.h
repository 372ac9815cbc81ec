#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/data/equipment/EquipPos.h"

namespace game {

class ActionManager;
class ActionSituation;
class BuffScriptableObject;
class Character;
class CharactorAction;
class SummonController;

// A power that a unit can gain: picked in a run, worn with equipment, or given to enemies.
// One record is shared by all that name it.
class AbilityScriptableObject : public Asset, public std::enable_shared_from_this<AbilityScriptableObject> {
public:
    enum class RareType { Normal, Rare, Epic };
    enum class Type {
        Buff,
        ReplaceSkill,
        BounceAttack,
        SplashAttack,
        MagnumShot,
        ChainSkill,
        HealHero,
        FullHeal,
        Summon,
        AddSkill,
        EnhanctSkill,
        Empty,
        Faith,
        InGameExp,
        ArroundShield,
        PrefectShield,
        ReviveSpeed,
        AddExtention,
        AddExtentionToSons,
    };

    std::string name;  // "Abi_" + name is its term; exclusions go by it
    int ID = 0;        // place in its list of the random-skill table
    int ListID = 0;    // and that list's
    std::shared_ptr<Picture> icon;
    bool hideDescription = false;  // not listed for equipment, and not applied in the title scene
    RareType rareType = RareType::Normal;

    // --- Who may have it ---
    bool isHideInFirstPick = false;
    int heroID = -1;  // of equipment: 0 every hero, else only this one
    std::vector<int> excludeHeroID;
    int requiredHeroLevel = 0;   // for PrefectShield also the action that its shield casts
    bool allowMultiple = false;  // may be picked again in a run
    bool alsoGetInEquipment = false;
    std::vector<std::shared_ptr<AbilityScriptableObject>> mutuallyExclusiveAbilities;
    float excludeSkillPercentage = 0;  // 0: those leave the pool; up to 1: the chance that they still come

    // --- What it does ---
    Type type = Type::Buff;
    bool AddtoSummonSon = false;  // goes to the first unit that the target has summoned
    std::shared_ptr<BuffScriptableObject> buffScript;
    std::shared_ptr<BuffScriptableObject> conditionalOppositeBuffScript;  // while the skill's condition doesn't hold
    std::vector<int> skillReplaceTargetIndexes;                           // actions that it changes; the three below go with each of them
    std::vector<std::string> replaceActionName;
    std::vector<float> replaceSP;
    std::vector<int> skillReplaceByIndexes;      // children of the unit's AbilityUpgradeContainer
    std::vector<std::string> replacePrefabKeys;  // bullets or minions
    std::vector<int> chainSkillIndexes;
    float heroHealPercentage = 0;  // of the most HP
    std::string addSkillPrefabKey;
    std::string oppositeAddSkillPrefabKey;               // added instead while the skill's condition doesn't hold
    int AddSkillWithStack = 0;                           // 0: without stacks
    EquipPos pos = EquipPos::Base;                       // where an added action sits
    std::shared_ptr<ActionSituation> addSkillSituation;  // when an added action fires
    std::string animatorBool;                            // flag of the unit's animator that it sets
    float displaySP = 0;                                 // not 0: what the skill bar then asks for
    int skillCount = 0;                                  // not 0: the hero's charges

    std::string GetTranslatedName() const;
    std::string GetTranslatedDesc(bool inEquipment, bool highlight) const;
    float GetAbilityValue() const;  // what the description shows; 0.15 as 15%

    // Without a unit: to the leading hero, with effect and sound. `skipBasicRecalculate`: the caller recalculates
    // the stats at the end.
    void ApplyAbility(bool skipBasicRecalculate, const Ref<Character>& character, bool oppositeSkill);
    // As the effect of a worn item or set. Without a unit it only counts on the title's stat panel.
    void ApplyEquipmentBuff(const Ref<Character>& hero);

    void Describe(Fields& f);

private:
    struct Application;  // of the ability to one unit
};

}  // namespace game
