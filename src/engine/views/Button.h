#pragma once

#include "engine/core/Event.h"
#include "engine/views/Image.h"
#include "engine/views/Pointer.h"

namespace engine {

class Text;

// An image that can be pressed. `style` names a kind of button of the theme, with its look when pressed or disabled.
class Button : public Image, public PointerHandler {
public:
    bool interactable = true;       // false: greyed, and takes no press
    Event<> click;

    // Its label: the first text below it. A `text` or `term` in content makes one; so does SetText.
    Ref<Text> Label() const;
    void SetText(const std::string& next);

    bool IsPressed() const { return pressed; }
    bool IsInteractable() const;    // also by the groups above it

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerEnter(const Pointer& pointer) override;
    void OnPointerLeave(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;

    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    std::string ReadOut() override;
    void OnCreate() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

    // Told of every click of any button, for the sound.
    static inline Event<Ref<Button>> anyClick;

protected:
    virtual void Clicked();

    Ref<Text> MakeLabel();

    std::string text, term, textStyle;      // of the label that it makes
    bool pressed = false;                   // and the finger still on it
    float depth = 0;                        // how far the press shows, 0 to 1
};

} // namespace engine
