#pragma once

#include "game/Prelude.h"

namespace game {

// A place in the party that nobody takes.
class CharacterEmptyCell : public Component {
public:
    int emptyIndex = 0;  // the party slot

    void OnClickHandle();
    void Describe(Fields& f) override;
};

}  // namespace game
