#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// For names and texts in Arabic and Hebrew.
class RightToLeft {
public:
    // Of each character; odd: it is read from right to left.
    using Levels = std::vector<signed char>;

    static bool IsIn(std::u32string_view text);
    // Arabic letters take the form that joins them to their neighbours, and brackets turn. A letter that is drawn with the one
    // after it becomes 0.
    static Levels Join(std::u32string& text);
    // A line's characters from left to right, as places in it.
    static std::vector<std::size_t> Order(Levels line);
};

}  // namespace engine
