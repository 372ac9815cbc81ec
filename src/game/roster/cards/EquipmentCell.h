#pragma once

#include "game/roster/cards/EquipmentIcon.h"

namespace game {

class Equipment;

// An owned item in a list.
class EquipmentCell : public EquipmentIcon {
public:
    std::shared_ptr<Equipment> equipment;

    void OnClickHandle();
};

}  // namespace game
