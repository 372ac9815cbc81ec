// What the hero wears.
#include "engine/motion/Tween.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/rules/Slots.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

void EquipmentViewController::ShowSlots() {
    // Only the worn slots have a cell here; the slots from Slots::WORN on are for looks alone.
    for (int slot = 0; slot < Slots::WORN; ++slot) {
        const Ref<EquipmentCell> cell = EquipingTrans.at(slot);
        cell->Init(Slots::ItemIn(ShownHero(), slot), /*equiping=*/true, /*isFusing=*/false, /*applyEffect=*/false);
        // The cells are filled on the Skin page, too, but kept out of sight there.
        if (currPageIndex == SKIN_PAGE) cell->object->SetActive(false);
    }
}

// PartyManager::InitEquipmentBuff() puts the items on the model, which may still be on its way.
void EquipmentViewController::ReEquipAll(int, int newHero) {
    // HeroViewController::ShowDetailView() calls this for another hero or a new leader, which can
    // happen before this screen is set up.
    if (!isInited) return;
    const bool isOwned = Save().h_heroLevels.contains(newHero);
    if (isOwned) FirebaseLoginManager::instance->CatchUp([=] { Looks::MakeSetting(newHero); });
    CamButton->SetActive(isOwned);
    PoseCellsInit();
    Refresh();
}

// An item that the leader wears answers with the place where it really is; one that he doesn't
// wear, with the slot of its part. So an item found third in the worn list gives 2, whatever its
// part says. Parts without a worn slot give Slots::NONE.
int EquipmentViewController::PartIndex(const Equipment& eq) {
    const PlayerSaveData::Equippings worn = Save().TryGetEquippings(Save().h_leader);
    if (const auto found = std::ranges::find(worn, eq.ID); found != worn.end()) return static_cast<int>(found - worn.begin());
    const int slot = Slots::Of(eq.DataTree()->Part);
    return slot < Slots::WORN ? slot : Slots::NONE;
}

// Only the leader can be dressed, so another hero on show refuses everything. An item that he
// wears always passes this second test, because it must be possible to take it off.
bool EquipmentViewController::CanUse(const Equipment& eq) {
    if (ShownHero() != Save().h_leader || PartIndex(eq) == Slots::NONE) return false;
    if (Items::IsWornBy(eq, Save().h_leader) || eq.EquipOneChecking()) return true;
    // An item that fails EquipOneChecking() may still take the place of one with the same
    // definition: the old one leaves as the new one comes, so he never wears more of them than
    // before.
    const std::shared_ptr<Equipment> replaced = Slots::ItemIn(Save().h_leader, PartIndex(eq));  // the one that is allowed
    return replaced && replaced->dataTreeID == eq.dataTreeID;
}

void EquipmentViewController::CheckToEquip() {
    // The order matters: ownership is tested before the selected item is dereferenced. A click
    // during a flight is dropped, not kept for later.
    if (isAnimating || !Items::IsOwned(selectedEquipment) || !CanUse(*selectedEquipment)) return;
    // An item that is already worn is taken off, which is written as 0 in its slot.
    Equip(Items::IsWornBy(*selectedEquipment, Save().h_leader) ? 0 : selectedEquipment->ID, PartIndex(*selectedEquipment));
}

// The save changes at once; then the old item flies to the list, and the new one comes from there.
void EquipmentViewController::Equip(int toEquip, int partIndex) {
    // Must be read before the save changes, since the same call further down gives the new item.
    const std::shared_ptr<Equipment> old = Slots::ItemIn(Save().h_leader, partIndex);
    if (old) old->ClearVisualEffect();
    Save().SetCurrEquipping(partIndex, toEquip);
    SaveChanged(Save().eq_hero_equippings);

    const Ref<EquipmentCell> cell = EquipingTrans.at(partIndex);
    const glm::vec3 list = UnequipTargetPosition->Position();
    Sequence flight(this);
    // An extended bar is folded first, and the flight waits half a second for it.
    if (equipmentBarExtended) {
        MoveEquipmentBar(false);
        flight.Interval(0.5f);
    }
    if (old) flight.Append(Tween::Move(cell->object, list, 0.25f)).Join(Tween::Fade(cell->canvasGroup, 0, 0.25f));
    // When the slot has just been emptied there is nothing to bring in, and the flight ends with
    // the old item's way out.
    if (const std::shared_ptr<Equipment> item = Slots::ItemIn(Save().h_leader, partIndex)) {
        // The one cell serves both items, so it may take on the new one only when the old one has
        // faded. That is why this runs as a step of the flight, with copies of all it needs, as
        // Equip() has returned by then.
        flight.Call([cell, item, list] {
            cell->Init(item, /*equiping=*/true, /*isFusing=*/false, /*applyEffect=*/true);
            cell->object->SetPosition(list);
            cell->canvasGroup->alpha = 0;
        });
        flight.Append(Tween::Fade(cell->canvasGroup, 1, 0.25f)).Join(Tween::MoveAnchored(cell->object, glm::vec2(0), 0.4f));
    }
    // CheckToEquip() refuses while this is set, so no second flight can start on the same cell.
    isAnimating = true;
    // The hold is taken here, as the callback is made, and not when it runs: the UI is held for
    // the whole flight.
    flight.Then([this, cell, hold = ReferenceAssets::instance->HoldUI(this)] {
        hold->Release();
        isAnimating = false;
        // The old item's flight leaves the cell at the list. If no new item brought it back, this
        // puts the empty cell in its place again.
        cell->GetComponent<Rect>()->SetPosition(glm::vec2(0));
        Refresh();
        PartyManager::instance->InitEquipmentBuff();
    });
}

}  // namespace game
