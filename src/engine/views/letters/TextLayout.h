#pragma once

#include <memory>
#include <string>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/views/letters/Fonts.h"
#include "engine/views/painting/Box.h"

namespace engine {

class Picture;

// What a text is laid out from.
struct TextRequest {
    std::string text;
    std::string font;
    float size = 40;          // units
    float lineHeight = 1.2f;  // of the size
    float width = -1;         // units; negative: as long as the lines are
    float height = -1;        // for `shrinkTo` and the vertical place
    float shrinkTo = 0;
    int align = 1, vertical = 1;  // 0, 1, 2: left or top, middle, right or bottom
    bool rich = true, wrap = true, upperCase = false;
};

// Where the glyphs of a text are, in units from the upper left corner of its rectangle; y goes down.
struct TextLayout {
    struct Glyph {
        std::shared_ptr<Font> font;
        unsigned number;
        float size;
        glm::vec2 at;     // on the baseline
        glm::vec4 color;  // without alpha: the text's own
        bool thick, slanted;
        int line;
    };
    struct Sprite {
        std::shared_ptr<Picture> picture;
        glm::vec2 upperLeft, size;
    };
    struct Line {
        float top, height, baseline, left, width;
        std::size_t firstCharacter, endCharacter;  // of `plain`
    };

    std::vector<Glyph> glyphs;
    std::vector<Sprite> sprites;
    std::vector<Line> lines;
    float start = 0;          // where the first character of `plain` begins, for a cursor
    std::vector<float> ends;  // and where each one ends
    std::u32string plain;     // without tags
    glm::vec2 size{0};        // of all lines
    float scale = 1;          // what it shrank to
    bool breaksWord = false;  // which is too long for a line

    static std::shared_ptr<TextLayout> Make(const TextRequest& request);
};

}  // namespace engine
