#include "engine/views/letters/RightToLeft.h"

#include <algorithm>
#include <numeric>
#include <tuple>

#include <fribidi.h>

namespace engine {

bool RightToLeft::IsIn(std::u32string_view text) {
    constexpr char32_t HEBREW = 0x590;  // the first such script
    return std::any_of(text.begin(), text.end(), [](char32_t c) { return c >= HEBREW && FRIBIDI_IS_RTL(fribidi_get_bidi_type(c)); });
}

RightToLeft::Levels RightToLeft::Join(std::u32string& text) {
    // Anybody can write marks into a name that turn all the text behind it around. With isolating ones Debian 12's library may also
    // read freed memory.
    const auto turns = [](char32_t c) { return (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069); };
    std::replace_if(text.begin(), text.end(), turns, 0);
    const std::vector<FriBidiChar> written(text.begin(), text.end());
    std::vector<FriBidiChar> seen(text.size());
    std::vector<FriBidiStrIndex> places(text.size());
    Levels levels(text.size());
    for (std::size_t from = 0, end = 0; from < text.size(); from = end) {  // paragraphs
        end = std::min(text.find(U'\n', from), text.size() - 1) + 1;
        FriBidiParType side = FRIBIDI_PAR_ON;  // as its first letter
        fribidi_log2vis(&written[from], static_cast<int>(end - from), &side, &seen[from], nullptr, &places[from], &levels[from]);
        for (std::size_t i = from; i < end; ++i)
            text[from + static_cast<std::size_t>(places[i])] = seen[i] == FRIBIDI_CHAR_FILL ? 0 : seen[i];
    }
    return levels;
}

std::vector<std::size_t> RightToLeft::Order(Levels line) {
    const std::vector<FriBidiCharType> types(line.size(), FRIBIDI_TYPE_ON);  // blanks at the end have their levels already
    std::vector<FriBidiStrIndex> order(line.size());
    std::iota(order.begin(), order.end(), 0);
    const auto count = static_cast<int>(line.size());
    std::ignore = fribidi_reorder_line(0, types.data(), count, 0, FRIBIDI_PAR_ON, line.data(), nullptr, order.data());
    return {order.begin(), order.end()};
}

}  // namespace engine
