#pragma once

#include <memory>

namespace game {

class EquipmentDataTree;

// How a hero looks, whatever he wears. A slot of `eq_skinSetting` holds a definition's ID or one of these two.
namespace Looks {

constexpr int AS_WORN = 0, NOTHING = -1;

bool Suits(const EquipmentDataTree& definition, int heroID);       // he may choose it
std::shared_ptr<EquipmentDataTree> ShownIn(int heroID, int slot);  // the chosen look, else the worn item's; may be none
void MakeSetting(int heroID);                                      // unless he has a sound one

// These dress the spawned hero, who is `heroID`.
// A look that the slot shows already is taken off. `forcePart`: it goes into this very slot, also when that is one of a pair.
void Choose(int heroID, int slot, int id, bool forcePart);
void ResetAccessoriesSkin(int heroID, int slot, int otherSlot);

// The player has lost the last item of this kind: no hero shows it any more.
void Forget(int dataTreeID);

}  // namespace Looks

}  // namespace game
