#include "engine/text/Texts.h"

#include <charconv>

namespace engine {

namespace {
std::string TextOf(const FormatArgument& argument, std::string_view pattern) {
    return std::visit(
        [&](const auto& value) -> std::string {
            if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>) return value;
            else return pattern.empty() ? ToText(value) : ToText(value, pattern);
        },
        argument.value);
}
}  // namespace

std::string FormatWith(std::string_view format, const std::vector<FormatArgument>& arguments) {
    std::string text;
    while (!format.empty()) {
        const std::size_t open = format.find('{');
        text += format.substr(0, open);
        if (open == std::string_view::npos) break;
        format.remove_prefix(open);
        const std::size_t close = format.find('}');
        std::size_t index = 0;
        const auto [end, error] = std::from_chars(format.data() + 1, format.data() + std::min(close, format.size()), index);
        const std::size_t after = static_cast<std::size_t>(end - format.data());
        const bool isPlaceholder =
            close != std::string_view::npos && error == std::errc() && index < arguments.size() && (after == close || format[after] == ':');
        if (!isPlaceholder) {
            text += '{';
            format.remove_prefix(1);
            continue;
        }
        text += TextOf(arguments[index], after == close ? std::string_view() : format.substr(after + 1, close - after - 1));
        format.remove_prefix(close + 1);
    }
    return text;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    while (true) {
        const std::size_t at = text.find(separator);
        pieces.emplace_back(text.substr(0, at));
        if (at == std::string_view::npos) return pieces;
        text.remove_prefix(at + 1);
    }
}

std::string ReplaceAll(std::string text, std::string_view what, std::string_view with) {
    if (what.empty()) return text;
    for (std::size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

float SecondsToRead(std::string_view text) {
    constexpr float BYTES_A_SECOND = 10, LEAST = 1.5f, MOST = 4;  // a Chinese character has three, and takes as long as three letters
    return std::clamp(static_cast<float>(text.size()) / BYTES_A_SECOND, LEAST, MOST);
}

}  // namespace engine
