#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// For names and texts in Arabic and Hebrew.
class RightToLeft {
public:
    static bool IsIn(std::u32string_view text);
    // Arabic letters take the form that joins them to their neighbours. A letter that is drawn with the one before it
    // becomes 0.
    static void Join(std::u32string& text);
    // A line's characters from left to right, as places in it.
    static std::vector<std::size_t> Order(std::u32string_view line);
};

}  // namespace engine
