#include "game/roster/skins/EquipmentSkinCell.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/rules/Expressions.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/rules/Slots.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"

namespace game {

REGISTER(EquipmentSkinCell);

void EquipmentSkinCell::InitFromEquipmentView(int _partIndex, int dataTreeID) {
    partIndex = _partIndex;
    const int heroID = HeroViewController::instance->currID;
    EquipmentSkinInit(partIndex == Slots::FACE ? Expressions::FaceItem(heroID, dataTreeID) : Looks::ShownIn(heroID, partIndex));
    CellViewCanvasGroup->alpha = dataTree || dataTreeID == Looks::NOTHING ? 1 : 0;
}

void EquipmentSkinCell::InitFromPopUp(const std::shared_ptr<EquipmentDataTree>& _dataTree, bool isSelected, int _partIndex) {
    partIndex = _partIndex;
    EquipmentSkinInit(_dataTree);
    const bool isOwned = !dataTree || Items::OwnsKind(dataTree->ID);
    CellViewCanvasGroup->alpha = isOwned ? 1 : 0.5f;
    GetComponent<Button>()->interactable = isOwned;
    SelectedObj->SetActive(isSelected);
    object->name = "InitSkinCell_" + (dataTree ? ToText(dataTree->ID) : "");
}

void EquipmentSkinCell::EquipmentSkinInit(const std::shared_ptr<EquipmentDataTree>& data) {
    dataTree = data;
    ShowPart(Slots::PARTS.at(partIndex));
    EquipmentRarityImage->color = EquipmentViewController::instance->skinCellColor;
    EquipmentIconImage->picture = data ? data->Icon : DefaultSprite;
    TimeLimitObj->SetActive(data && Items::IsKindLent(data->ID));
}

void EquipmentSkinCell::CellOnClickHandle() {
    if (const auto chooser = GetComponentInParent<ChangeEquipmentSkinViewController>())
        chooser->SetSkinID(dataTree ? dataTree->ID : Looks::NOTHING);
    else EquipmentViewController::instance->SkinCellOnClickHandle(partIndex);
}

void EquipmentSkinCell::Describe(Fields& f) {
    EquipmentIcon::Describe(f);
    FIELDS(CellViewCanvasGroup, DefaultSprite, SelectedObj);
    CALLS(CellOnClickHandle);
}

}  // namespace game
