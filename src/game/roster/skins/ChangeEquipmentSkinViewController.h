#pragma once

#include "game/data/equipment/Equipment.h"

namespace game {

class ChangeEquipmentSkinViewController : public Component {
public:
    // The slot of a part for the leading hero; of two accessories or rings the free one.
    static int getPartIndex(Equipment::Part part);
};

}  // namespace game
