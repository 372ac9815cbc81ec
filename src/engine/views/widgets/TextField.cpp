#include "engine/views/widgets/TextField.h"

#include "engine/Engine.h"
#include "engine/views/input/Input.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/TextLayout.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
REGISTER(TextField);
Ref<TextField> focused;
}  // namespace

Ref<TextField> Input::Focused() { return focused && focused->IsActive() ? focused : nullptr; }

bool TextField::HasFocus() const { return Input::Focused() == this; }

void TextField::Focus() {
    selected = false;
    if (!interactable || HasFocus()) return;
    if (const Ref<TextField> other = Input::Focused()) other->EndFocus();
    focused = this;
    cursor = text.size();
}

void TextField::EndFocus() {
    if (focused != this) return;
    focused = nullptr;
    ended.Invoke(text);
}

void TextField::OnDisable() { EndFocus(); }

void TextField::OnPointerClick(const Pointer& pointer) {
    const Line line = LaidOut();  // as it was seen: the focus moves a long text
    Focus();
    cursor = 0;
    std::vector<float> places = line.layout->ends;
    places.insert(places.begin(), line.layout->start);
    const auto distance = [x = rect->ToLocal(pointer.position).x - line.left](float place) { return std::abs(place - x); };
    const auto nearest = std::ranges::min_element(places, {}, distance);
    MoveCursor(static_cast<int>(nearest - places.begin()));
}

void TextField::Type(const std::string& typed) {
    std::string accepted;
    int count = selected ? 0 : static_cast<int>(ToCharacters(text).size());
    for (char32_t character : ToCharacters(typed)) {
        if (character < 32 || character == 127 || (limit > 0 && count >= limit)) continue;
        if (digitsOnly && (character < U'0' || character > U'9')) continue;
        if (filter && !filter(character)) continue;
        accepted += FromCharacters({&character, 1});
        ++count;
    }
    if (accepted.empty()) return;
    if (std::exchange(selected, false)) text.clear();
    cursor = std::min(cursor, text.size());
    text.insert(cursor, accepted);
    cursor += accepted.size();
    changed.Invoke(text);
}

void TextField::SelectAll() {
    cursor = text.size();
    selected = true;
}

void TextField::MoveCursor(int characters) {
    cursor = std::min(cursor, text.size());
    if (std::exchange(selected, false) && characters < 0) cursor = 0;
    const auto isInside = [this] { return cursor < text.size() && (static_cast<unsigned char>(text[cursor]) & 0xC0) == 0x80; };
    for (; characters < 0 && cursor > 0; ++characters) do
            --cursor;
        while (cursor > 0 && isInside());
    for (; characters > 0 && cursor < text.size(); --characters) do
            ++cursor;
        while (isInside());
}

void TextField::Erase() {
    cursor = std::min(cursor, text.size());
    const std::size_t end = cursor;
    MoveCursor(-1);
    if (cursor == end) return;
    text.erase(cursor, end - cursor);
    changed.Invoke(text);
}

void TextField::EraseNext() {
    if (!selected) {
        if (cursor >= text.size()) return;
        MoveCursor(1);
    }
    Erase();
}

glm::vec2 TextField::NaturalSize(float width) {
    const BoxStyle& box = Theme::BoxOf(style.empty() ? "field" : style);
    return {width == Rect::AUTO ? box.width : width, box.height};
}

void TextField::Describe(Fields& f) {
    FIELDS(text);
    Image::Describe(f);
    FIELDS(placeholder, textStyle, masked, digitsOnly, interactable, limit, changed, ended, entered);
}

}  // namespace engine
