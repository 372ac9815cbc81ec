#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace engine {

// The library that reads fonts and fills outlines; throws when it doesn't start.
FT_LibraryRec_* FontLibrary();

// One font file. Measures are fractions of the size.
class Font {
public:
    explicit Font(const std::string& path, int index = 0);  // throws when it can't be read
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    unsigned GlyphOf(char32_t character);  // 0: it has none
    struct Width {
        float advance = 0;            // to the next glyph
        float before = 0, after = 0;  // blank within it, on both sides of the ink
    };
    const Width& WidthOf(unsigned glyph);
    float Kerning(unsigned left, unsigned right);  // 0 for most pairs

    float capHeight = 0.7f;
    FT_FaceRec_* face = nullptr;

private:
    std::unordered_map<char32_t, unsigned> glyphs;
    std::unordered_map<unsigned, Width> widths;
};

// The theme's fonts, then every font of the system that has a character.
class Fonts {
public:
    struct Glyph {
        std::shared_ptr<Font> font;
        unsigned number = 0;
        bool isBold = false;  // the family has no bold font: thicken it
    };
    static Glyph Find(const std::string& family, bool bold, char32_t character);

private:
    static std::shared_ptr<Font> Open(const std::string& fileName);
};

}  // namespace engine
