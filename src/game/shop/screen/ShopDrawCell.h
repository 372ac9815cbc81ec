#pragma once

#include "game/Prelude.h"

namespace game {

// A chest of the shop.
class ShopDrawCell : public Component {
public:
    void FreeChestDraw();
};

}  // namespace game
