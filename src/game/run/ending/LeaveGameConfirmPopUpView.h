#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Asks whether the player really leaves the run. A raid ends with what was reached so far.
class LeaveGameConfirmPopUpView : public PopUpViewBase {
public:
    Ref<Text> LeaveGameMessageText;

    void Init() override;
    void QuitGameConfirm();

    void Describe(Fields& f) override;
};

}  // namespace game
