#pragma once

#include <algorithm>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/records/Fields.h"

namespace engine {

// For EnumFromText: the names stand in the order of the values, from 0 on.
template <class E>
bool ChoiceFromText(std::string_view text, E& value, std::initializer_list<std::string_view> names) {
    const auto found = std::find(names.begin(), names.end(), text);
    if (found == names.end()) return false;
    value = static_cast<E>(found - names.begin());
    return true;
}

// A field of an enumeration that has no EnumFromText; written by name.
template <class E>
void DescribeChoice(Fields& fields, const char* field, E& value, std::initializer_list<std::string_view> names) {
    Value written;
    const auto at = static_cast<std::size_t>(value);
    if (fields.Writing()) written = at < names.size() ? Value(names.begin()[at]) : Value(static_cast<int>(value));
    fields(field, written);
    if (!fields.Reading() || written.IsNull()) return;
    if (written.IsNumber()) value = static_cast<E>(written.Whole());
    else if (!ChoiceFromText(written.Text(), value, names))
        throw std::runtime_error(std::string(field) + ": the name \"" + written.Text() + "\" is unknown here");
}

} // namespace engine
