// What is done with one item: looking at it, levelling it, taking it apart.
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/cards/EquipmentDetailView.h"
#include "game/roster/dialogs/DismantleConfirmView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

static void RefuseItem(const char* term) { ReferenceAssets::instance->DisplayFailureMessage(term, /*isSuccess=*/false); }

void EquipmentViewController::SelectEquipment(const Ref<EquipmentCell>& selectedCell) {
    const std::shared_ptr<Equipment> item = selectedCell->equipment;
    if (currPageIndex == EQUIP_PAGE) GetDetailView(selectedCell);
    else if (currPageIndex == FUSE_PAGE) SynthesisSelectHandle(item);
    else if (currPageIndex == SKIN_PAGE)
        SetSkinID(item->dataTreeID, ChangeEquipmentSkinViewController::getPartIndex(item->DataTree()->Part), /*forcePart=*/false);
}

// The item is taken now: by the time the view is there, the cell may show another one.
void EquipmentViewController::GetDetailView(const Ref<EquipmentCell>& eqCell) {
    if (DetailView) return;
    if (!eqCell->equipment->DataTree()) return RefuseItem("Msg_LaterItem");  // another device of the player has a later version
    OpenPopUp<EquipmentDetailView>("ItemCardView", this, [this, eqCell, item = eqCell->equipment](EquipmentDetailView& view) {
        selectedEquipment = item;
        DetailView = &view;
        view.Init(item, Items::IsWornBy(*item, Save().h_leader), eqCell, /*isMyEquipment=*/true);
        DetailViewPostInit();
    });
}

void EquipmentViewController::DetailViewPostInit() {
    if (currPageIndex == FUSE_PAGE) {
        DetailView->UseButton->object->SetActive(false);
        DetailView->dismantleBtn->object->SetActive(false);
        DetailView->SetLockView->SetActive(false);
    }
    if (Items::IsMaterial(*selectedEquipment)) {
        DetailView->UnlockBtn->Parent()->SetActive(false);
        DetailView->UpgradePanel->SetActive(false);
        DetailView->UseButton->object->SetActive(false);
    }
}

void EquipmentViewController::Upgrade() {
    const std::shared_ptr<Equipment> item = selectedEquipment;
    if (!Items::IsOwned(item) || !Items::CanUpgrade(*item)) return RefuseItem("Msg_LoadingError");
    PlayerSaveDataManager::instance->UpdateCoin(item->UpgradeCost(), /*add=*/false);
    PlayerSaveDataManager::instance->UpdateEnhancementStone(item->UpgradeStone(), /*add=*/false);
    ++item->level;
    item->SetUpValue();
    SaveEntryChanged(Save().eq_equipments, item->ID);
    MissionManager::UpdateMissionStatus(Mission::MissionType::UpgradeEquipment, 0);

    AudioManager::Play("Upgrade");
    if (DetailView) DetailView->Refresh();
    Refresh();
    if (Items::IsWornBy(*item, Save().h_leader)) PartyManager::instance->InitEquipmentBuff();
}

// --- Losing it ---

void EquipmentViewController::DisplayDismantleConfirmView(const std::shared_ptr<Equipment>& eq) {
    OpenPopUp<DismantleConfirmView>("DismantleConfirmPopUp", this, [eq](DismantleConfirmView& view) { view.Init(eq); });
}

void EquipmentViewController::Dismantle(const std::shared_ptr<Equipment>& eq) {
    if (!Items::IsOwned(eq)) return RefuseItem("Msg_TargetEquipmentNotExist");
    if (Items::IsLent(*eq) || Items::IsLocked(*eq)) return;
    Deliberate::Expect("an item");
    PlayerSaveDataManager::instance->UpdateCoin(eq->GetDismantleCoin());
    PlayerSaveDataManager::instance->UpdateEnhancementStone(eq->GetDismantleStone());
    Save().mp_equipmentMP = CappedSum(Save().mp_equipmentMP, eq->GetDismantleMP());
    SaveChanged(Save().mp_equipmentMP);
    RemoveEquipment(eq);
    AudioManager::Play("GetReward");
    ShopViewController::instance->UpdateMPCountText();
}

void EquipmentViewController::RemoveEquipment(const std::shared_ptr<Equipment>& eq, int id) {
    if (id == -1) id = eq->ID;
    const bool wasWorn = Items::IsWornBy(*eq, Save().h_leader);
    Save().eq_equipments.erase(id);
    if (id > 0) {
        for (auto& [hero, worn] : Save().eq_hero_equippings) std::ranges::replace(worn, id, 0);
        SaveChanged(Save().eq_hero_equippings);
    }
    if (wasWorn) eq->ClearVisualEffect();
    if (!Items::OwnsKind(eq->dataTreeID)) {
        Looks::Forget(eq->dataTreeID);
        if (skinChooser) skinChooser->ClosePopUp();
    }
    SaveEntryChanged(Save().eq_equipments, id);

    if (wasWorn) PartyManager::instance->InitEquipmentBuff();
    if (DetailView && selectedEquipment == eq) DetailView->CloseView();
    Refresh();
}

}  // namespace game
