#pragma once

#include <initializer_list>
#include <string>

#include "engine/records/Fields.h"

namespace engine {

// A field whose values have names in content: "shape": "Sphere". The names stand in the order of the values.
template <class E>
void DescribeChoice(Fields& fields, const char* field, E& value, std::initializer_list<std::string_view> names) {
    Value written;
    const auto at = static_cast<std::size_t>(value);
    if (fields.Writing() && at < names.size()) written = Value(names.begin()[at]);
    fields(field, written);
    if (!fields.Reading() || written.IsNull()) return;
    if (written.IsNumber()) {
        value = static_cast<E>(written.Whole());
        return;
    }
    const auto found = std::find(names.begin(), names.end(), written.Text());
    if (found == names.end()) throw std::runtime_error(std::string(field) + ": there is no \"" + written.Text() + "\"");
    value = static_cast<E>(found - names.begin());
}

} // namespace engine
