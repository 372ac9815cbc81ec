/*
 * Turns the names of enemy tags and enemy types into enum values, and lists an enemy's data fields
 * by name. The name tables carry no numbers, so a name's position is all that ties it to its
 * enumerator.
 */
#include "game/data/EnemyScriptData.h"

#include "game/combat/EnumNames.h"

namespace game {

bool EnumFromText(std::string_view text, EnemyScriptData::Tag& value) {
    // More names than TAG_COUNT won't compile, but fewer would leave empty entries at the end.
    constexpr std::array<std::string_view, EnemyScriptData::TAG_COUNT> NAMES{"Event", "Spider", "Undead", "Orc", "Boar",
                                                                             "Amphibious", "Plant", "Animal", "MagicCreature", "Boss"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, EnemyScriptData::EnemyType& value) {
    constexpr std::array<std::string_view, 3> NAMES{"Normal", "MiddleBoss", "FinalBoss"};
    return FindName(NAMES, text, value);
}

void EnemyScriptData::Describe(Fields& f) {
    f("Name", Name);
    f("IconRefKey", IconRefKey);
    f("Tags", Tags);
    f("EnemyDisplayType", EnemyDisplayType);
    f("ID", ID);
    f("sameNameID", sameNameID);
    f("AttackUpgradeRate", AttackUpgradeRate);
    f("HPUpgradeRate", HPUpgradeRate);
    f("DefenseUpgradeRate", DefenseUpgradeRate);
    f("ArmourUpgradeRate", ArmourUpgradeRate);
    f("Stats", Stats);
}

} // namespace game
