#pragma once

#include "game/Prelude.h"

namespace game {

// Sells a hero for gems.
class ShopHeroCell : public Component {
public:
    int heroID = 0;
    int Price = 0;

    void Init();
};

}  // namespace game
