#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/views/input/Pointer.h"
#include "engine/views/widgets/Image.h"

namespace engine {

struct TextLayout;
struct TextStyle;

// A line that the player types. It has the focus from a tap on it until Enter, a tap elsewhere or the back key.
class TextField : public Image, public PointerHandler {
public:
    std::string text;         // may be written at any time; `changed` is told of typing only
    std::string placeholder;  // a term, shown while empty and without the focus
    std::string textStyle;    // of the theme; empty: "field"
    bool masked = false;      // shows dots
    bool digitsOnly = false;
    bool interactable = true;
    int limit = 0;                         // characters; 0: none
    std::function<bool(char32_t)> filter;  // false refuses a typed character; see CharacterKind
    Event<std::string> changed;            // at each typed or removed character
    Event<std::string> ended;              // the focus went
    Event<> entered;                       // by the Enter key: mostly presses the button that comes next

    bool HasFocus() const;
    void Focus();
    void EndFocus();
    void Type(const std::string& typed);  // as from the keyboard: at the cursor, filtered
    void Erase();                         // the character before the cursor, or all that is selected
    void EraseNext();                     // the one after it
    void MoveCursor(int characters);
    void SelectAll();  // the next typed text takes its place

    void OnPointerClick(const Pointer& pointer) override;
    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    std::string ReadOut() override { return text; }
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    struct Line {
        std::shared_ptr<TextLayout> layout;
        Box box;  // that it is seen in
        const TextStyle& letters;
        float left, cursor;  // where it begins, and the cursor stands
    };
    Line LaidOut();

    std::size_t cursor = std::string::npos;  // byte; past the end: at the end
    bool selected = false;                   // the whole text
    float scrolled = 0;                      // units of a long text that are hidden on the left
};

}  // namespace engine
