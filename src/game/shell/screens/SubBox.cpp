#include "game/shell/screens/SubBox.h"

namespace game {

REGISTER(SubBox);

void SubBox::Show() { object->SetActive(true); }

void SubBox::Close() {
    if (!IsShown()) return;
    object->SetActive(false);
    closed.Invoke();
}

// The entry follows the object, so that none is left behind when the screen around the box is hidden.
void SubBox::OnEnable() {
    back.Push(this, [this] { Close(); });
}

void SubBox::OnDisable() { back.Pop(); }

void SubBox::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(closed);
    CALLS(Show, Close);
    f.Call("ClosePopUp", &SubBox::Close);
}

}  // namespace game
