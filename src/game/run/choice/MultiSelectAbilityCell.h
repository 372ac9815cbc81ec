#pragma once

#include "game/run/choice/AbilityIcon.h"

namespace game {

// An ability in the choice before a trial.
class MultiSelectAbilityCell : public AbilityIcon {
public:
    Ref<Text> AbilityNameText;
    Ref<Object> SelectedRing;
    Ref<Object> RepeatSelectObject;  // of an ability that can be chosen several times
    Ref<Image> RepeatSelectHighlightImage;
    Ref<Text> RepeatSelectCountText;
    Ref<Object> LockObject;          // a chosen one excludes it
    Ref<Object> NotAvailableObject;  // all picks are made
    int selectedCount = 0;

    void Init(const std::shared_ptr<AbilityScriptableObject>& ability) override;
    void Select();
    void Cancel();
    void SetLock(bool isLocked);
    void SetSelectable(bool isSelectable);  // nothing while it is locked
    void UpdateNonSelectedCell();

    // --- Its buttons ---
    void IconOnClick() override;
    void LockIconOnClick();
    void NotAvailableLayerOnClick();

    void Describe(Fields& f) override;

private:
    void Refresh();
};

}  // namespace game
