// How each widget draws itself.
#include "engine/Engine.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Translations.h"
#include "engine/views/input/Input.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/TextLayout.h"
#include "engine/views/painting/Brush.h"
#include "engine/views/painting/Theme.h"
#include "engine/views/widgets/Dropdown.h"
#include "engine/views/widgets/Joystick.h"
#include "engine/views/widgets/Slider.h"
#include "engine/views/widgets/Text.h"
#include "engine/views/widgets/TextField.h"
#include "engine/views/widgets/Toggle.h"

namespace engine {

namespace {
Brush::Ink InkOf(const TextStyle& style, const glm::vec4& tint) {
    return {style.color * tint, style.lowerColor * tint, style.outline, style.outlineColor * glm::vec4(1, 1, 1, tint.a), style.shadow};
}

// The largest box of the picture's proportions in the middle of this one.
Box Proportioned(const Box& box, const Picture& picture) {
    if (picture.Width() <= 0 || picture.Height() <= 0) return box;
    const glm::vec2 pixels(picture.Width(), picture.Height());
    const glm::vec2 size = pixels * std::min(box.Size().x / pixels.x, box.Size().y / pixels.y);
    return {box.Centre() - size * 0.5f, box.Centre() + size * 0.5f};
}
}  // namespace

void Text::Paint(Brush& brush) {
    if (text.empty()) return;
    const TextStyle& look = Theme::TextOf(style);
    Brush::Ink ink = InkOf(look, color);
    if (lowerColor.a > 0) ink.lowerColor = lowerColor;
    if (outline >= 0) ink.outline = outline;
    if (outlineColor.a > 0) ink.outlineColor = outlineColor;
    const Box box = rect->LocalBox();
    brush.Text(LaidOut(box.Size().x, box.Size().y), {box.min.x, box.max.y}, ink);
}

void Image::Paint(Brush& brush) {
    const Box box = rect->LocalBox();
    const BoxStyle& look = Theme::BoxOf(style);
    if (look.filled.empty()) {
        brush.Layers(look.layers, box, color, 0, fillMode == FillMode::Whole ? 1 : fill, fillMode);
    } else {
        brush.Layers(look.layers, box, color);
        brush.Layers(look.filled, box, color, 0, fill, fillMode == FillMode::Whole ? FillMode::Horizontal : fillMode);
    }
    PaintPicture(brush, look.layers.empty() ? box : box.Inside(look.padding), color);
}

void Image::PaintPicture(Brush& brush, const Box& box, const glm::vec4& tint) {
    if (!picture) return;
    if (border != glm::vec4(0)) return brush.NinePatch(picture, box, tint, border);
    brush.Image(picture, stretch ? box : Proportioned(box, *picture), tint, PartOf(fillMode, fill), textureOffset);
}

// --- Buttons ---

float Button::Depth() const {
    constexpr double SECONDS = 0.06;
    const double since = Time::real - pressChanged + Time::STEP;  // the first picture shows it already
    const auto part = static_cast<float>(std::clamp(since / SECONDS, 0.0, 1.0));
    return pressed ? part : 1 - part;
}

glm::vec2 Button::ChildShift() const { return {0, -Theme::BoxOf(style).press * Depth()}; }

const std::vector<BoxLayer>& Button::Look() const {
    const BoxStyle& look = Theme::BoxOf(style);
    return pressed && !look.pressed.empty() ? look.pressed : look.layers;
}

void Button::Paint(Brush& brush) {
    const BoxStyle& look = Theme::BoxOf(style);
    const float depth = Depth(), down = look.press * depth;
    if (!interactable) brush.grey = 0.8f;
    const Box box = rect->LocalBox();
    glm::vec4 tint = color;
    if (look.press <= 0 && look.pressed.empty()) tint *= glm::vec4(glm::vec3(1 - 0.18f * depth), 1);  // what doesn't go down gets darker
    brush.Layers(Look(), box, tint, down);
    const Box inner = style.empty() ? box : box.Inside(look.padding);
    brush.pose.shift.y -= down;
    PaintPicture(brush, inner, tint);
}

const std::vector<BoxLayer>& Toggle::Look() const {
    const BoxStyle& look = Theme::BoxOf(style);
    return on && !look.on.empty() ? look.on : Button::Look();
}

glm::vec2 Toggle::ChildShift() const {
    constexpr double SECONDS = 0.12;
    const auto part = static_cast<float>(std::clamp((Time::real - switched) / SECONDS, 0.0, 1.0));
    return Button::ChildShift() + glm::vec2(0, Theme::BoxOf(style).lift * (on ? part : 1 - part));
}

void Toggle::Paint(Brush& brush) {
    Button::Paint(brush);
    if (style != "switch") return;
    const Box box = rect->LocalBox().Inside(glm::vec4(6));
    const float side = box.Size().y, left = on ? box.max.x - side : box.min.x;
    brush.Layers(Theme::BoxOf("knob").layers, {{left, box.min.y}, {left + side, box.max.y}});
}

void Dropdown::Paint(Brush& brush) {
    Button::Paint(brush);
    const Box box = rect->LocalBox();
    const float size = box.Size().y * 0.2f;
    const glm::vec2 at{box.max.x - box.Size().y * 0.5f, box.Centre().y};
    static const std::shared_ptr<Picture> arrow = Picture::Named("Icon_Down");
    brush.Image(arrow, {at - size, at + size}, color * Theme::Color("soft"), PartOf(FillMode::Whole, 1));
}

// --- Slider, field, stick ---

void Slider::Paint(Brush& brush) {
    const BoxStyle& look = Theme::BoxOf(style.empty() ? "slider" : style);
    const Box box = rect->LocalBox();
    const float side = box.Size().y, part = high == low ? 0 : (value - low) / (high - low);
    const Box track = box.Inside({side * 0.1f, side * 0.24f, side * 0.1f, side * 0.24f});
    const float middle = box.min.x + side / 2 + part * (box.Size().x - side);
    if (!interactable) brush.grey = 0.8f;
    brush.Layers(look.layers, track, color);
    brush.Layers(look.filled, track, color, 0, (middle - track.min.x) / track.Size().x);
    brush.Layers(Theme::BoxOf("knob").layers, {{middle - side / 2, box.min.y}, {middle + side / 2, box.max.y}}, color);
}

TextField::Line TextField::LaidOut() {
    const BoxStyle& look = Theme::BoxOf(style.empty() ? "field" : style);
    const Box box = rect->LocalBox().Inside(look.padding);
    const TextStyle& letters = Theme::TextOf(textStyle.empty() ? look.text : textStyle);
    TextRequest request;
    request.text = text;
    if (masked) {
        request.text.clear();
        for (std::size_t i = 0; i < ToCharacters(text).size(); ++i) request.text += "\u2022";
    }
    if (text.empty() && !HasFocus()) {
        const std::string translated = Translations::Get(placeholder);
        request.text = translated.empty() ? placeholder : translated;
    }
    request.font = letters.font;
    request.size = letters.size;
    request.align = 0;
    request.wrap = request.rich = false;
    request.height = box.Size().y;
    const std::shared_ptr<TextLayout> layout = TextLayout::Make(request);

    const std::size_t before = ToCharacters(std::string_view(text).substr(0, std::min(cursor, text.size()))).size();
    const float at = before == 0 || layout->ends.empty() ? layout->start : layout->ends[std::min(before, layout->ends.size()) - 1];
    // No farther than the cursor needs: what was clicked stays below the pointer.
    const float room = box.Size().x - 4;
    scrolled = HasFocus() ? std::max({0.f, at - room, std::min({scrolled, at, layout->size.x - room})}) : 0;
    const float left = box.min.x - scrolled;
    return {layout, box, letters, left, left + at};
}

void TextField::Paint(Brush& brush) {
    const BoxStyle& look = Theme::BoxOf(style.empty() ? "field" : style);
    const bool focus = HasFocus();
    if (!interactable) brush.grey = 0.8f;
    const float light = interactable ? 1 : 0.82f;  // grey alone doesn't show on white
    brush.Layers(focus && !look.on.empty() ? look.on : look.layers, rect->LocalBox(), color * glm::vec4(glm::vec3(light), 1));

    const Line line = LaidOut();
    const Box& box = line.box;
    const TextStyle& letters = line.letters;
    const auto bar = [&](float from, float to, float alpha) {
        BoxLayer layer;
        layer.color = letters.color * glm::vec4(1, 1, 1, alpha);
        const float half = letters.size * 0.55f;
        brush.Shape(layer, {{from, box.Centre().y - half}, {to, box.Centre().y + half}});
    };
    const Box outside = brush.clip;
    const glm::vec2 low = brush.pose(box.min), high = brush.pose(box.max);
    brush.clip = brush.clip.Common({low, high});
    if (focus && selected) bar(line.left, line.left + line.layout->size.x, 0.25f);
    brush.Text(*line.layout, {line.left, box.max.y}, InkOf(letters, text.empty() && !focus ? glm::vec4(1, 1, 1, 0.5f) : glm::vec4(1)));
    constexpr double BLINK = 1.0;  // seconds
    if (focus && std::fmod(Time::real, BLINK) < BLINK * 0.6) bar(line.cursor, line.cursor + 3, 1);
    brush.clip = outside;
}

void Joystick::Paint(Brush& brush) {
    if (!finger && !fixed) return;
    const glm::vec2 centre = finger ? middle : rect->LocalBox().Centre();
    const glm::vec2 knob = centre + Direction() * radius;
    brush.Layers(Theme::BoxOf("stick").layers, {centre - radius, centre + radius}, color);
    brush.Layers(Theme::BoxOf("stick knob").layers, {knob - radius * 0.42f, knob + radius * 0.42f}, color);
}

}  // namespace engine
