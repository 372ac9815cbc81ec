#pragma once

#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

// The area on which a finger turns the title's hero, or taps him.
class RotateHeroUI : public Component, public PointerHandler {
public:
    float tapDistanceLimit = 20;  // units
    Event<> tapAction;

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerLeave(const Pointer&) override { ableToRotate = false; }
    bool TakesDrag(const Pointer&) const override { return true; }

    void OnUpdate() override;
    void OnDisable() override { ableToRotate = false; }
    void Describe(Fields& f) override;

private:
    bool ableToRotate = false;
    glm::vec2 lastPos{0};
};

}  // namespace game
