#pragma once

#include <functional>

#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

// Tells when a finger comes upon it and when it leaves.
class LongPressButton : public Component, public PointerHandler {
public:
    std::function<void()> onPressEvent;
    std::function<void()> onReleaseEvent;

    // Lets a cell that has such a button give way under the finger.
    static void Animate(const Ref<Object>& cell);

    void OnPointerDown(const Pointer&) override {
        if (onPressEvent) onPressEvent();
    }
    void OnPointerEnter(const Pointer&) override {
        if (onPressEvent) onPressEvent();
    }
    void OnPointerUp(const Pointer&) override {
        if (onReleaseEvent) onReleaseEvent();
    }
    void OnPointerLeave(const Pointer&) override {
        if (onReleaseEvent) onReleaseEvent();
    }
};

}  // namespace game
