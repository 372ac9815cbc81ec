#pragma once

#include "game/Prelude.h"

namespace game {

// One page of a tutorial: what the guide says, a ring around the control that is meant, and what the page does to the screens
// behind it as it comes and goes.
class TutorialPanel : public Component {
public:
    Event<> shown, left;
    std::string target;        // name of a button on the screen behind; empty, or not seen: nothing is pointed at
    Ref<Object> targetObject;  // set by the tutorial where no name tells it
    Ref<Rect> ring;
    Ref<Rect> speech;  // keeps to the half of the screen that the ring isn't in
    Ref<Object> hint;  // to tap on; a ring says that by itself. None: only a button leads on

    void PressTarget();  // as the player would, whose input is held; nothing when there is none

    void OnLateUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
