#include "game/events/raid/EquipmentDisplayRecordCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/roster/rules/Items.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(EquipmentDisplayRecordCell);

void EquipmentDisplayRecordCell::Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect) {
    equipment = eq;
    EquipmentIcon::Init(eq, equiping, isFusing, applyEffect);
    LevelText->text = "Lv." + ToText(eq->level + 1);
    if (PotentialIconImage) PotentialIconImage->object->SetActive(eq->DataTree()->potentialCount > 0);
    if (PotentialLockObj) PotentialLockObj->SetActive(!Items::Potential(*eq));
}

void EquipmentDisplayRecordCell::TapEvent() {
    ReferenceAssets::instance->DisplayNewEquipmentView(equipment, /*showNewLabel=*/false, /*myEquipment=*/false);
}

void EquipmentDisplayRecordCell::ApplyVisual(const Ref<Hero>& hero) { equipment->DataTree()->ShowSkin(hero); }

void EquipmentDisplayRecordCell::Describe(Fields& f) {
    EquipmentIcon::Describe(f);
    FIELDS(LevelText, PotentialIconImage, PotentialLockObj);
}

}  // namespace game
