#include "engine/views/letters/TextLayout.h"

#include <charconv>

#include "engine/Engine.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/RightToLeft.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
struct Look {
    float size = 1;  // of the text's size
    glm::vec4 color{0};
    bool bold = false, italic = false;
};

struct Character {
    char32_t code;
    Look look;
    std::string sprite;  // a picture in place of a character
};

// Reads the tags of a rich text. What is no tag that it knows is text.
class TagReader {
public:
    TagReader(const TextRequest& request) : request(request) {}

    std::vector<Character> Read() {
        const std::string& text = request.text;
        std::size_t plainFrom = 0;
        for (std::size_t at = 0; at < text.size(); ++at) {
            if (text[at] != '<' || !request.rich) continue;
            const std::size_t end = text.find('>', at);
            if (end == std::string::npos) break;
            const std::size_t before = characters.size();
            Add(text.substr(plainFrom, at - plainFrom));
            if (Tag(text.substr(at + 1, end - at - 1))) {
                plainFrom = end + 1;
                at = end;
            } else {
                characters.resize(before);
            }
        }
        Add(text.substr(plainFrom));
        return std::move(characters);
    }

private:
    void Add(const std::string& plain) {
        for (char32_t code : ToCharacters(plain)) {
            if (code == U'\r') continue;
            if (request.upperCase && code < 128) code = static_cast<char32_t>(std::toupper(static_cast<int>(code)));
            characters.push_back({code, looks.back(), {}});
        }
    }

    bool Tag(const std::string& tag) {
        if (tag.starts_with('/')) {
            const std::string name = tag.substr(1);
            const auto open = std::find(names.rbegin(), names.rend(), name);
            if (open == names.rend()) return name == "b" || name == "i" || name == "size" || name == "color";
            const auto index = static_cast<std::size_t>(names.rend() - open);
            names.erase(names.begin() + static_cast<std::ptrdiff_t>(index) - 1);
            looks.erase(looks.begin() + static_cast<std::ptrdiff_t>(index));
            return true;
        }
        const std::size_t equals = tag.find('=');
        const std::string name = tag.substr(0, equals);
        std::string value = equals == std::string::npos ? "" : tag.substr(equals + 1);
        std::erase(value, '"');
        Look look = looks.back();
        if (name == "br" || name == "br/") {
            characters.push_back({U'\n', look, {}});
            return true;
        }
        if (name == "sprite" && !value.empty()) {
            characters.push_back({U'\uFFFC', look, value});
            return true;
        }
        if (name == "b" && value.empty()) look.bold = true;
        else if (name == "i" && value.empty()) look.italic = true;
        else if (name == "color" && !value.empty()) look.color = Theme::Color(value);
        else if (name != "size" || !ReadSize(value, look.size)) return false;
        names.push_back(name);
        looks.push_back(look);
        return true;
    }

    bool ReadSize(const std::string& value, float& size) const {
        float number = 0;
        const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
        if (error != std::errc() || number <= 0) return false;
        size = end != value.data() + value.size() && *end == '%' ? number / 100 : number / request.size;
        return true;
    }

    const TextRequest& request;
    std::vector<Character> characters;
    std::vector<Look> looks{Look()};
    std::vector<std::string> names;  // of the open tags; their looks follow the first one
};

// Of a script without blanks between its words.
bool HasNoBlanks(char32_t code) {
    return (code >= 0x2E80 && code < 0xD7B0) || (code >= 0xF900 && code < 0xFB00) || (code >= 0xFF00 && code < 0xFFF0) || code >= 0x20000;
}
bool NeverBegins(char32_t code) {
    return std::u32string_view(U"、。，．！？：；）」』】》”…,.!?:;)%").find(code) != std::u32string_view::npos;
}
bool NeverEnds(char32_t code) { return std::u32string_view(U"（「『【《“‘(").find(code) != std::u32string_view::npos; }

bool MayBreakBetween(char32_t before, char32_t after) {
    return (HasNoBlanks(before) || HasNoBlanks(after)) && !NeverEnds(before) && !NeverBegins(after);
}

bool EndsPhrase(char32_t code) { return std::u32string_view(U"。，！？：；…").find(code) != std::u32string_view::npos; }

// What a line that ends between the two would part.
enum class Seam { Nothing, Phrase, Word };  // phrases are of scripts without blanks
Seam SeamBetween(char32_t before, char32_t after) {
    if (std::u32string_view(U" \n-").find(before) != std::u32string_view::npos || after == U' ' || after == U'\n') return Seam::Nothing;
    if (!MayBreakBetween(before, after)) return Seam::Word;
    return EndsPhrase(before) ? Seam::Nothing : Seam::Phrase;
}

struct Measured {
    Fonts::Glyph glyph;
    std::shared_ptr<Picture> picture;
    float kerning = 0;  // to the one before it on a line
    float advance = 0;
    float height = 1;
};

// Breaks lines and places what is in them.
class LineMaker {
public:
    LineMaker(const TextRequest& request, std::vector<Character> characters, float size)
        : request(request), characters(std::move(characters)), size(size) {}

    std::shared_ptr<TextLayout> Make() {
        for (const Character& character : characters) layout->plain.push_back(character.code);
        shown = layout->plain;
        if (RightToLeft::IsIn(shown)) levels = RightToLeft::Join(shown);
        for (std::size_t i = 0; i < characters.size(); ++i) measured.push_back(Measure(i));
        std::size_t from = 0;
        float widest = request.width;
        while (from <= characters.size()) {
            if (from == 0 || characters[from - 1].code == U'\n') widest = WidthOfParagraph(from);
            const std::size_t end = EndOfLine(from, widest);
            AddLine(from, end);
            layout->breaksWord |= SeamAt(end) == Seam::Word;
            if (end >= characters.size()) break;
            from = characters[end].code == U'\n' ? end + 1 : WithoutBlanks(end);
            if (from == characters.size() && characters[from - 1].code != U'\n') break;
        }
        PlaceLines();
        return layout;
    }

private:
    Measured Measure(std::size_t i) const {
        const Character& character = characters[i];
        Measured result;
        result.height = size * character.look.size;
        if (!character.sprite.empty()) {
            result.picture = Picture::Named(character.sprite);
            const float shape = result.picture->Height() > 0
                                    ? static_cast<float>(result.picture->Width()) / static_cast<float>(result.picture->Height())
                                    : 1;
            result.advance = result.height * 1.1f * shape;
            return result;
        }
        if (shown[i] < 32) return result;
        result.glyph = Fonts::Find(request.font, character.look.bold, shown[i]);
        if (!result.glyph.font) return result;
        result.advance = result.glyph.font->WidthOf(result.glyph.number).advance * result.height;
        if (i > 0 && measured[i - 1].glyph.font == result.glyph.font)
            result.kerning = result.glyph.font->Kerning(measured[i - 1].glyph.number, result.glyph.number) * result.height;
        return result;
    }

    std::size_t WithoutBlanks(std::size_t from) const {
        while (from < characters.size() && characters[from].code == U' ') ++from;
        return from;
    }

    // So that no word is left alone on the last line. Centred lines become about as long as each other. No word is broken for it, nor is
    // a phrase that could begin the last line.
    float WidthOfParagraph(std::size_t from) const {
        if (!request.wrap || request.width < 0) return request.width;
        const bool isCentred = request.align == 1;
        const Lines widest = LinesOfParagraph(from, request.width);
        if (widest.count == 1 || (!isCentred && widest.last > request.width / 3)) return request.width;
        float low = request.width * (isCentred ? 0.5f : 1 - 0.25f / static_cast<float>(widest.count - 1)), high = request.width;
        for (int step = 0; step < 6; ++step) {  // to 1/64 of the range
            const float middle = (low + high) / 2;
            const Lines narrower = LinesOfParagraph(from, middle);
            const bool isWorse =
                narrower.count > widest.count || narrower.brokenWords > widest.brokenWords || narrower.lastSeam > widest.lastSeam;
            (isWorse ? low : high) = middle;
        }
        return high;
    }

    struct Lines {
        int count = 0;
        float last = 0;  // how long that one is
        int brokenWords = 0;
        Seam lastSeam = Seam::Nothing;  // before it
    };
    Lines LinesOfParagraph(std::size_t from, float width) const {
        Lines result;
        std::size_t end = 0;
        do {
            result = {result.count + 1, 0, result.brokenWords, SeamAt(end)};
            end = EndOfLine(from, width);
            result.brokenWords += SeamAt(end) == Seam::Word;
            for (std::size_t i = from; i < end; ++i) result.last += measured[i].advance;
            from = WithoutBlanks(end);
        } while (from < characters.size() && characters[from].code != U'\n');
        return result;
    }

    Seam SeamAt(std::size_t end) const {
        return end == 0 || end >= characters.size() ? Seam::Nothing : SeamBetween(characters[end - 1].code, characters[end].code);
    }

    // Where a script without blanks may break anywhere, the last line begins with a phrase, if that fits on it.
    std::size_t EndOfLine(std::size_t from, float longest) const {
        const std::size_t end = FarthestEndOfLine(from, longest);
        if (SeamAt(end) != Seam::Phrase) return end;
        std::size_t phrase = end - 1;
        while (phrase > from && (!EndsPhrase(characters[phrase - 1].code) || SeamAt(phrase) != Seam::Nothing)) --phrase;
        if (phrase == from) return end;
        const std::size_t rest = FarthestEndOfLine(phrase, longest);
        return rest == characters.size() || characters[rest].code == U'\n' ? phrase : end;
    }

    std::size_t FarthestEndOfLine(std::size_t from, float longest) const {
        constexpr float TOLERANCE = 0.5f;  // units: a text fits into the width that it asked for
        float width = 0;
        std::size_t lastBreak = from;
        for (std::size_t i = from; i < characters.size(); ++i) {
            const char32_t code = characters[i].code;
            if (code == U'\n') return i;
            if (code == U' ' || (i > from && MayBreakBetween(characters[i - 1].code, code))) lastBreak = i;
            width += measured[i].advance + (i > from ? measured[i].kerning : 0);
            if (request.wrap && longest >= 0 && width > longest + TOLERANCE && code != U' ' && i > from)
                return lastBreak > from ? lastBreak : i;
            if (code == U'-' && i > from) lastBreak = i + 1;
        }
        return characters.size();
    }

    // A Chinese stop fills a whole square with a little ink. At the ends of a line the blank would push the middle aside.
    Font::Width BlankOf(std::size_t i) const {
        const char32_t code = characters[i].code;
        if (!measured[i].glyph.font || !HasNoBlanks(code) || !(NeverBegins(code) || NeverEnds(code))) return {};
        const Font::Width& width = measured[i].glyph.font->WidthOf(measured[i].glyph.number);
        return {0, width.before * measured[i].height, width.after * measured[i].height};
    }

    void AddLine(std::size_t from, std::size_t end) {
        TextLayout::Line line{};
        line.firstCharacter = from;
        line.endCharacter = end;
        float largest = end > from ? 0 : size;
        float x = 0, visible = 0;
        const int number = static_cast<int>(layout->lines.size());
        layout->ends.resize(characters.size());
        const bool hasRightToLeft = !levels.empty();
        std::vector<std::size_t> order;
        if (hasRightToLeft) order = RightToLeft::Order({levels.data() + from, levels.data() + end});
        for (std::size_t place = from; place < end; ++place) {
            const std::size_t i = hasRightToLeft ? from + order[place - from] : place;
            const Measured& item = measured[i];
            const Look& look = characters[i].look;
            if (i > from && !hasRightToLeft) x += item.kerning;
            if (item.picture)
                layout->sprites.push_back({item.picture, {x, static_cast<float>(number)}, glm::vec2(item.advance, item.height * 1.1f)});
            else if (item.glyph.font && characters[i].code > 32)
                layout->glyphs.push_back(
                    {item.glyph.font, item.glyph.number, item.height, {x, 0}, look.color, item.glyph.isBold, look.italic, number});
            x += item.advance;
            if (characters[i].code != U' ') visible = x;
            const bool isRightToLeft = hasRightToLeft && levels[i] % 2;
            layout->ends[i] = isRightToLeft ? x - item.advance : x;
            if (i == 0) layout->start = isRightToLeft ? x : x - item.advance;
            largest = std::max(largest, item.height);
        }
        line.width = visible;
        if (request.align == 1 && end > from) line.left = (BlankOf(end - 1).after - BlankOf(from).before) / 2;
        line.height = largest * request.lineHeight;
        // Capitals stand in the middle of the line.
        const Fonts::Glyph capital = Fonts::Find(request.font, false, U'H');
        line.baseline = (line.height + (capital.font ? capital.font->capHeight : 0.7f) * largest) / 2;
        layout->lines.push_back(line);
    }

    void PlaceLines() {
        layout->size = {0, 0};
        for (TextLayout::Line& line : layout->lines) {
            line.top = layout->size.y;
            layout->size = {std::max(layout->size.x, line.width), layout->size.y + line.height};
        }
        const float width = request.width >= 0 ? request.width : layout->size.x;
        const float height = request.height >= 0 ? request.height : layout->size.y;
        const float down = (height - layout->size.y) * static_cast<float>(request.vertical) / 2;
        for (TextLayout::Line& line : layout->lines) {
            line.top += down;
            line.left += (width - line.width) * static_cast<float>(request.align) / 2;
            for (std::size_t i = line.firstCharacter; i < line.endCharacter; ++i) layout->ends[i] += line.left;
        }
        for (TextLayout::Glyph& glyph : layout->glyphs) {
            const TextLayout::Line& line = layout->lines[static_cast<std::size_t>(glyph.line)];
            glyph.at += glm::vec2(line.left, line.top + line.baseline);
        }
        for (TextLayout::Sprite& sprite : layout->sprites) {
            const TextLayout::Line& line = layout->lines[static_cast<std::size_t>(sprite.upperLeft.y)];
            sprite.upperLeft = {sprite.upperLeft.x + line.left, line.top + (line.height - sprite.size.y) / 2};
        }
    }

    const TextRequest& request;
    std::vector<Character> characters;
    float size;
    std::vector<Measured> measured;
    std::u32string shown;        // the characters in the forms that are drawn
    RightToLeft::Levels levels;  // none: all of it is read from left to right
    std::shared_ptr<TextLayout> layout = std::make_shared<TextLayout>();
};
}  // namespace

std::shared_ptr<TextLayout> TextLayout::Make(const TextRequest& request) {
    const std::vector<Character> characters = TagReader(request).Read();
    std::shared_ptr<TextLayout> layout = LineMaker(request, characters, request.size).Make();
    if (request.shrinkTo <= 0 || request.width < 0) return layout;
    const auto fits = [&] {
        constexpr float TOLERANCE = 0.5f;
        return !layout->breaksWord && layout->size.x <= request.width + TOLERANCE &&
               (request.height < 0 || layout->size.y <= request.height + TOLERANCE);
    };
    float low = std::min(request.shrinkTo / request.size, 1.f), high = 1;
    if (fits()) return layout;
    for (int step = 0; step < 6; ++step) {  // to 1/64 of the range
        const float middle = (low + high) / 2;
        layout = LineMaker(request, characters, request.size * middle).Make();
        (fits() ? low : high) = middle;
    }
    layout = LineMaker(request, characters, request.size * low).Make();
    layout->scale = low;
    return layout;
}

}  // namespace engine
