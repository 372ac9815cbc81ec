#pragma once

#include "game/Prelude.h"

namespace game {

// A place in the party that nobody takes.
class CharacterEmptyCell : public Component {
public:
    void OnClickHandle();
};

}  // namespace game
