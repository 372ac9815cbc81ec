#include "game/title/tutorial/TutorialPanel.h"

#include "engine/drawing/Screen.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "engine/views/painting/Box.h"

namespace game {

REGISTER(TutorialPanel);

static Ref<Object> SeenButtonNamed(const std::string& name) {
    for (const Ref<Button>& button : FindAll<Button>())
        if (button->object->name == name && Finger::IsSeen(button->object)) return button->object;
    return nullptr;
}

// The screens behind load and move, so it looks anew in every frame.
void TutorialPanel::OnLateUpdate() {
    constexpr float AROUND = 14, SPEECH_SHIFT = 420, EDGE = 20, HINT_ROOM = 70;  // units
    constexpr float LOW = 0.44f;  // of the screen's height; what belongs to a control near the middle stands above it
    if (!targetObject && !target.empty()) targetObject = SeenButtonNamed(target);
    const bool points = targetObject && Finger::IsSeen(targetObject);
    const bool pointed = ring->object->ActiveSelf();
    ring->object->SetActive(points);
    if (hint) hint->SetActive(!points);
    if (!points) {  // the lowest ones would leave the shortest screens
        const float lowest = (speech->Size().y - Screen::Height()) / 2 + (hint ? HINT_ROOM : EDGE);
        if (speech->Position().y < lowest) speech->SetPosition({0, lowest});
        return;
    }
    const Box box = targetObject->GetComponent<Rect>()->ScreenBox();
    const glm::vec2 centre = (box.min + box.max) / 2.f, size = box.Size() + 2 * AROUND;
    if (ring->Size() != size) ring->SetSize(size);
    ring->object->SetPosition({centre, 0});
    if (pointed && !speech->ScreenBox().Meets(box)) return;  // it doesn't jump while a page slides in
    speech->SetPosition({0, centre.y > Screen::Height() * LOW ? -SPEECH_SHIFT : SPEECH_SHIFT});
}

void TutorialPanel::PressTarget() {
    const Ref<Button> button = targetObject ? targetObject->GetComponent<Button>() : nullptr;
    if (button) button->click.Invoke();
}

void TutorialPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(shown, left, target, ring, speech, hint);
    CALLS(PressTarget);
}

}  // namespace game
