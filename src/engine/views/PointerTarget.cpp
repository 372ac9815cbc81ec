#include "engine/views/PointerTarget.h"

#include "engine/Engine.h"
#include "engine/views/Rect.h"

namespace engine {

namespace {
const ComponentType& type = ComponentType::Register<PointerTarget>("PointerTarget");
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
    f("interactable", interactable);
    f("down", down);
    f("up", up);
    f("enter", enter);
    f("leave", leave);
    f("click", click);
    f("hold", hold);
    f("dragBegin", dragBegin);
    f("drag", drag);
    f("dragEnd", dragEnd);
}

} // namespace engine
