#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

// Texts of numbers, the same whatever the device's language.

// The shortest text that reads back as the same number: "0.1", "12", "-3.5". Truth values: "True", "False".
std::string ToText(std::int64_t value);
std::string ToText(float value);
std::string ToText(double value);

// By a pattern: "0.##" (at most two decimals), "0.00" (exactly two), "N0" or "#,##0" (groups of thousands),
// "F1" (one decimal), "D2" or "00" (at least two digits). All else in a pattern stays as it is. Singles are
// taken with 7 significant digits, doubles with 15; then halves are rounded away from zero.
std::string ToText(std::int64_t value, std::string_view pattern);
std::string ToText(float value, std::string_view pattern);
std::string ToText(double value, std::string_view pattern);

template <class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, std::int64_t>)
std::string ToText(T value) {
    if constexpr (std::is_same_v<T, bool>) return value ? "True" : "False";
    else return ToText(static_cast<std::int64_t>(value));
}
template <class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, std::int64_t>)
std::string ToText(T value, std::string_view pattern) {
    return ToText(static_cast<std::int64_t>(value), pattern);
}

// None unless the whole text is a number in the range of the type; blanks around it are allowed.
std::optional<int> ParseInt(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

// To the nearest whole number, halves to the even one; beyond the range of int: its nearest end.
int RoundToInt(float value);

// Beyond the range of int: its nearest end.
int CappedSum(int a, int b);

// Equal but for the rounding of a few calculations.
bool Approximately(float a, float b);

}  // namespace engine
