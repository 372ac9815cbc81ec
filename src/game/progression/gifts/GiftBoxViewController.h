#pragma once

#include "game/Prelude.h"

namespace game {

class GiftBoxViewController : public Component {
public:
    static inline Ref<GiftBoxViewController> instance;

    void Refresh();

    void OnCreate() override;
};

}  // namespace game
