#pragma once

#include <functional>

#include "game/Prelude.h"

namespace game {

// Tells when a finger comes upon it and when it leaves.
class LongPressButton : public Component {
public:
    std::function<void()> onPressEvent;
    std::function<void()> onReleaseEvent;

    void OnPointerDown() { if (onPressEvent) onPressEvent(); }
    void OnPointerEnter() { if (onPressEvent) onPressEvent(); }
    void OnPointerUp() { if (onReleaseEvent) onReleaseEvent(); }
    void OnPointerExit() { if (onReleaseEvent) onReleaseEvent(); }

    void Describe(Fields& f) override;
};

} // namespace game
