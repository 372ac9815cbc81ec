#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/rules/Slots.h"
#include "game/roster/skins/EquipmentSkinCell.h"

namespace game {

REGISTER(ChangeEquipmentSkinViewController);

int ChangeEquipmentSkinViewController::getPartIndex(Equipment::Part part) { return std::max(Slots::Of(part), 0); }

void ChangeEquipmentSkinViewController::Init(int _partIndex) {
    Init();
    partIndex = _partIndex;
    const int heroID = HeroViewController::instance->currID, current = Save().SkinAt(heroID, partIndex);
    const Ref<EquipmentSkinCell> none = CellContainer->Child("NoLook")->GetComponent<EquipmentSkinCell>();
    auto looks = PartyManager::instance->GetHeroSkinList(Slots::PARTS.at(partIndex));
    std::ranges::stable_partition(looks, [](const auto& look) { return Items::OwnsKind(look->ID); });
    for (const std::shared_ptr<EquipmentDataTree>& look : looks)
        if (Looks::Suits(*look, heroID))
            Instantiate(none, CellContainer)->InitFromPopUp(look, /*isSelected=*/current == look->ID, partIndex);
    none->InitFromPopUp(nullptr, /*isSelected=*/current == Looks::NOTHING, partIndex);
    NoLooksText->SetActive(CellContainer->ChildCount() == 1);
}

void ChangeEquipmentSkinViewController::SetSkinID(int id) {
    EquipmentViewController::instance->SetSkinID(id, partIndex, /*forcePart=*/true);
    ClosePopUp();
}

void ChangeEquipmentSkinViewController::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(CellContainer, NoLooksText);
}

}  // namespace game
