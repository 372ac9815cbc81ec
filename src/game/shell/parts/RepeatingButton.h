#pragma once

#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

// Repeats while it is held down. The button's own click still comes on release.
class RepeatingButton : public Component, public PointerHandler {
public:
    float startHoldTime = 2;    // seconds before the first repeat
    float holdTime = 0.2f;      // seconds between two repeats
    Ref<Button> RelatedButton;  // none: the one beside it
    Event<> OnTick;

    void OnPointerDown(const Pointer&) override;
    void OnPointerLeave(const Pointer&) override;

    void Describe(Fields& f) override;

private:
    Routine Hold();
    bool IsUsable();  // a greyed button takes no press

    bool isHoldingDown = false;
    Routine holding;
};

}  // namespace game
