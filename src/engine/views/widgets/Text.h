#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/views/widgets/Widget.h"

namespace engine {

struct TextLayout;

// A text of one or several lines. `text` may be written at any time.
//
// Understood within it: <b>, <i>, <size=40>, <size=150%>, <color=#RRGGBB>, <color=gold> (a colour of the theme), their
// ends, <br>, and <sprite=KEY>, which shows a picture as high as the line.
class Text : public Widget {
public:
    enum class Align { Left, Centre, Right };
    enum class Vertical { Top, Middle, Bottom };

    std::string text;   // what is shown
    std::string style;  // of the theme: font, size, colour, outline; empty: "body"
    float size = 0;     // units from line to line at 100 %; 0: the style's
    Align align = Align::Centre;
    Vertical vertical = Vertical::Middle;
    bool rich = true;                    // false for what players typed: tags are shown as they are
    bool wrap = true;                    // false: one line, whatever its length
    float shrinkTo = 0;                  // smallest size that it shrinks to so that it fits; 0: doesn't shrink
    float outline = -1;                  // units; -1: the style's
    glm::vec4 outlineColor{0, 0, 0, 0};  // without alpha: the style's
    glm::vec4 lowerColor{0, 0, 0, 0};    // without alpha: the style's; else the colour at the lower edge of a line

    // Shows the translation of a term, with {0}, {1}, … replaced, in every language that the player switches to, until
    // `text` is written. A missing translation shows the term.
    void SetTerm(std::string term, std::vector<std::string> arguments = {});

    // As laid out now: without tags, with the lines' breaks.
    std::string Plain();
    int LineCount();

    glm::vec2 NaturalSize(float width) override;
    void Paint(Brush& brush) override;
    std::string ReadOut() override { return Plain(); }
    void OnCreate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    friend class Layout;
    void Translate();
    std::string Translation() const;
    const TextLayout& LaidOut(float width, float height);  // AUTO: any
    bool Changed();                                        // since it was last asked, in `text` or `size`

    std::string term;
    std::vector<std::string> arguments;
    std::string translated;  // what the term gave; `text` still equal to it follows the language
    std::string seenText;
    float seenSize = 0;
    // What a layout was made from; it holds as long as all this is the same.
    struct Made {
        std::string text, style;
        float size = 0, width = 0, height = 0, shrinkTo = 0;
        Align align{};
        Vertical vertical{};
        bool rich = true, wrap = true;
        int theme = -1;
    };
    bool IsAsMade(const Made& made, float width, float height) const;
    struct Known {
        Made made;
        std::shared_ptr<TextLayout> layout;
    };
    std::array<Known, 2> known;  // as measured, as shown
};

}  // namespace engine
