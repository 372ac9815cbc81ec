// The Skin page: how the shown hero looks, whatever he wears.
#include <set>

#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/rules/Slots.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"
#include "game/roster/skins/EquipmentSkinCell.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

// Goes up to Slots::COUNT, not just Slots::WORN as ShowSlots() does, because a look can be chosen
// for slots that hold no worn item. The cells are found by slot number, so there must be one for
// each slot.
void EquipmentViewController::SkinCellsInit() {
    for (int slot = 0; slot < Slots::COUNT; ++slot)
        equipmentSkinCells.at(slot)->InitFromEquipmentView(slot, Save().SkinAt(ShownHero(), slot));
}

// One item for each look that the hero may take and doesn't show.
ItemList EquipmentViewController::ListedSkins(ItemList sorted) const {
    // Starts with the looks that are shown, so that the one insert below turns away both these and
    // second copies. With look 12 shown and items of definitions 12, 15 and 15 in the list, only
    // the first 15 is kept.
    std::set<int> taken;
    for (int slot = 0; slot < Slots::COUNT; ++slot)
        if (const auto shown = Looks::ShownIn(ShownHero(), slot)) taken.insert(shown->ID);
    ItemList skins;
    // The list came by value, so its items can be moved out, and they keep their order.
    for (std::shared_ptr<Equipment>& item : sorted)
        if (Looks::Suits(*item->DataTree(), ShownHero()) && taken.insert(item->dataTreeID).second) skins.push_back(std::move(item));
    return skins;
}

// Not while one model makes way for another.
bool EquipmentViewController::CanDress() const {
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    // While the model is missing or still the last hero's, the refusal is silent, since it passes
    // by itself. Only a hero who isn't owned gets a message.
    if (!hero || hero->ID != ShownHero()) return false;
    if (Save().h_heroLevels.contains(ShownHero())) return true;
    ReferenceAssets::instance->DisplayFailureMessage("Msg_HeroLocked", /*isSuccess=*/false);
    return false;
}

void EquipmentViewController::SkinCellOnClickHandle(int partIndex) {
    // CanDress() comes last because it may show a message, which a click on the face or behind an
    // open chooser shouldn't bring up.
    if (partIndex == Slots::FACE || skinChooser || !CanDress()) return;
    const auto fill = [this, partIndex](ChangeEquipmentSkinViewController& view) {
        // Set before Init(), so the view is already known here while it fills itself; from then on
        // further clicks on the cells are ignored.
        skinChooser = &view;
        view.Init(partIndex);
    };
    OpenPopUp<ChangeEquipmentSkinViewController>("ChangeEquipmentSkinView", this, fill);
}

void EquipmentViewController::SetSkinID(int id, int partIndex, bool forcePart) {
    if (!CanDress()) return;
    // An id of 0 or less names no item and goes straight on to Looks::Choose(). For the others,
    // owning the kind is tested first, so the database is only asked for definitions that the
    // player has.
    if (id > 0 && !(Items::OwnsKind(id) && Looks::Suits(*PartyManager::instance->equipmentDatabase->data[id], ShownHero()))) return;
    Looks::Choose(ShownHero(), partIndex, id, forcePart);
    Refresh();
}

}  // namespace game
