#include "game/shop/screen/ShopHeroCell.h"

#include "game/NotBuilt.h"

namespace game {

REGISTER(ShopHeroCell);

void ShopHeroCell::Init() { NotBuilt("ShopHeroCell.Init"); }

}  // namespace game
