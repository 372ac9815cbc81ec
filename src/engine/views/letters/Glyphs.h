#pragma once

#include <cstdint>

#include <glm/vec2.hpp>

#include "engine/drawing/Gl.h"
#include "engine/views/letters/Fonts.h"

namespace engine {

// Pictures of glyphs in one texture, one for each look. Wants an open context.
class Glyphs {
public:
    struct Look {
        float pixels = 20;  // size of the font
        float outline = 0;  // pixels around the glyph
        int step = 0;       // quarters of a pixel to the right
        bool thick = false, slanted = false;
    };
    struct Entry {
        glm::ivec2 place{0}, size{0};  // in the texture; size 0: nothing to draw
        glm::ivec2 offset{0};          // from the pen to its left and upper edge, y upwards
    };
    static const Entry& Find(Font& font, unsigned glyph, const Look& look);
    static const gl::Texture& Texture();
    static void NewFrame();  // makes room when the texture was full

    static constexpr int SIDE = 2048;  // pixels of the texture

private:
    static Entry Draw(Font& font, unsigned glyph, const Look& look);
    static bool Reserve(const glm::ivec2& size, glm::ivec2& place);
    static void Empty();
};

}  // namespace engine
