#include "game/roster/dialogs/DismantleConfirmView.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/roster/equipment/EquipmentViewController.h"

namespace game {

REGISTER(DismantleConfirmView);

void DismantleConfirmView::Init(const std::shared_ptr<Equipment>& item) {
    Ask(item, [item] { EquipmentViewController::instance->Dismantle(item); });
    GainCoinText->text = ToText(item->GetDismantleCoin());
    GainStoneText->text = ToText(item->GetDismantleStone());
    GainMPText->text = ToText(item->GetDismantleMP());
    RareEqWarningObj->SetActive(item->rare > Equipment::Rare::Normal);
}

void DismantleConfirmView::Describe(Fields& f) {
    ItemQuestion::Describe(f);
    FIELDS(GainCoinText, GainStoneText, GainMPText, RareEqWarningObj);
}

}  // namespace game
