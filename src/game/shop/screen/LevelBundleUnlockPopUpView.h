#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Tells of the bundle that a new player level offers.
class LevelBundleUnlockPopUpView : public PopUpViewBase {
public:
    void Init() override;
};

}  // namespace game
