#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

// A pop-up that the back key closes. Whoever opens one calls Init() once it is set up.
class PopUpViewBase : public Component {
public:
    bool isTitlePopUpEvent = false;  // opened by the title scene's queue, which is told when it closes

    virtual void Init();
    virtual void ClosePopUp();

    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
