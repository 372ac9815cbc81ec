#pragma once

#include "game/Prelude.h"

namespace game {

// Lies along its parent's lower edge, and makes all in it smaller where the screen is too short for it.
class ShrinkToFit : public Component {
public:
    float height = 0;     // units that it needs at full size
    float freeAbove = 0;  // units of its parent that it keeps out of
    // Its children stand in a column of four on each side. Where that is too high, the lower two stand beside the upper two, and
    // this is kept free above them; 0: they never do.
    float freeAboveFolded = 0;
    Ref<Object> unfolded;  // lies over them while it is shown, and stays as it is

    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    void Fold(bool folds);

    bool isFolded = false;
};

}  // namespace game
