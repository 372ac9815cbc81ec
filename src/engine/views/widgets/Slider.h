#pragma once

#include "engine/core/Event.h"
#include "engine/views/input/Pointer.h"
#include "engine/views/widgets/Widget.h"

namespace engine {

// A value that is set by dragging along it.
class Slider : public Widget, public PointerHandler {
public:
    float low = 0, high = 1;
    bool whole = false;  // only whole numbers
    bool interactable = true;
    std::string style;  // a bar of the theme; empty: "slider"
    Event<float> changed;

    float Value() const { return value; }
    void SetValue(float next);  // tells `changed` if it is new
    void SetValueQuietly(float next);

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    bool TakesDrag(const Pointer&) const override { return true; }

    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    std::string ReadOut() override;
    void Describe(Fields& f) override;

private:
    void Follow(const Pointer& pointer);
    float value = 0;
};

}  // namespace engine
