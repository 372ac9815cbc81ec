#include "game/roster/cards/EquipmentDetailView.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/EquipmentSet.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/dialogs/DismantleEquippingConfirmView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(EquipmentDetailView);

void EquipmentDetailView::Init(const std::shared_ptr<Equipment>& eq, bool equiping, const Ref<EquipmentCell>& _selectedCell,
                               bool isMyEquipment) {
    isMine = isMyEquipment;
    isTimeLimited = isMine && Items::IsLent(*eq);
    EquipmentBriefView::Init(eq, equiping, _selectedCell, isMyEquipment);

    TimeLimitPanel->SetActive(isTimeLimited);
    UpgradePanel->SetActive(isMine && !isTimeLimited);
    UseButton->object->Parent()->SetActive(isMine);
    if (!isMine) return;
    UseButtonText->SetTerm(equiping ? "Unequip" : "Equip");
    UseButton->interactable = EquipmentViewController::CanUse(*eq);
    if (isTimeLimited) StartCountdown();
}

void EquipmentDetailView::Refresh() {
    EquipmentBriefView::Refresh();
    ShowPotentials();
    if (isMine) ShowPrice();
}

void EquipmentDetailView::ShowPrice() {
    constexpr glm::vec4 ENOUGH(1), TOO_FEW(1, 0, 0, 1), AT_THE_END(0.5f, 0.5f, 0.5f, 1);
    const int stones = Save().eq_enhancementStone;
    UpgradeButton->interactable = Items::CanUpgrade(*equipment);
    if (Items::HasHighestLevel(*equipment)) {
        RequireStoneText->text = Format("{0}/-", stones);
        UpgradeCostText->text = "-";
        RequireStoneText->color = UpgradeCostText->color = AT_THE_END;
        return;
    }
    RequireStoneText->text = Format("{0}/{1}", stones, equipment->UpgradeStone());
    RequireStoneText->color = stones < equipment->UpgradeStone() ? TOO_FEW : ENOUGH;
    UpgradeCostText->text = ToText(equipment->UpgradeCost());
    UpgradeCostText->color = Save().iap_coin < equipment->UpgradeCost() ? TOO_FEW : ENOUGH;
}

static std::string PotentialLine(const Equipment& item, std::size_t slot) {
    const auto dim = [](const char* term) { return "<color=#666666>" + Translations::Get(term) + "</color>"; };
    if (item.rare != Equipment::Rare::Mythic || !Items::HasHighestLevel(item)) return dim("CardMenu_Title_CantBeReveal");
    std::shared_ptr<AbilityScriptableObject> ability;
    if (slot >= item.upgrade.size() || !item.upgrade[slot].HasAbility(ability)) return dim("CardMenu_Title_NoBreakthroughSkill");
    return item.DataTree()->AbilityDescription(ability, Equipment::LEVEL_BOUND.back(), static_cast<int>(item.rare)) + HeroNote(*ability);
}

void EquipmentDetailView::ShowPotentials() {
    DecoDescViewObj->SetActive(dataTree->potentialCount > 0);
    DecoDescLabel->text.clear();
    for (int slot = 0; slot < dataTree->potentialCount; ++slot)
        DecoDescLabel->text += (slot > 0 ? "\n" : "") + PotentialLine(*equipment, slot);
}

void EquipmentDetailView::SetUpSetEffectText() {
    const std::shared_ptr<EquipmentSet> set = equipment ? equipment->EquipmentSet() : nullptr;
    if (!set) return EquipmentBriefView::SetUpSetEffectText();
    SetEffectText->text = set->GetDescription(/*isDetailView=*/true);
    SetLockView->SetActive(equipment->rare < set->MinRarity);
}

// --- A loan ---

void EquipmentDetailView::StartCountdown() {
    const std::optional<DateTime> end = GameManager::EndOfLoan(Save().eq_timeLimitEquipments.Get(equipment->ID));
    if (end) remainTime.Start(*end);
    remainTime.Advance(0, TimeLimitText, "TimeLeft");
}

void EquipmentDetailView::OnUpdate() {
    if (!isTimeLimited) return;
    remainTime.Advance(Time::delta, TimeLimitText, "TimeLeft");
    if (!remainTime.IsRunning()) CloseView();
}

void EquipmentDetailView::OnPause(bool paused) {
    if (!paused && remainTime.IsRunning()) StartCountdown();
}

// --- Buttons ---

void EquipmentDetailView::UseButtonOnClick() {
    EquipmentViewController::instance->CheckToEquip();
    CloseView();
}

void EquipmentDetailView::UpgradeButtonOnClick() { EquipmentViewController::instance->Upgrade(); }

void EquipmentDetailView::DismantleOnClick() {
    if (isTimeLimited) return ReferenceAssets::instance->DisplayFailureMessage("Msg_CannotDismantleTimeLimitEq", /*isSuccess=*/false);
    const auto ask = [item = equipment] { EquipmentViewController::instance->DisplayDismantleConfirmView(item); };
    if (equipment->EquippingByAny().empty()) return ask();
    const auto fill = [item = equipment, ask](DismantleEquippingConfirmView& view) {
        view.Init(item, "Msg_DismantleEquipingEq", ask, item->EquippingByAny());
    };
    OpenPopUp<DismantleEquippingConfirmView>("EquipmentRemoveWarningPopUp", this, fill);
}

// Its lock or its level may have changed what the lists show, and what may lie on the anvil.
void EquipmentDetailView::CloseView() {
    EquipmentBriefView::CloseView();
    if (!isMine) return;
    EquipmentViewController::instance->selectedEquipment = nullptr;
    EquipmentViewController::instance->Refresh();
}

void EquipmentDetailView::Describe(Fields& f) {
    EquipmentBriefView::Describe(f);
    FIELDS(DecoDescViewObj, DecoDescLabel, UseButton, UseButtonText, UpgradePanel, UpgradeButton, UpgradeCostText, RequireStoneText,
           TimeLimitPanel, TimeLimitText);
    CALLS(UseButtonOnClick, UpgradeButtonOnClick, DismantleOnClick);
}

}  // namespace game
