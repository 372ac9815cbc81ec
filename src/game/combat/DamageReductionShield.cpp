#include "game/combat/DamageReductionShield.h"

#include "game/combat/EnumNames.h"

namespace game {

bool EnumFromText(std::string_view text, DamageReductionShield::AddExtentionTarget& value) {
    return FindName(std::array<std::string_view, 3>{"Self", "Party", "Hero"}, text, value);
}

bool EnumFromText(std::string_view text, DamageReductionShield::ReductionLimitDependsOnCharacter& value) {
    return FindName(std::array<std::string_view, 3>{"Giver", "Receiver", "Hero"}, text, value);
}

} // namespace game
