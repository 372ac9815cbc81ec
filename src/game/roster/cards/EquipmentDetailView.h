#pragma once

#include "game/roster/cards/EquipmentBriefView.h"

namespace game {

// The card of an owned item, with what can be done with it.
class EquipmentDetailView : public EquipmentBriefView {
public:
    void UseButtonOnClick();
};

}  // namespace game
