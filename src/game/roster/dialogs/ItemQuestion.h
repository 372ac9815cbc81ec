#pragma once

#include <memory>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class Equipment;
class EquipmentCell;

// A pop-up that asks before an item is used up. It holds the item itself: the cell that it came from may show another one by now.
class ItemQuestion : public PopUpViewBase {
public:
    Ref<Text> EqNameText;
    Ref<EquipmentCell> EqIconContainer;

    void ConfirmButton();
    void Describe(Fields& f) override;

protected:
    void Ask(const std::shared_ptr<Equipment>& item, std::function<void()> confirmed);

private:
    std::function<void()> confirmCB;
};

}  // namespace game
