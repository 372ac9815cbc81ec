/*
 * Cuts the names of an enumeration out of the compiler's text and looks them up in both
 * directions. A name's place in the list is its value, so gaps are kept as empty strings.
 */
#include "engine/records/EnumNames.h"

#include <algorithm>
#include <cctype>

namespace engine {

EnumNames::EnumNames(std::string_view signature) {
    // g++ writes the list as "= {a, b}]", clang as "= <a, b>]".
    std::string_view list = signature.substr(signature.rfind("= ") + 3);
    list.remove_suffix(2);
    for (std::size_t from = 0; from < list.size();) {
        const std::size_t to = std::min(list.find(", ", from), list.size());
        const std::string_view item = list.substr(from, to - from);
        // "game::Rare::Normal" leaves "Normal"; "(game::Rare)1" leaves "1", whose digit marks a
        // value without a name. With neither sign present, npos + 1 is 0 and the whole item stays.
        const std::string_view name = item.substr(item.find_last_of(":)") + 1);
        names.emplace_back(std::isdigit(static_cast<unsigned char>(name.front())) ? "" : name);
        from = to + 2;
    }
    while (!names.empty() && names.back().empty()) names.pop_back();
}

const std::string& EnumNames::Name(int value) const {
    static const std::string none;
    return value >= 0 && value < std::ssize(names) ? names[value] : none;
}

std::optional<int> EnumNames::Find(std::string_view name) const {
    const auto alike = [name](std::string_view other) {
        return std::ranges::equal(name, other, [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
    };
    // Exact spelling goes first, so "Red" and "RED" can both be found.
    auto found = std::ranges::find(names, name);
    if (found == names.end()) found = std::ranges::find_if(names, alike);
    // An empty name would otherwise match a gap.
    if (name.empty() || found == names.end()) return std::nullopt;
    return static_cast<int>(found - names.begin());
}

}  // namespace engine
