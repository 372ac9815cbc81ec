#include "engine/views/letters/CharacterKind.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {
struct Range {
    char32_t first, last;
    CharacterKind kind;
};

// From the Unicode character database, in order.
constexpr auto M = CharacterKind::NonSpacingMark;
constexpr auto K = CharacterKind::ModifierSymbol;
constexpr auto S = CharacterKind::OtherSymbol;
constexpr Range RANGES[] = {
#include "engine/views/letters/CharacterRanges.inl"
};
}  // namespace

CharacterKind KindOf(char32_t character) {
    const Range* found =
        std::upper_bound(std::begin(RANGES), std::end(RANGES), character, [](char32_t c, const Range& range) { return c < range.first; });
    if (found == std::begin(RANGES)) return CharacterKind::Other;
    --found;
    return character <= found->last ? found->kind : CharacterKind::Other;
}

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) {
        const auto first = static_cast<unsigned char>(text[at]);
        const int length = first < 0x80                    ? 1
                           : first >= 0xC2 && first < 0xE0 ? 2
                           : first >= 0xE0 && first < 0xF0 ? 3
                           : first >= 0xF0 && first < 0xF5 ? 4
                                                           : 0;
        char32_t code = length == 1 ? first : length == 2 ? first & 0x1Fu : length == 3 ? first & 0x0Fu : first & 0x07u;
        bool good = length > 0 && at + static_cast<std::size_t>(length) <= text.size();
        for (int i = 1; good && i < length; ++i) {
            const auto next = static_cast<unsigned char>(text[at + static_cast<std::size_t>(i)]);
            good = (next & 0xC0) == 0x80;
            code = (code << 6) | (next & 0x3Fu);
        }
        characters += good ? code : U'\uFFFD';
        at += good ? static_cast<std::size_t>(length) : 1;
    }
    return characters;
}

std::string FromCharacters(std::u32string_view characters) {
    std::string text;
    for (char32_t code : characters) {
        if (code < 0x80) {
            text += static_cast<char>(code);
        } else if (code < 0x800) {
            text += static_cast<char>(0xC0 | (code >> 6));
            text += static_cast<char>(0x80 | (code & 0x3F));
        } else if (code < 0x10000) {
            text += static_cast<char>(0xE0 | (code >> 12));
            text += static_cast<char>(0x80 | ((code >> 6) & 0x3F));
            text += static_cast<char>(0x80 | (code & 0x3F));
        } else {
            text += static_cast<char>(0xF0 | (code >> 18));
            text += static_cast<char>(0x80 | ((code >> 12) & 0x3F));
            text += static_cast<char>(0x80 | ((code >> 6) & 0x3F));
            text += static_cast<char>(0x80 | (code & 0x3F));
        }
    }
    return text;
}

}  // namespace engine
