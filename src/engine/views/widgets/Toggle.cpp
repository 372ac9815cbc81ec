#include "engine/views/widgets/Toggle.h"

#include "engine/Engine.h"

namespace engine {

namespace {
REGISTER(Toggle);
}

void Toggle::OnCreate() {
    Button::OnCreate();
    SetOnQuietly(on);
}

void Toggle::SetOnQuietly(bool value) {
    if (std::exchange(on, value) != value) switched = Time::real;
    if (mark) mark->SetActive(on);
    if (!on || !choice || !object->Parent()) return;
    for (const Ref<Object>& sibling : object->Parent()->Children())
        if (const Ref<Toggle> other = sibling->GetComponent<Toggle>(); other && other != this && other->choice && other->on)
            other->SetOn(false);
}

void Toggle::SetOn(bool value) {
    if (value == on) return;
    SetOnQuietly(value);
    changed.Invoke(on);
}

void Toggle::Clicked() {
    if (!choice || !on) SetOn(!on);
    Button::Clicked();
}

std::string Toggle::ReadOut() { return on ? "on" : "off"; }

void Toggle::Describe(Fields& f) {
    Button::Describe(f);
    FIELDS(on, choice, mark, changed);
}

}  // namespace engine
