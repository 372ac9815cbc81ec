#pragma once

#include "engine/motion/Tween.h"
#include "game/roster/minions/MinionDetailView.h"
#include "game/title/special/Countdown.h"

namespace game {

class CharacterCell;

// The card of an owned minion, with what can be done with it.
class PartyViewMinionDetailView : public MinionDetailView {
public:
    Ref<Text> DetailViewLevelText;
    Ref<Text> DetailViewProgressText;
    Ref<Image> DetailViewProgressFillImage;
    Ref<Object> DetailViewSpecialUpgradeGO;  // in place of the cards: an item's picture and count
    Ref<Button> DetailViewUseButton;
    Ref<Text> DetailViewUseButtonText;
    Ref<Button> DetailViewUpgradeButton;
    Ref<Text> DetailViewCostText;
    Ref<Object> UpgradePanel;
    Ref<Object> TimeLimitPanel;  // in its place while the minion is lent
    Ref<Text> TimeLimitText;
    Ref<Object> ExpeditionUsingPanel;
    Ref<ClipPlayer> UpgradeAnimation;

    void RefreshView(const Ref<CharacterCell>& cell, bool init);  // false: after a change
    void RefreshView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel) override;
    float GetTopRectY(bool isDown) const override { return isDown ? -288 : -238; }
    float GetUIBoxHeight(bool extended) const override { return extended ? 1350 : 1140; }

    void UpgradeButtonOnClick();
    void DecomposeButtonOnClick();
    void UseButtonOnClick();

    void OnEnable() override { StartCountdown(); }  // it stood still while a slot was chosen
    void OnPause(bool) override { StartCountdown(); }
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void ShowOpening();
    void ShowChange();
    void ShowPrice();
    float Progress() const;
    void StartCountdown();

    Ref<CharacterCell> cachedCell;
    std::shared_ptr<MinionScriptData> minion;
    std::string upgradeFailMessage;       // a term; empty: a level-up is possible
    std::optional<Countdown> remainTime;  // of its loan
    Tween filling;
};

}  // namespace game
