#include "engine/views/painting/Theme.h"

#include <charconv>
#include <set>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/views/layout/Sides.h"

namespace engine {

namespace {
Theme theme;

const glm::vec4 MISSING{1, 0, 1, 1};

[[maybe_unused]] const bool named = (Fields::namedColour = [](const std::string& name) { return Theme::Color(name); }, true);

void Complain(const std::string& what, std::string_view name) {
    static std::set<std::string> said;
    if (said.insert(what + std::string(name)).second) Log::Fault("the theme has no " + what + " \"" + std::string(name) + "\"");
}

// The written style with all that it takes from its `base`.
Value WithBase(const Value& styles, const Value& style, int depth = 0) {
    constexpr int DEEPEST = 8;
    const Value* base = style.Find("base");
    if (!base) return style;
    if (depth > DEEPEST) throw std::runtime_error("the style \"" + base->Text() + "\" takes from itself");
    const Value* found = styles.Find(base->Text());
    if (!found) throw std::runtime_error("there is no style \"" + base->Text() + "\" to take from");
    Value whole = WithBase(styles, *found, depth + 1);
    for (const auto& [name, value] : style.Fields()) whole.Set(name, value);
    return whole;
}

Value Resolved(const Value& written) {
    Value resolved = written;
    for (const char* kind : {"texts", "boxes"}) {
        Value styles = written[kind];
        if (!styles.IsObject()) continue;
        for (auto& [name, style] : styles.Fields()) style = WithBase(written[kind], style);
        resolved.Set(kind, std::move(styles));
    }
    return resolved;
}

bool ReadHex(std::string_view text, glm::vec4& color) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    color.a = 1;
    for (std::size_t i = 0; 1 + 2 * i < text.size(); ++i) {
        int part = 0;
        const char* from = text.data() + 1 + 2 * i;
        const auto [end, error] = std::from_chars(from, from + 2, part, 16);
        if (error != std::errc() || end != from + 2) return false;
        color[static_cast<int>(i)] = static_cast<float>(part) / 255;
    }
    return true;
}
}  // namespace

const Theme& Theme::Current() {
    if (version == 0) {
        version = 1;
        World::Try("theme.json", [] { Load(Value::Parse(Files::Read(Content::Folder() + "/theme.json"), true)); });
    }
    return theme;
}

void Theme::Load(const Value& written) {
    Theme next;
    ++version;
    theme.colors = {};
    // Everything else may name the colours.
    Fields::Reader(written)("colors", theme.colors);
    next.colors = theme.colors;
    FromValue(Resolved(written), next);
    theme = std::move(next);
}

glm::vec4 Theme::Color(std::string_view name) {
    constexpr int MOST = 8;  // names that lead from one to the next
    glm::vec4 color;
    for (int i = 0; i < MOST; ++i) {
        if (ReadHex(name, color)) return color;
        const auto found = Current().colors.find(std::string(name));
        if (found == Current().colors.end()) break;
        name = found->second;
    }
    Complain("colour", name);
    return MISSING;
}

const TextStyle& Theme::TextOf(std::string_view name) {
    static const TextStyle plain;
    const std::string key = name.empty() ? "body" : std::string(name);
    const auto found = Current().texts.find(key);
    if (found != Current().texts.end()) return found->second;
    Complain("text style", key);
    const auto body = Current().texts.find("body");
    return body == Current().texts.end() ? plain : body->second;
}

const BoxStyle& Theme::BoxOf(std::string_view name) {
    static const BoxStyle none;
    if (name.empty()) return none;
    const auto found = Current().boxes.find(std::string(name));
    if (found != Current().boxes.end()) return found->second;
    Complain("box", name);
    return none;
}

void TextStyle::Describe(Fields& f) { FIELDS(font, size, color, lowerColor, outline, outlineColor, shadow, upperCase, lineHeight); }

void BoxLayer::Describe(Fields& f) {
    FIELDS(color, lowerColor, radius);
    DescribeSides(f, "inset", inset);
    FIELDS(border, blur, top, bottom, still);
}

void BoxStyle::Describe(Fields& f) {
    FIELDS(layers, filled, pressed, on, press, lift, text);
    DescribeSides(f, "padding", padding);
    FIELDS(height, width);
}

void Theme::Describe(Fields& f) { FIELDS(colors, fonts, standIns, texts, boxes); }

}  // namespace engine
