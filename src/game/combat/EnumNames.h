#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace game {

// Finds a text among the names of an enumeration that counts from 0.
template <std::size_t N, class E>
bool FindName(const std::array<std::string_view, N>& names, std::string_view text, E& value) {
    const auto found = std::find(names.begin(), names.end(), text);
    if (found == names.end()) return false;
    value = static_cast<E>(found - names.begin());
    return true;
}

} // namespace game
