#pragma once

#include "game/Prelude.h"

namespace game {

// Offers stamina for gems or an advert.
class GetStaminaView : public Component {
public:
    static inline Ref<GetStaminaView> instance;

    void UpdateUI();
};

}  // namespace game
