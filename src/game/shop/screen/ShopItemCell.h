#pragma once

#include "game/Prelude.h"

namespace game {

// A product that is sold for real money.
class ShopItemCell : public Component {
public:
    void Init();
};

}  // namespace game
