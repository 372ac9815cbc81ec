#pragma once

#include "engine/views/widgets/Button.h"

namespace engine {

// A button that is on or off. With a `choice`, it is one of several on the same object's children of which one is on.
class Toggle : public Button {
public:
    Event<bool> changed;
    bool choice = false;  // switches its sibling toggles off, and isn't switched off by a tap
    Ref<Object> mark;     // shown while on; a child named "mark"

    bool IsOn() const { return on; }
    void SetOn(bool value);  // tells `changed` if it is new
    void SetOnQuietly(bool value);

    void Paint(Brush& brush) override;
    glm::vec2 ChildShift() const override;
    std::string ReadOut() override;
    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void Clicked() override;
    const std::vector<BoxLayer>& Look() const override;

private:
    bool on = false;
    double switched = -10;  // Time::real
};

}  // namespace engine
