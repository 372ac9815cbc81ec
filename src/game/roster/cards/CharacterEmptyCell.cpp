#include "game/roster/cards/CharacterEmptyCell.h"

#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(CharacterEmptyCell);

void CharacterEmptyCell::OnClickHandle() {
    if (PartyViewController::instance->isSwapMode) PartyViewController::instance->SwapCells(Ref<CharacterEmptyCell>(this));
    else if (HasMinionForFreePlace()) ReferenceAssets::instance->DisplayFailureMessage("Party_ChooseMinion", /*isSuccess=*/true);
    else ReferenceAssets::instance->DisplayFailureMessage("Party_NobodyFree", /*isSuccess=*/false);
}

void CharacterEmptyCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(emptyIndex);
    CALLS(OnClickHandle);
}

}  // namespace game
