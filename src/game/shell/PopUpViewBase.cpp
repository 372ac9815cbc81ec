#include "game/shell/PopUpViewBase.h"

#include "engine/content/Content.h"
#include "game/shell/AudioManager.h"
#include "game/title/TitleViewMenuManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<PopUpViewBase>("PopUpViewBase");

void PopUpViewBase::Init() { back.Push(this, [this] { ClosePopUp(); }); }

void PopUpViewBase::ClosePopUp() {
    back.Pop();
    if (isTitlePopUpEvent && TitleViewMenuManager::instance) TitleViewMenuManager::instance->ClosePopUpEvent();
    if (!Content::ReleaseInstance(object)) object->SetActive(false);        // it belongs to the scene and opens again
    if (AudioManager::instance) AudioManager::instance->PlayUIButtonSound();
}

void PopUpViewBase::Describe(Fields& f) {
    Component::Describe(f);
    f("isTitlePopUpEvent", isTitlePopUpEvent);
    f.Call("ClosePopUp", &PopUpViewBase::ClosePopUp);
}

} // namespace game
