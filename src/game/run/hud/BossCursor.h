#pragma once

#include "game/Prelude.h"

namespace game {

// An arrow at the edge of the screen towards a boss that is beyond it.
class BossCursor : public Component {
public:
    Ref<Object> boss;
    Ref<Object> rotateBase;  // points upwards when it isn't turned
    Ref<Image> iconImage;
    Ref<Image> arrowImage;

    void UpdateCursor();

    void Describe(Fields& f) override;
};

}  // namespace game
