#pragma once

#include "game/Prelude.h"

namespace game {

// The smith of the Fuse page, beside his animator. He swings his hammer whenever the screen is touched.
class DwarfAnimController : public Component {
public:
    bool isAttacking = false;

    void activateTrails(bool state);

    void OnEnable() override;
    void OnUpdate() override;

private:
    Routine Swing();
};

}  // namespace game
