#include "engine/views/widgets/Joystick.h"

#include "engine/Engine.h"
#include "engine/views/input/Input.h"

namespace engine {

namespace {
REGISTER(Joystick);
int activeOnes = 0;
}  // namespace

void Joystick::OnPointerDown(const Pointer& pointer) {
    held = true;
    middle = fixed ? rect->LocalBox().Centre() : rect->ToLocal(pointer.position);
    direction = glm::vec2(0);
    OnPointerDrag(pointer);
}

void Joystick::OnPointerDrag(const Pointer& pointer) {
    if (!held) return;
    const glm::vec2 way = rect->ToLocal(pointer.position) - middle;
    const float length = glm::length(way);
    direction = length > radius ? way / length : way / radius;
    if (length > radius && follows && !fixed) middle += way * (1 - radius / length);
}

void Joystick::OnPointerUp(const Pointer&) {
    held = false;
    direction = glm::vec2(0);
}

bool Joystick::IsAnyActive() { return activeOnes > 0; }
void Joystick::OnEnable() { ++activeOnes; }

void Joystick::OnDisable() {
    --activeOnes;
    held = false;
    direction = glm::vec2(0);
}

glm::vec2 Joystick::Direction() const {
    if (!IsActive()) return glm::vec2(0);
    return held ? direction : Input::Stick();
}

std::string Joystick::ReadOut() { return Value(Direction().x).ToText() + " " + Value(Direction().y).ToText(); }

void Joystick::Describe(Fields& f) {
    Widget::Describe(f);
    FIELDS(radius, fixed, follows);
}

}  // namespace engine
