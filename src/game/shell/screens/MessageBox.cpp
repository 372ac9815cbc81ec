#include "game/shell/screens/MessageBox.h"

#include "engine/content/Content.h"
#include "engine/motion/Tween.h"
#include "engine/text/Texts.h"
#include "engine/views/widgets/Text.h"

namespace game {

REGISTER(MessageBox);

void MessageBox::OnStart() {
    object->SetLocalScale(0.6f);
    Tween::Scale(object, 1, 0.25f).Ease(Ease::OutBack).RealTime();
    StartRoutine(GoAway());
}

Routine MessageBox::GoAway() {
    constexpr float FADE = 0.3f, LEAST = 2;  // seconds
    const float seconds = showTime > 0 ? showTime : std::max(SecondsToRead(GetComponentInChildren<Text>()->text), LEAST);
    co_await RealSeconds(seconds - FADE);
    Tween::Fade(object, 0, FADE).RealTime();
    co_await RealSeconds(FADE);
    if (!Content::ReleaseInstance(object)) Destroy(object);
}

void MessageBox::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(showTime);
}

}  // namespace game
