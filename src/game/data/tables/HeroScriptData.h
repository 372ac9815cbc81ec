#pragma once

#include <memory>
#include <string>

#include "game/Prelude.h"
#include "game/combat/buffs/PropertyContainer.h"
#include "game/data/tables/IdTable.h"

namespace game {

enum class CharacterRarity { Normal, Rare, Epic, Legendary, Heroic, NotAvailable };
enum class CharacterType { Melee, Magic, Range, Healer, Berserker };
enum class CharacterPropertyRate { VeryLow, Low, Medium, High, VeryHigh };
enum class UnlockRequirement { Default, Gems, ClearLevel, IAP, DailyReward };

// A row of the hero table. Its name makes the keys of its content: "Ref_" + name is the unit, "Icon_" + name its
// portrait, "C_" + name the term of its translated name.
class HeroScriptData : public Asset {
public:
    std::string Name;
    CharacterRarity rare = CharacterRarity::Normal;
    bool PickUpOnly = false;  // comes from pick-up draws alone
    bool hideWhenNotOwn = false;
    std::shared_ptr<Picture> CellBGSprite;
    glm::vec4 CellBGColor{1};
    CharacterType characterType = CharacterType::Melee;
    CharacterPropertyRate characterActionSpeed = CharacterPropertyRate::VeryLow;  // only minions' cards show this and the next
    CharacterPropertyRate characterRepelRate = CharacterPropertyRate::VeryLow;
    UnlockRequirement unlockRequirement = UnlockRequirement::Default;
    float unlockRequireAmount = 0;  // gems
    float actionRange = 0;          // metres; only minions' cards show it
    int ID = 0;
    float AttackUpgradeRate = 0.2f;  // growth with the level, see UpgradeManager
    float HPUpgradeRate = 0.5f;      // 0: none
    float DefenseUpgradeRate = 0.1f;
    float ArmourUpgradeRate = 2;
    PropertyContainer Stats;  // at level 0

    virtual void Describe(Fields& f);
};

class HeroDatabase : public Asset {
public:
    IdTable<HeroScriptData> datas{"The hero table"};
};

}  // namespace game
