#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class Equipment;

// An element of a list of items, beside its EquipmentCell.
class EquipItemView : public Component {
public:
    enum class Mode { Equip, Fuse, Skin };

    void SetData(const std::shared_ptr<Equipment>& item, Mode mode);
};

}  // namespace game
