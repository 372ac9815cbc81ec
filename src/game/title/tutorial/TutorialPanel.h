#pragma once

#include "game/Prelude.h"

namespace game {

// One page of a tutorial: what the guide says, and a ring around the control that is meant.
class TutorialPanel : public Component {
public:
    std::string target;        // name of a button on the screen behind; empty, or not seen: nothing is pointed at
    Ref<Object> targetObject;  // set by the tutorial where no name tells it
    Ref<Rect> ring;
    Ref<Rect> speech;  // keeps to the half of the screen that the ring isn't in

    void OnLateUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
