#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/views/input/Pointer.h"

namespace engine {

// Pointer events of an object's rectangle, for content and for listeners; see PointerHandler for their meaning.
// It is solid: fingers don't reach what lies behind its rectangle.
class PointerTarget : public Component, public PointerHandler {
public:
    Event<Pointer> down;
    Event<Pointer> up;
    Event<Pointer> enter;
    Event<Pointer> leave;
    Event<Pointer> click;
    Event<Pointer> hold;
    Event<Pointer> dragBegin;
    Event<Pointer> drag;
    Event<Pointer> dragEnd;
    bool interactable = true;  // false: still covers what is behind

    bool IsDown() const { return isDown; }

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerEnter(const Pointer& pointer) override;
    void OnPointerLeave(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnPointerHold(const Pointer& pointer) override;
    void OnPointerDragBegin(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerDragEnd(const Pointer& pointer) override;
    bool TakesDrag(const Pointer& pointer) const override;
    void OnCreate() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    bool isDown = false;
};

}  // namespace engine
