#include "engine/views/letters/RightToLeft.h"

#include <algorithm>

#include "engine/views/letters/CharacterKind.h"

namespace engine {

namespace {
// The forms of a letter follow each other: alone, at the end, at the beginning, in the middle.
struct Letter {
    char32_t code, forms;
    int count;  // 2: never joins the next letter
};
constexpr Letter LETTERS[] = {
    {0x621, 0xFE80, 1}, {0x622, 0xFE81, 2}, {0x623, 0xFE83, 2}, {0x624, 0xFE85, 2}, {0x625, 0xFE87, 2}, {0x626, 0xFE89, 4},
    {0x627, 0xFE8D, 2}, {0x628, 0xFE8F, 4}, {0x629, 0xFE93, 2}, {0x62A, 0xFE95, 4}, {0x62B, 0xFE99, 4}, {0x62C, 0xFE9D, 4},
    {0x62D, 0xFEA1, 4}, {0x62E, 0xFEA5, 4}, {0x62F, 0xFEA9, 2}, {0x630, 0xFEAB, 2}, {0x631, 0xFEAD, 2}, {0x632, 0xFEAF, 2},
    {0x633, 0xFEB1, 4}, {0x634, 0xFEB5, 4}, {0x635, 0xFEB9, 4}, {0x636, 0xFEBD, 4}, {0x637, 0xFEC1, 4}, {0x638, 0xFEC5, 4},
    {0x639, 0xFEC9, 4}, {0x63A, 0xFECD, 4}, {0x641, 0xFED1, 4}, {0x642, 0xFED5, 4}, {0x643, 0xFED9, 4}, {0x644, 0xFEDD, 4},
    {0x645, 0xFEE1, 4}, {0x646, 0xFEE5, 4}, {0x647, 0xFEE9, 4}, {0x648, 0xFEED, 2}, {0x649, 0xFEEF, 2}, {0x64A, 0xFEF1, 4},
    {0x67E, 0xFB56, 4}, {0x686, 0xFB7A, 4}, {0x698, 0xFB8A, 2}, {0x6A9, 0xFB8E, 4}, {0x6AF, 0xFB92, 4}, {0x6CC, 0xFBFC, 4},
};
constexpr char32_t LAM = 0x644;

const Letter* Find(char32_t code) {
    const Letter* found =
        std::lower_bound(std::begin(LETTERS), std::end(LETTERS), code, [](const Letter& letter, char32_t c) { return letter.code < c; });
    return found != std::end(LETTERS) && found->code == code ? found : nullptr;
}

// Lam and the alef after it are one letter.
char32_t LamWith(char32_t alef) {
    return alef == 0x622 ? 0xFEF5 : alef == 0x623 ? 0xFEF7 : alef == 0x625 ? 0xFEF9 : alef == 0x627 ? 0xFEFB : 0;
}

bool IsRight(char32_t c) { return (c >= 0x590 && c < 0x8FF) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFD); }
bool IsDigit(char32_t c) { return (c >= U'0' && c <= U'9') || (c >= 0x660 && c <= 0x669) || (c >= 0x6F0 && c <= 0x6F9); }
bool IsLeft(char32_t c) {
    const char32_t small = c | 32;
    return (small >= U'a' && small <= U'z') || (c >= 0xC0 && !(c >= 0x2000 && c < 0x2C00) && !IsRight(c));
}
}  // namespace

bool RightToLeft::IsIn(std::u32string_view text) { return std::any_of(text.begin(), text.end(), IsRight); }

void RightToLeft::Join(std::u32string& text) {
    const std::u32string written = text;
    const auto neighbour = [&](std::size_t from, int way) -> const Letter* {
        for (std::size_t at = from + static_cast<std::size_t>(way); at < written.size(); at += static_cast<std::size_t>(way))
            if (KindOf(written[at]) != CharacterKind::NonSpacingMark) return Find(written[at]);
        return nullptr;
    };
    for (std::size_t i = 0; i < written.size(); ++i) {
        const Letter* letter = Find(written[i]);
        if (!letter || text[i] == 0) continue;
        const Letter* before = neighbour(i, -1);
        const bool joinsBefore = before && before->count == 4 && letter->count > 1;
        if (const char32_t both = written[i] == LAM && i + 1 < written.size() ? LamWith(written[i + 1]) : 0) {
            text[i] = both + (joinsBefore ? 1 : 0);
            text[i + 1] = 0;
            continue;
        }
        const Letter* after = neighbour(i, 1);
        const bool joinsAfter = letter->count == 4 && after && after->count > 1;
        text[i] = letter->forms + (joinsAfter ? (joinsBefore ? 3 : 2) : joinsBefore ? 1 : 0);
    }
}

std::vector<std::size_t> RightToLeft::Order(std::u32string_view line) {
    const auto strong = std::find_if(line.begin(), line.end(), [](char32_t c) { return IsRight(c) || IsLeft(c); });
    const int base = strong != line.end() && IsRight(*strong) ? 1 : 0;
    constexpr int NEUTRAL = -1;
    std::vector<int> levels(line.size(), NEUTRAL), sides(line.size(), base);  // sides: 1 is right, also for numbers there
    bool isAfterRight = base == 1;
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (IsRight(line[i]) || IsLeft(line[i])) isAfterRight = IsRight(line[i]);
        else if (!IsDigit(line[i])) continue;
        sides[i] = isAfterRight;
        levels[i] = !isAfterRight ? base * 2 : IsDigit(line[i]) ? 2 : 1;
    }
    // What has no direction stands between two parts of the same one, or follows the line.
    for (std::size_t i = 0; i < line.size();) {
        std::size_t end = i;
        while (end < line.size() && levels[end] == NEUTRAL) ++end;
        const bool between = i > 0 && end < line.size() && sides[i - 1] == sides[end];
        const int level = !between ? base : sides[end] ? 1 : base * 2;
        std::fill(levels.begin() + static_cast<std::ptrdiff_t>(i), levels.begin() + static_cast<std::ptrdiff_t>(end), level);
        i = std::max(end, i + 1);
    }
    std::vector<std::size_t> order(line.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    for (int level = 2; level >= 1; --level)
        for (std::size_t i = 0; i < order.size();) {
            std::size_t end = i;
            while (end < order.size() && levels[end] >= level) ++end;
            std::reverse(order.begin() + static_cast<std::ptrdiff_t>(i), order.begin() + static_cast<std::ptrdiff_t>(end));
            i = std::max(end, i + 1);
        }
    return order;
}

}  // namespace engine
