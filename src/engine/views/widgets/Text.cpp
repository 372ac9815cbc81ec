#include "engine/views/widgets/Text.h"

#include "engine/Engine.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/layout/Layout.h"
#include "engine/views/letters/CharacterKind.h"
#include "engine/views/letters/TextLayout.h"
#include "engine/views/painting/Theme.h"

namespace engine {

namespace {
REGISTER(Text);

std::vector<Text*> texts;  // all that are alive, for the look at what changed
bool listening = false;    // to changes of the language; the event is emptied when the world ends
const FrameHook end(Stage::Shutdown, 0, [] { listening = false; });
}  // namespace

void Text::OnCreate() {
    Widget::OnCreate();
    texts.push_back(this);
    if (!std::exchange(listening, true))
        Translations::changed.Add([] {
            for (Text* text : texts) text->Translate();
        });
    if (!term.empty() && text == Translation()) translated = text;  // a copy of one that followed its term
    Translate();
}

void Text::OnDestroy() { std::erase(texts, this); }

void Text::SetTerm(std::string next, std::vector<std::string> with) {
    term = std::move(next);
    arguments = std::move(with);
    translated = text;
    Translate();
    if (term.empty()) text.clear();
}

std::string Text::Translation() const {
    const std::string found = Translations::Get(term);
    return FormatWith(found.empty() ? term : found, {arguments.begin(), arguments.end()});
}

void Text::Translate() {
    if (!term.empty() && text == translated) text = translated = Translation();
}

bool Text::IsAsMade(const Made& m, float width, float height) const {
    return m.width == width && m.height == height && m.size == size && m.shrinkTo == shrinkTo && m.align == align &&
           m.vertical == vertical && m.rich == rich && m.wrap == wrap && m.theme == Theme::version && m.text == text && m.style == style;
}

const TextLayout& Text::LaidOut(float width, float height) {
    Known& slot = known[height == Rect::AUTO ? 0 : 1];
    if (slot.layout && IsAsMade(slot.made, width, height)) return *slot.layout;
    const TextStyle& look = Theme::TextOf(style);
    slot.made = {text, style, size, width, height, shrinkTo, align, vertical, rich, wrap, Theme::version};
    TextRequest request;
    request.text = text;
    request.font = look.font;
    request.size = size > 0 ? size : look.size;
    request.lineHeight = look.lineHeight;
    request.width = width > 0 ? width : -1;
    request.height = height > 0 ? height : -1;
    request.shrinkTo = height == Rect::AUTO ? 0 : shrinkTo;
    request.align = static_cast<int>(align);
    request.vertical = static_cast<int>(vertical);
    request.rich = rich;
    request.wrap = wrap;
    request.upperCase = look.upperCase;
    slot.layout = TextLayout::Make(request);
    return *slot.layout;
}

glm::vec2 Text::NaturalSize(float width) { return LaidOut(width, Rect::AUTO).size; }

std::string Text::Plain() {
    const TextLayout& layout = LaidOut(rect->Size().x, rect->Size().y);
    std::string plain;
    for (const TextLayout::Line& line : layout.lines) {
        if (!plain.empty()) plain += '\n';
        plain += FromCharacters(std::u32string_view(layout.plain).substr(line.firstCharacter, line.endCharacter - line.firstCharacter));
    }
    return plain;
}

int Text::LineCount() { return static_cast<int>(LaidOut(rect->Size().x, rect->Size().y).lines.size()); }

bool Text::Changed() {
    if (seenText == text && seenSize == size) return false;
    seenText = text;
    seenSize = size;
    return true;
}

void Layout::LookAtTexts() {
    for (Text* text : texts)
        if (text->object->Active() && text->Changed()) Changed(*text->object);
}

void Text::Describe(Fields& f) {
    FIELDS(text);
    Widget::Describe(f);
    FIELDS(term, style, size, align, vertical, rich, wrap, shrinkTo, outline, outlineColor, lowerColor, arguments);
    if (f.Reading() && rect) Translate();
}

}  // namespace engine
