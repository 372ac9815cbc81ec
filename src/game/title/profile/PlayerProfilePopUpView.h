#pragma once

#include "game/Prelude.h"

namespace game {

// The player's profile, to be edited.
class PlayerProfilePopUpView : public Component {
public:
    void Init();
};

}  // namespace game
