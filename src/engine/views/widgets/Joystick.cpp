#include "engine/views/widgets/Joystick.h"

#include "engine/Engine.h"
#include "engine/views/input/Input.h"

namespace engine {

namespace {
REGISTER(Joystick);
int activeOnes = 0;
}  // namespace

void Joystick::OnPointerDown(const Pointer& pointer) {
    if (finger) return;
    finger = pointer.finger;
    downFrame = Time::frame;
    middle = fixed ? rect->LocalBox().Centre() : rect->ToLocal(pointer.position);
    direction = glm::vec2(0);
    OnPointerDrag(pointer);
}

void Joystick::OnPointerDrag(const Pointer& pointer) {
    if (finger != pointer.finger) return;
    const glm::vec2 way = rect->ToLocal(pointer.position) - middle;
    const float length = glm::length(way);
    direction = length > radius ? way / length : way / radius;
    if (length > radius && follows && !fixed) middle += way * (1 - radius / length);
}

void Joystick::OnPointerUp(const Pointer& pointer) {
    if (finger != pointer.finger) return;
    finger.reset();
    upFrame = Time::frame;
    direction = glm::vec2(0);
}

bool Joystick::WentDown() const { return downFrame == Time::frame || (Input::StickDown() && !finger); }
bool Joystick::IsDown() const { return finger || downFrame == Time::frame || Input::Stick() != glm::vec2(0); }
bool Joystick::WentUp() const { return upFrame == Time::frame || (Input::StickUp() && !finger); }

bool Joystick::IsAnyActive() { return activeOnes > 0; }
void Joystick::OnEnable() { ++activeOnes; }

void Joystick::OnDisable() {
    --activeOnes;
    finger.reset();
    direction = glm::vec2(0);
}

glm::vec2 Joystick::Direction() const {
    if (!IsActive()) return glm::vec2(0);
    return finger ? direction : Input::Stick();
}

std::string Joystick::ReadOut() { return Value(Direction().x).ToText() + " " + Value(Direction().y).ToText(); }

void Joystick::Describe(Fields& f) {
    Widget::Describe(f);
    FIELDS(radius, fixed, follows);
}

}  // namespace engine
