#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/records/OrderedMap.h"
#include "engine/records/Value.h"

namespace engine {

// How a text looks.
struct TextStyle {
    std::string font;  // of the theme's fonts
    float size = 40;   // units
    glm::vec4 color{1};
    glm::vec4 lowerColor{0};  // without alpha: no gradient
    float outline = 0;
    glm::vec4 outlineColor{0, 0, 0, 1};
    glm::vec2 shadow{0};  // offset of a shadow in the outline's colour
    bool upperCase = false;
    float lineHeight = 1.2f;  // of the size

    void Describe(Fields& f);
};

// How a panel, button, badge or bar looks: layers from the back to the front.
struct BoxLayer {
    glm::vec4 color{1}, lowerColor{0};  // from the upper to the lower edge; all 0: one colour
    float radius = 0;                   // units; a large one makes round ends
    glm::vec4 inset{0};                 // left, top, right, bottom; negative ones go beyond the rectangle
    float border = 0;                   // units; > 0: only a line of that width
    float blur = 0;                     // a soft edge of that width, for shadows and glows
    float top = 0, bottom = 0;          // units; > 0: only a strip of that height at the upper or lower edge
    bool still = false;                 // stays where it is when a button goes down

    void Describe(Fields& f);
};
struct BoxStyle {
    std::vector<BoxLayer> layers;
    std::vector<BoxLayer> filled;       // of a bar: drawn over the part that is full
    std::vector<BoxLayer> pressed, on;  // instead of `layers`; empty: as those
    float press = 0;                    // units that a button goes down under the finger
    float lift = 0;                     // units that what is on a toggle goes up while it is on
    std::string text;                   // style of a label on it
    glm::vec4 padding{0};               // around a label: left, top, right, bottom
    float height = 0, width = 0;        // natural size

    void Describe(Fields& f);
};

// The look of all screens: content/theme.json.
struct Theme {
    static const Theme& Current();
    static void Load(const Value& written);  // replaces it
    static inline int version = 0;           // rises with each load

    // A name of the theme, or "#RRGGBB" or "#RRGGBBAA"; an unknown one is logged once and is magenta.
    static glm::vec4 Color(std::string_view name);
    static const TextStyle& TextOf(std::string_view name);  // empty: "body"
    static const BoxStyle& BoxOf(std::string_view name);    // empty: nothing is drawn

    OrderedMap<std::string, std::string> colors;
    // File names by family; the first that has a character draws it. "NAME bold" is its bold font, "fallback" follows all.
    OrderedMap<std::string, std::vector<std::string>> fonts;
    OrderedMap<std::string, OrderedMap<std::string, std::string>> standIns;  // by family: characters drawn as another one
    OrderedMap<std::string, TextStyle> texts;
    OrderedMap<std::string, BoxStyle> boxes;

    void Describe(Fields& f);
};

}  // namespace engine
