#include "engine/views/widgets/Slider.h"

#include "engine/Engine.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
REGISTER(Slider);
}

void Slider::SetValueQuietly(float next) {
    value = std::clamp(next, std::min(low, high), std::max(low, high));
    if (whole) value = std::nearbyint(value);
}

void Slider::SetValue(float next) {
    const float before = value;
    SetValueQuietly(next);
    if (value != before) changed.Invoke(value);
}

void Slider::Follow(const Pointer& pointer) {
    if (!interactable) return;
    // The knob's middle goes from half its width inside one end to the other.
    const Box box = rect->LocalBox();
    const float knob = box.Size().y, length = std::max(box.Size().x - knob, 1.f);
    SetValue(low + (high - low) * std::clamp((rect->ToLocal(pointer.position).x - box.min.x - knob / 2) / length, 0.f, 1.f));
}

void Slider::OnPointerDown(const Pointer& pointer) { Follow(pointer); }
void Slider::OnPointerDrag(const Pointer& pointer) { Follow(pointer); }

glm::vec2 Slider::NaturalSize(float) {
    const BoxStyle& box = Theme::BoxOf(style.empty() ? "slider" : style);
    return {box.width, box.height};
}

std::string Slider::ReadOut() { return engine::Value(value).ToText(); }

void Slider::Describe(Fields& f) {
    FIELDS(value);
    Widget::Describe(f);
    FIELDS(low, high, whole, interactable, style, changed);
}

}  // namespace engine
