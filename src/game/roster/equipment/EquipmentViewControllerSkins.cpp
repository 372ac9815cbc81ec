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

void EquipmentViewController::DressShownHero(int heroID) {
    shownHeroID = heroID;
    const bool isOwned = Save().h_heroLevels.contains(heroID);
    if (isOwned) Looks::MakeSetting(heroID);
    CamButton->SetActive(isOwned);
    PoseCellsInit();
    Refresh();

    // On this page items don't put themselves on.
    if (currPageIndex != SKIN_PAGE) return;
    for (int slot = 0; slot < Slots::WORN; ++slot)
        if (const std::shared_ptr<Equipment> item = Slots::ItemIn(heroID, slot)) item->ApplyEffect(PartyManager::instance->SpawnedHero);
}

// The stats of a hero who came in on this page lack the powers of his items.
void EquipmentViewController::LeaveSkinPage() {
    EscapeFaceCamera();
    if (isReady && PartyManager::instance->SpawnedHero) PartyManager::instance->InitEquipmentBuff();
}

void EquipmentViewController::SkinCellsInit() {
    for (int slot = 0; slot < Slots::COUNT; ++slot)
        equipmentSkinCells.at(slot)->InitFromEquipmentView(slot, Save().SkinAt(shownHeroID, slot));
}

// One item for each look that the hero may take and doesn't show.
ItemList EquipmentViewController::ListedSkins(ItemList sorted) const {
    std::set<int> taken;
    for (int slot = 0; slot < Slots::COUNT; ++slot)
        if (const auto shown = Looks::ShownIn(shownHeroID, slot)) taken.insert(shown->ID);
    ItemList skins;
    for (std::shared_ptr<Equipment>& item : sorted)
        if (Looks::Suits(*item->DataTree(), shownHeroID) && taken.insert(item->dataTreeID).second) skins.push_back(std::move(item));
    return skins;
}

// Not while one model makes way for another.
bool EquipmentViewController::CanDress() const {
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    if (!hero || hero->ID != shownHeroID) return false;
    if (Save().h_heroLevels.contains(shownHeroID)) return true;
    ReferenceAssets::instance->DisplayFailureMessage("Msg_HeroLocked", /*isSuccess=*/false);
    return false;
}

void EquipmentViewController::SkinCellOnClickHandle(int partIndex) {
    if (partIndex == Slots::FACE || skinChooser || !CanDress()) return;
    OpenPopUp<ChangeEquipmentSkinViewController>("ChangeEquipmentSkinView", this,
                                                 [this, partIndex](ChangeEquipmentSkinViewController& view) {
                                                     skinChooser = &view;
                                                     view.Init(partIndex);
                                                 });
}

void EquipmentViewController::SetSkinID(int id, int partIndex, bool forcePart) {
    if (!CanDress()) return;
    if (id > 0 && !(Items::OwnsKind(id) && Looks::Suits(*PartyManager::instance->equipmentDatabase->data[id], shownHeroID))) return;
    Looks::Choose(shownHeroID, partIndex, id, forcePart);
    Refresh();
}

}  // namespace game
