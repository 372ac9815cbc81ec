/*
 * Turns the name of an equipment slot into its EquipPos, with the table's order tying each name to
 * its value.
 */
#include "game/data/EquipPos.h"

#include "game/combat/EnumNames.h"

namespace game {

bool EnumFromText(std::string_view text, EquipPos& value) {
    constexpr std::array<std::string_view, EQUIP_POS_COUNT> NAMES{"Head", "Weapon", "Hip", "Base", "Chest",
                                                                  "Shield", "ExtraHair", "Face", "VezaruPuppeteer", "CustomExtraPos"};
    return FindName(NAMES, text, value);
}

} // namespace game
