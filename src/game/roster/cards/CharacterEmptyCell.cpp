#include "game/roster/cards/CharacterEmptyCell.h"

#include "game/roster/minions/PartyViewController.h"

namespace game {

REGISTER(CharacterEmptyCell);

void CharacterEmptyCell::OnClickHandle() {
    if (PartyViewController::instance->isSwapMode) PartyViewController::instance->SwapCells(Ref<CharacterEmptyCell>(this));
}

void CharacterEmptyCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(emptyIndex);
    CALLS(OnClickHandle);
}

}  // namespace game
