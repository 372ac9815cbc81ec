#include "game/roster/cards/CharacterEmptyCell.h"

#include "game/roster/minions/PartyViewController.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(CharacterEmptyCell);

void CharacterEmptyCell::OnClickHandle() {
    AudioManager::instance->PlayUIButtonSound();
    if (PartyViewController::instance->isSwapMode) PartyViewController::instance->SwapCells(Ref<CharacterEmptyCell>(this));
}

void CharacterEmptyCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(emptyIndex);
    CALLS(OnClickHandle);
}

}  // namespace game
