#pragma once

#include "game/Prelude.h"

namespace game {

// Which parts of the shop the season hides.
struct ShopAvailableSetting {
    bool isHidePickUp = false;
    bool isHideEquipmentMPStore = false;
    bool isHideMinionMPStore = false;
    bool isHideEmeraldMPStore = true;

    void HideAll() { isHidePickUp = isHideEquipmentMPStore = isHideMinionMPStore = isHideEmeraldMPStore = true; }
    void Describe(Fields& f);
};

}  // namespace game
