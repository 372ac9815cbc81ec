#pragma once

#include <string>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// The buttons that an event's button unfolds.
class EventButtonPanelController : public PopUpViewBase {
public:
    Ref<Rect> ButtonContainer;  // moves beside the event's button; may be none
    Ref<Button> DungeonButton;
    std::vector<Ref<Group>> buttonCanvasGroups;  // the panel's clip fades them in

    using PopUpViewBase::Init;
    void Init(const std::string& eventKey, float buttonsY);  // units; where that button begins above the lower edge of the screen
    void DungeonButtonOnClick();
    void BossLoopDungeonButtonOnClick();
    void ShopButtonOnClick();
    void HidePanel() { ClosePopUp(); }

    void Describe(Fields& f) override;

private:
    std::string cachedEventKey;
};

}  // namespace game
