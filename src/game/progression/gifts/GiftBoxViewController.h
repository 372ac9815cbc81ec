#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class GiftBoxViewController : public PopUpViewBase {
public:
    static inline Ref<GiftBoxViewController> instance;

    void Refresh();

    void OnCreate() override;
};

}  // namespace game
