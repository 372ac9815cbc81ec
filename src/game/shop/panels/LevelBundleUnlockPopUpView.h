#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Tells of the bundle that a new player level offers.
class LevelBundleUnlockPopUpView : public PopUpViewBase {
public:
    Ref<Object> imageContainer;

    void Init() override;
    void GoToShop();

    void Describe(Fields& f) override;
};

}  // namespace game
