#include "game/roster/cards/EquipmentCell.h"

#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Items.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(EquipmentCell);

void EquipmentCell::Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect) {
    if (eq != equipment) ForgetPress();  // a finger that went down on one item never acts on another
    equipment = eq;
    dataTree = eq ? eq->DataTree() : nullptr;
    object->SetActive(eq != nullptr);
    if (!eq) return SetIsEquiping(false);

    canvasGroup->alpha = 1;
    isEquiping = equiping;
    eq->Init(equiping && applyEffect && !isFusing);
    EquipmentIcon::Init(eq, equiping, isFusing, applyEffect);
    isTimeLimited = Items::IsLent(*eq);
    TimeLimitObj->SetActive(isTimeLimited);
    SetFuseMarks(/*isVeiled=*/false, /*isTicked=*/false, /*isHinted=*/false);
    Refresh(isFusing);
}

void EquipmentCell::Refresh(bool synthesisRefresh) {
    if (!equipment) return;
    const std::shared_ptr<Equipment> stored = Save().eq_equipments.Get(equipment->ID);
    if (!stored) return Log::Info("EquipmentCell Refresh unowned equipment id " + ToText(equipment->ID));
    equipment = stored;

    LevelText->text = "Lv." + ToText(equipment->level + 1);
    EquipmentRarityImage->color = ItemColour(equipment->rare);
    SetIsEquiping(isEquiping);
    if (LockObj) LockObj->SetActive(isLocked());
    if (synthesisRefresh) SynthesisRefresh();
    PotentialIconImage->object->SetActive(Items::HasPotentials(*equipment));
    if (PotentialLockObj) PotentialLockObj->SetActive(!Items::Potential(*equipment));
}

void EquipmentCell::SetIsEquiping(bool equiping) {
    isEquiping = equiping;
    const bool could = std::exchange(canUplevel, equiping && equipment && Items::CanUpgrade(*equipment));
    UplevelObj->SetActive(canUplevel);
    if (canUplevel != could) EquipmentViewController::instance->CheckUpgradable();
}

bool EquipmentCell::isLocked() const { return equipment && Items::IsLocked(*equipment); }

void EquipmentCell::SynthesisRefresh() {
    const FuseChoice& choice = EquipmentViewController::instance->fuseChoice;
    const bool isHinted = !choice.main && Items::IsWorthFusing(*equipment, EquipmentViewController::instance->typeWeaponCount);
    SetFuseMarks(!choice.Allows(*equipment), choice.Holds(equipment->ID), isHinted);
}

void EquipmentCell::SetFuseMarks(bool isVeiled, bool isTicked, bool isHinted) {
    SynthesisLock->SetActive(isVeiled);
    button->interactable = !isVeiled;
    SynthesisSelected->SetActive(isTicked);
    SynthesisNoti->SetActive(isHinted);
}

void EquipmentCell::ConvertCell(bool skinCell) {
    if (!equipment) return;
    EquipmentRarityImage->color = skinCell ? EquipmentViewController::instance->skinCellColor : ItemColour(equipment->rare);
    LevelText->object->SetActive(!skinCell);
    if (!skinCell) return;
    UplevelObj->SetActive(false);
    PotentialIconImage->object->SetActive(false);
}

// --- The finger. One that went down before the input was held may come up while it is. ---

void EquipmentCell::TapEvent() {
    if (!ReferenceAssets::instance->UIBlock->ActiveSelf()) TapEvents.Invoke();
}

void EquipmentCell::LongPressEvent() {
    if (ReferenceAssets::instance->UIBlock->ActiveSelf()) return;
    AudioManager::Play("ButtonPress");
    PressEvents.Invoke();
}

void EquipmentCell::OnClickHandle() {
    if (!equipment || SynthesisLock->ActiveSelf()) return;
    const Ref<EquipmentViewController> screen = EquipmentViewController::instance;
    screen->EscapeFaceCamera();
    if (isPreviousFuseButton) screen->ToggleSynthesisRecordFilter();
    else screen->SelectEquipment(this);
}

void EquipmentCell::ShowEquipmentDetailView() {
    const Ref<EquipmentViewController> screen = EquipmentViewController::instance;
    if (equipment && screen->currPageIndex != EquipmentViewController::SKIN_PAGE) screen->GetDetailView(this);
}

void EquipmentCell::OnCreate() {
    button = GetComponent<Button>();
    canvasGroup = GetComponent<Group>();
}

void EquipmentCell::Describe(Fields& f) {
    EquipmentIcon::Describe(f);
    FIELDS(LevelText, UplevelObj, SynthesisNoti, SynthesisLock, SynthesisSelected, PotentialIconImage, PotentialLockObj,
           isPreviousFuseButton, TapEvents, PressEvents);
    CALLS(OnClickHandle, ShowEquipmentDetailView);
}

}  // namespace game
