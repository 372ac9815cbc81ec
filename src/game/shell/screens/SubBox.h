#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

// A box within a screen, hidden at first: a question, a list, a message. While it is shown, the back key closes it.
// So do controls within it that call "Close" or "ClosePopUp", as the one of a pop-up's frame does.
class SubBox : public Component {
public:
    Event<> closed;  // by Close(), whoever called it

    void Show();   // again while it is shown: nothing
    void Close();  // while it is hidden: nothing
    bool IsShown() const { return object->ActiveSelf(); }

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
