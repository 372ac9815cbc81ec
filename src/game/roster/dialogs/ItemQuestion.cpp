#include "game/roster/dialogs/ItemQuestion.h"

#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/cards/EquipmentCell.h"

namespace game {

void ItemQuestion::Ask(const std::shared_ptr<Equipment>& item, std::function<void()> confirmed) {
    Init();
    confirmCB = std::move(confirmed);
    EqIconContainer->Init(item, /*equiping=*/false, /*isFusing=*/false, /*applyEffect=*/false);
    EqNameText->SetTerm("EQ_" + item->DataTree()->Name);
    EqNameText->color = ItemColour(item->rare);
}

void ItemQuestion::ConfirmButton() {
    const std::function<void()> confirmed = std::exchange(confirmCB, {});
    ClosePopUp();
    if (confirmed) confirmed();
}

void ItemQuestion::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(EqNameText, EqIconContainer);
    CALLS(ConfirmButton);
}

}  // namespace game
