#pragma once

#include <optional>
#include <set>

#include "engine/core/Event.h"
#include "engine/views/input/Pointer.h"
#include "engine/views/widgets/Image.h"

namespace engine {

class Text;
struct BoxLayer;

// An image that can be pressed. `style` names a kind of button of the theme, with its look when pressed.
class Button : public Image, public PointerHandler {
public:
    bool interactable = true;  // false: greyed, and takes no press
    Event<> click;

    // Its label: the one that `text` or `term` in content makes, else the first text below it.
    Ref<Text> Label() const;
    void SetText(const std::string& next);  // makes a label if there is none

    bool IsInteractable() const;  // also by the groups above it
    void Press();                 // as by a tap
    // One that began at that real time, and there if it is a finger's. False: too early (Deliberate), or the second click of a double
    // click on another button, which has opened or closed something.
    bool TakesPress(double begun, const std::optional<glm::vec2>& at = {}) const;

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerLeave(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;

    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    glm::vec2 ChildShift() const override;
    bool IsGreyed() const override { return !interactable; }
    std::string ReadOut() override;
    void OnCreate() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

    // Told of every click of any button.
    static inline Event<Ref<Button>> anyClick;

protected:
    virtual void Clicked();
    virtual const std::vector<BoxLayer>& Look() const;  // the layers for its present state
    float Depth() const;                                // how far it is down, 0 to 1

    Ref<Text> MakeLabel();
    void SetPressed(bool value);

    std::string text, term, textStyle;  // of the label that it makes
    bool pressed = false;               // and the finger still on it
    double pressChanged = -10;          // Time::real
    std::set<int> fingers;              // that went down on it since it was last pressed
};

}  // namespace engine
