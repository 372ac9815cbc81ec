#pragma once

#include "game/Prelude.h"

namespace engine {
class Button;
}

namespace game {

// Repeats while it is held down. The button's own click still comes on release.
class RepeatingButton : public Component {
public:
    float startHoldTime = 2;            // seconds before the first repeat
    float holdTime = 0.2f;              // seconds between two repeats
    Ref<Button> RelatedButton;          // none: the one beside it
    Event<> OnTick;

    void OnPointerDown();
    void OnPointerUp();

    void Describe(Fields& f) override;

private:
    Routine Hold();
    bool IsUsable();

    bool isHoldingDown = false;
    Routine holding;
};

} // namespace game
