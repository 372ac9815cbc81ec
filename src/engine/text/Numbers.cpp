#include "engine/text/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

namespace engine {

namespace {
// A number by its decimal digits: 0.digits × 10^point.
struct Decimal {
    std::string digits;
    int point = 0;
    bool negative = false;

    void Round(int decimals) {
        const int keep = point + decimals;
        if (keep >= static_cast<int>(digits.size())) return;
        const bool up = keep >= 0 && digits[static_cast<std::size_t>(keep)] >= '5';
        digits.resize(static_cast<std::size_t>(std::max(keep, 0)));
        if (!up) return;
        std::size_t at = digits.size();
        while (at > 0 && digits[at - 1] == '9') digits[--at] = '0';
        if (at > 0) ++digits[at - 1];
        else {
            digits.insert(digits.begin(), '1');
            ++point;
        }
    }
    bool IsZero() const { return digits.find_first_not_of('0') == std::string::npos; }
    // The digit worth 10^power.
    char At(int power) const {
        const int index = point - 1 - power;
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<std::size_t>(index)] : '0';
    }
};

Decimal Take(double value, int significant) {
    char buffer[40];
    std::snprintf(buffer, sizeof buffer, "%.*e", significant - 1, std::abs(value));
    Decimal decimal;
    const char* at = buffer;
    for (; *at && *at != 'e'; ++at)
        if (*at >= '0' && *at <= '9') decimal.digits += *at;
    decimal.point = std::atoi(at + 1) + 1;
    decimal.negative = value < 0;
    return decimal;
}

Decimal Take(std::int64_t value) {
    Decimal decimal;
    decimal.digits = std::to_string(value);
    decimal.negative = value < 0;
    if (decimal.negative) decimal.digits.erase(0, 1);
    decimal.point = static_cast<int>(decimal.digits.size());
    return decimal;
}

struct Pattern {
    std::string before, after;
    int leastWhole = 1;
    int leastDecimals = 0, mostDecimals = 0;
    bool grouped = false;
};

Pattern ReadPattern(std::string_view text) {
    Pattern pattern;
    const char kind = text.empty() ? ' ' : static_cast<char>(text[0] & ~0x20);
    if ((kind == 'N' || kind == 'F' || kind == 'D') && text.find_first_not_of("0123456789", 1) == std::string_view::npos) {
        int count = kind == 'D' ? 1 : 2;
        std::from_chars(text.data() + 1, text.data() + text.size(), count);
        count = std::clamp(count, 0, 30);
        pattern.grouped = kind == 'N';
        if (kind == 'D') pattern.leastWhole = count;
        else pattern.leastDecimals = pattern.mostDecimals = count;
        return pattern;
    }
    const std::size_t first = text.find_first_of("0#"), last = text.find_last_of("0#");
    if (first == std::string_view::npos) {
        pattern.before = text;
        return pattern;
    }
    pattern.before = text.substr(0, first);
    pattern.after = text.substr(last + 1);
    pattern.leastWhole = 0;
    bool decimals = false;
    for (char c : text.substr(first, last - first + 1)) {
        if (c == '.') decimals = true;
        else if (c == ',') pattern.grouped = true;
        else if (!decimals && c == '0') ++pattern.leastWhole;
        else if (decimals && (c == '0' || c == '#')) {
            ++pattern.mostDecimals;
            if (c == '0') pattern.leastDecimals = pattern.mostDecimals;
        }
    }
    return pattern;
}

std::string Write(Decimal number, std::string_view patternText) {
    const Pattern pattern = ReadPattern(patternText);
    number.Round(pattern.mostDecimals);
    std::string text;
    if (number.negative && !number.IsZero()) text += '-';
    text += pattern.before;
    int highest = std::max(pattern.leastWhole, number.point);
    while (highest > pattern.leastWhole && number.At(highest - 1) == '0') --highest;
    for (int power = highest - 1; power >= 0; --power) {
        text += number.At(power);
        if (pattern.grouped && power > 0 && power % 3 == 0) text += ',';
    }
    int decimals = pattern.mostDecimals;
    while (decimals > pattern.leastDecimals && number.At(-decimals) == '0') --decimals;
    if (decimals > 0) text += '.';
    for (int i = 1; i <= decimals; ++i) text += number.At(-i);
    return text + pattern.after;
}

template <class T> std::string Shortest(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (value == 0) return "0";
    const T size = std::abs(value);
    char buffer[64];
    const bool plain = size >= T(1e-5) && size < T(1e15);
    const auto end = plain ? std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr
                           : std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
    return {buffer, end};
}

template <class T> std::optional<T> Parse(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    if (text.size() > 1 && text.front() == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}
}  // namespace

std::string ToText(std::int64_t value) { return std::to_string(value); }
std::string ToText(float value) { return Shortest(value); }
std::string ToText(double value) { return Shortest(value); }

std::string ToText(std::int64_t value, std::string_view pattern) { return Write(Take(value), pattern); }
std::string ToText(float value, std::string_view pattern) {
    return std::isfinite(value) ? Write(Take(value, 7), pattern) : Shortest(value);
}
std::string ToText(double value, std::string_view pattern) {
    return std::isfinite(value) ? Write(Take(value, 15), pattern) : Shortest(value);
}

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<float> ParseFloat(std::string_view text) { return Parse<float>(text); }

int CappedSum(int a, int b) {
    return static_cast<int>(
        std::clamp<std::int64_t>(std::int64_t{a} + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

int RoundToInt(float value) {
    const double rounded = std::nearbyint(static_cast<double>(value));
    if (std::isnan(rounded)) return 0;
    return static_cast<int>(
        std::clamp(rounded, static_cast<double>(std::numeric_limits<int>::min()), static_cast<double>(std::numeric_limits<int>::max())));
}

bool Approximately(float a, float b) {
    if (a == b) return true;
    constexpr float SMALLEST = std::numeric_limits<float>::denorm_min() * 8;
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), SMALLEST);
}

}  // namespace engine
