#include "engine/views/input/PointerTarget.h"

#include "engine/Engine.h"
#include "engine/views/layout/Rect.h"

namespace engine {

namespace {
REGISTER(PointerTarget);
}

void PointerTarget::OnCreate() {
    if (!object->GetComponent<Rect>()) object->AddComponent<Rect>();
}

void PointerTarget::OnPointerDown(const Pointer& pointer) {
    isDown = interactable;
    if (interactable) down.Invoke(pointer);
}

void PointerTarget::OnPointerUp(const Pointer& pointer) {
    if (std::exchange(isDown, false)) up.Invoke(pointer);
}

void PointerTarget::OnPointerEnter(const Pointer& pointer) {
    if (interactable) enter.Invoke(pointer);
}

void PointerTarget::OnPointerLeave(const Pointer& pointer) {
    if (interactable) leave.Invoke(pointer);
}

void PointerTarget::OnPointerClick(const Pointer& pointer) {
    if (interactable) click.Invoke(pointer);
}

void PointerTarget::OnPointerHold(const Pointer& pointer) {
    if (interactable) hold.Invoke(pointer);
}

void PointerTarget::OnPointerDragBegin(const Pointer& pointer) {
    if (interactable) dragBegin.Invoke(pointer);
}

void PointerTarget::OnPointerDrag(const Pointer& pointer) {
    if (interactable) drag.Invoke(pointer);
}

void PointerTarget::OnPointerDragEnd(const Pointer& pointer) {
    if (interactable) dragEnd.Invoke(pointer);
}

bool PointerTarget::TakesDrag(const Pointer&) const { return interactable && !(dragBegin.Empty() && drag.Empty() && dragEnd.Empty()); }

void PointerTarget::OnDisable() { isDown = false; }

void PointerTarget::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(interactable, down, up, enter, leave, click, hold, dragBegin, drag, dragEnd);
}

}  // namespace engine
