#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/text/Numbers.h"

namespace engine {

// What a format's placeholder is filled with.
struct FormatArgument {
    std::variant<std::string, std::int64_t, float, double> value;

    FormatArgument(std::string text) : value(std::move(text)) {}
    FormatArgument(std::string_view text) : value(std::string(text)) {}
    FormatArgument(const char* text) : value(std::string(text)) {}
    FormatArgument(bool truth) : value(ToText(truth)) {}
    FormatArgument(float number) : value(number) {}
    FormatArgument(double number) : value(number) {}
    template <class T>
        requires(std::is_integral_v<T>)
    FormatArgument(T number) : value(static_cast<std::int64_t>(number)) {}
};

std::string FormatWith(std::string_view format, const std::vector<FormatArgument>& arguments);

// Fills {0}, {1} and {0:0.0} (a number by its pattern). A placeholder without an argument and a stray
// brace stay as they are, so that a translation can't break anything.
template <class... A> std::string Format(std::string_view format, const A&... arguments) {
    return FormatWith(format, {FormatArgument(arguments)...});
}

std::vector<std::string> Split(std::string_view text, char separator);  // empty pieces stay
std::string ReplaceAll(std::string text, std::string_view what, std::string_view with);
float SecondsToRead(std::string_view text);  // for a message that goes by itself: between 1.5 and 4

}  // namespace engine
