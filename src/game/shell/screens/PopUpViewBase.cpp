#include "game/shell/screens/PopUpViewBase.h"

#include "engine/content/Content.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(PopUpViewBase);

void PopUpViewBase::Init() {
    back.Push(this, [this] { ClosePopUp(); });
}

void PopUpViewBase::ClosePopUp() {
    back.Pop();
    if (isTitlePopUpEvent && TitleViewMenuManager::instance) TitleViewMenuManager::instance->ClosePopUpEvent();
    if (!Content::ReleaseInstance(object)) object->SetActive(false);  // it belongs to the scene and opens again
}

void PopUpViewBase::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(isTitlePopUpEvent);
    CALLS(ClosePopUp);
}

}  // namespace game
