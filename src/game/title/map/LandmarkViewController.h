#pragma once

#include "game/Prelude.h"

namespace game {

// The title scene's backdrop.
class LandmarkViewController : public Component {
public:
    void Init();
};

}  // namespace game
