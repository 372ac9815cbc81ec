#pragma once

#include "game/Prelude.h"

namespace game {

// Runs a text's colour through the rainbow and back.
class RainbowText : public Component {
public:
    Ref<Text> uiText;
    float speed = 3;  // seconds from one end to the other

    static float HueAt(double seconds, float speed);  // 0 to 1

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
