#include "game/roster/cards/EquipmentIcon.h"

#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/cards/CardColours.h"

namespace game {

REGISTER(EquipmentIcon);

void EquipmentIcon::Init(int dataTreeID, int rareInt) {
    const std::shared_ptr<EquipmentDataTree>& definition = PartyManager::instance->equipmentDatabase->data[dataTreeID];
    EquipmentIconImage->picture = definition ? definition->Icon : nullptr;
    EquipmentRarityImage->color = ItemColour(rareInt);
    EquipmentTypeBGImage->object->SetActive(definition != nullptr);
    if (definition) ShowPart(definition->Part);
}

void EquipmentIcon::Init(const std::shared_ptr<Equipment>& eq, bool, bool, bool) {
    Init(eq ? eq->dataTreeID : -1, eq ? static_cast<int>(eq->rare) : 0);
}

void EquipmentIcon::ShowPart(Equipment::Part part) {
    EquipmentTypeImage->picture = EntryOr(ReferenceAssets::instance->EquipmentTypeSprites, part);
    EquipmentTypeBGImage->color = EntryOr(ReferenceAssets::instance->EquipmentTypeColors, part);
}

// --- The finger ---

void EquipmentIcon::OnPointerDown(const Pointer&) {
    ForgetPress();
    isPressed = true;
    pressTimer = StartRoutine(PointerDownCounter());
}

Routine EquipmentIcon::PointerDownCounter() {
    co_await Seconds(LONG_PRESS_TIME);
    isPressed = false;
    LongPressEvent();
}

void EquipmentIcon::OnPointerUp(const Pointer& pointer) {
    StopRoutine(pressTimer);
    if (pointer.dragging) isPressed = false;
}

void EquipmentIcon::Tap() {
    if (std::exchange(isPressed, false)) TapEvent();
}

void EquipmentIcon::ForgetPress() {
    isPressed = false;
    StopRoutine(pressTimer);
}

void EquipmentIcon::OnDisable() { ForgetPress(); }

void EquipmentIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(EquipmentIconImage, EquipmentRarityImage, EquipmentTypeImage, EquipmentTypeBGImage, TimeLimitObj, LockObj);
    CALLS(Tap);
}

}  // namespace game
