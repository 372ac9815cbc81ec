// Finds texts that a player can't read as a whole, since another widget is painted over a part of them.
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/text/Texts.h"
#include "engine/views/painting/Brush.h"
#include "engine/views/widgets/ScrollView.h"
#include "player/script/Script.h"

namespace script {

using namespace engine;

namespace {
using Painted = Brush::Painted;

Box Shrunk(const Box& box, float share, float most) {
    const glm::vec2 edge = glm::min(box.Size() * share, glm::vec2(most));
    return {box.min + edge, box.max - edge};
}

// Is it a page, a pop-up or a cover, that hides what lies behind?
bool IsGround(const Painted& painted) {
    const glm::vec2 screen{Screen::WIDTH, Screen::Height()}, size = painted.box.Common({{0, 0}, screen}).Size();
    return !painted.isLetter && painted.alpha > 0.1f && size.x * size.y > 0.4f * screen.x * screen.y;
}

// A list may go on below a bar.
bool IsScrolledUnder(const Object& text, const Object& over) {
    const Ref<ScrollView> list = text.GetComponentInParent<ScrollView>();
    return list && !over.IsUnder(list->object);
}

// Letters that are written over others, or that lie half below the edge of another widget.
bool Hides(const Painted& over, const Painted& letter) {
    constexpr float SEEN = 0.4f;  // alpha
    if (over.object == letter.object || over.alpha < SEEN || IsScrolledUnder(*letter.object, *over.object)) return false;
    if (over.isLetter) return Shrunk(over.box, 0.15f, 8).Meets(Shrunk(letter.box, 0.15f, 8));
    const glm::vec2 hidden = glm::max(over.box.Common(letter.box).Size(), glm::vec2(0)), size = letter.box.Size();
    return hidden.x * hidden.y > 0.55f * size.x * size.y;  // a stroke through it hides nothing
}

struct Covered {
    const Object* by = nullptr;
    bool byLetter = false;
    int hidden = 0, letters = 0;

    // What is hidden as a whole is meant to be: a row below its shade, a picture's caption behind its sign.
    // Less than a fifth is no more than a full stop under a stroke.
    bool IsFault() const { return hidden * 5 > letters && (byLetter || hidden < letters); }
};

OrderedMap<const Object*, Covered> CoveredTexts() {
    const std::vector<Painted> painted = Brush::OnScreen();
    const Box screen{{0, 0}, {Screen::WIDTH, Screen::Height()}};
    const auto ground = std::find_if(painted.rbegin(), painted.rend(), &IsGround).base();
    OrderedMap<const Object*, Covered> texts;
    for (auto letter = ground; letter != painted.end(); ++letter) {
        if (!letter->isLetter || letter->alpha < 0.4f || !letter->box.Meets(screen)) continue;
        Covered& text = texts[letter->object];
        ++text.letters;
        const auto over = std::find_if(letter + 1, painted.end(), [&](const Painted& later) { return Hides(later, *letter); });
        if (over == painted.end()) continue;
        ++text.hidden;
        text.byLetter |= over->isLetter;
        text.by = over->object;
    }
    return texts;
}

void CheckReadable(Words&) {
    std::string hidden;
    for (const auto& [text, covered] : CoveredTexts())
        if (covered.IsFault())
            hidden +=
                "\n    " + text->Path() + " lies under " + covered.by->Path() + Format(" ({0} of {1})", covered.hidden, covered.letters);
    if (!hidden.empty()) throw std::runtime_error("texts can't be read as a whole:" + hidden);
}

const Command readable("readable", &CheckReadable);
}  // namespace

}  // namespace script
