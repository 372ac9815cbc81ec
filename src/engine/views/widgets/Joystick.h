#pragma once

#include "engine/views/input/Pointer.h"
#include "engine/views/widgets/Widget.h"

namespace engine {

// A stick on the screen: it appears where a finger goes down in its rectangle, and follows that one alone until it goes up.
// Keys and a gamepad move it, too.
class Joystick : public Widget, public PointerHandler {
public:
    float radius = 130;   // units from its middle to a full deflection
    bool fixed = false;   // stays in the middle of its rectangle, and is always seen
    bool follows = true;  // comes along when the finger goes further than the radius

    float Horizontal() const { return Direction().x; }
    float Vertical() const { return Direction().y; }
    glm::vec2 Direction() const;  // length up to 1

    // Its finger, or the keys; in this frame. After a short tap all three are true.
    bool WentDown() const;
    bool IsDown() const;
    bool WentUp() const;

    static bool IsAnyActive();

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    bool TakesDrag(const Pointer&) const override { return true; }

    void Paint(Brush& brush) override;
    std::string ReadOut() override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    glm::vec2 middle{0}, direction{0};
    std::optional<int> finger;  // that holds it
    std::int64_t downFrame = -1, upFrame = -1;
};

}  // namespace engine
