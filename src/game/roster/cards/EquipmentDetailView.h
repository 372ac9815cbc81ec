#pragma once

#include "game/roster/cards/EquipmentBriefView.h"
#include "game/title/special/Countdown.h"

namespace game {

// The card of an owned item, with what can be done with it. Of another player's item it only tells.
class EquipmentDetailView : public EquipmentBriefView {
public:
    Ref<Object> DecoDescViewObj;  // its potentials
    Ref<Text> DecoDescLabel;
    Ref<Button> UseButton;
    Ref<Text> UseButtonText;
    Ref<Object> UpgradePanel;
    Ref<Button> UpgradeButton;
    Ref<Text> UpgradeCostText, RequireStoneText;
    Ref<Object> TimeLimitPanel;  // in the place of the upgrade, for an item that is lent
    Ref<Text> TimeLimitText;

    using EquipmentBriefView::Init;
    void Init(const std::shared_ptr<Equipment>& eq, bool equiping, const Ref<EquipmentCell>& _selectedCell, bool isMyEquipment) override;
    void Refresh() override;

    void UseButtonOnClick();
    void UpgradeButtonOnClick();
    void DismantleOnClick();
    void CloseView() override;

    void OnUpdate() override;
    void OnPause(bool paused) override;
    void Describe(Fields& f) override;

protected:
    void SetUpSetEffectText() override;

private:
    void ShowPrice();
    void ShowPotentials();
    void StartCountdown();

    bool isMine = false;
    bool isTimeLimited = false;
    Countdown remainTime;
};

}  // namespace game
