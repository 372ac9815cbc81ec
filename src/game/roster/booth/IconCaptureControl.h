#pragma once

#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

// The square that the player drags over what is to be his avatar. It keeps clear of the bars and buttons.
class IconCaptureControl : public Component, public PointerHandler {
public:
    static constexpr float HALF_SIDE = 256;  // units

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    bool TakesDrag(const Pointer&) const override { return true; }

    void OnStart() override;

private:
    glm::vec2 positionDiff{0};  // from its centre to the finger
};

}  // namespace game
