#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

namespace engine {

// For EnumFromText: the names stand in the order of the values, from 0 on.
template <class E>
bool ChoiceFromText(std::string_view text, E& value, std::initializer_list<std::string_view> names) {
    const auto found = std::find(names.begin(), names.end(), text);
    if (found == names.end()) return false;
    value = static_cast<E>(found - names.begin());
    return true;
}

} // namespace engine
