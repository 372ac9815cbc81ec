/*
 * Turns the names used in hero data into enum values for rarity, fighting type, property rate and
 * unlock requirement, and lists a hero's data fields by name. Each parser passes its own table to
 * FindName, and overloading on the enum type picks the parser.
 */
#include "game/data/HeroScriptData.h"

#include "engine/drawing/Picture.h"
#include "game/combat/EnumNames.h"

namespace game {

bool EnumFromText(std::string_view text, CharacterRarity& value) {
    // The order must follow the enum: "Epic" stands at index 2, so it belongs to the enumerator
    // with that number.
    constexpr std::array<std::string_view, 6> NAMES{"Normal", "Rare", "Epic", "Legendary", "Heroic", "NotAvailable"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, CharacterType& value) {
    constexpr std::array<std::string_view, 5> NAMES{"Melee", "Magic", "Range", "Healer", "Berserker"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, CharacterPropertyRate& value) {
    // The size is written by hand, so one more name needs a larger number or the table won't
    // compile.
    constexpr std::array<std::string_view, 5> NAMES{"VeryLow", "Low", "Medium", "High", "VeryHigh"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, UnlockRequirement& value) {
    constexpr std::array<std::string_view, 5> NAMES{"Default", "Gems", "ClearLevel", "IAP", "DailyReward"};
    return FindName(NAMES, text, value);
}

// The quoted text is the name under which a field is known to Fields, so renaming a member alone
// leaves that name unchanged.
void HeroScriptData::Describe(Fields& f) {
    f("Name", Name);
    f("rare", rare);
    f("PickUpOnly", PickUpOnly);
    f("hideWhenNotOwn", hideWhenNotOwn);
    f("CellBGSprite", CellBGSprite);
    f("CellBGColor", CellBGColor);
    f("characterType", characterType);
    f("characterActionSpeed", characterActionSpeed);
    f("characterRepelRate", characterRepelRate);
    f("unlockRequirement", unlockRequirement);
    f("unlockRequireAmount", unlockRequireAmount);
    f("actionRange", actionRange);
    f("ID", ID);
    f("AttackUpgradeRate", AttackUpgradeRate);
    f("HPUpgradeRate", HPUpgradeRate);
    f("DefenseUpgradeRate", DefenseUpgradeRate);
    f("ArmourUpgradeRate", ArmourUpgradeRate);
    f("Stats", Stats);
}

} // namespace game
