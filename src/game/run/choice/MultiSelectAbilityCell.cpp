#include "game/run/choice/MultiSelectAbilityCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/choice/TrialModeAbilitySelectViewController.h"

namespace game {

REGISTER(MultiSelectAbilityCell);

void MultiSelectAbilityCell::Init(const std::shared_ptr<AbilityScriptableObject>& ability) {
    AbilityIcon::Init(ability);
    AbilityNameText->text = ability->GetTranslatedName();
    RepeatSelectObject->SetActive(ability->allowMultiple);
    LockObject->SetActive(false);
    NotAvailableObject->SetActive(false);
    Cancel();
}

void MultiSelectAbilityCell::Select() {
    ++selectedCount;
    Refresh();
}

void MultiSelectAbilityCell::Cancel() {
    selectedCount = 0;
    Refresh();
}

void MultiSelectAbilityCell::SetLock(bool isLocked) {
    LockObject->SetActive(isLocked);
    Refresh();
}

void MultiSelectAbilityCell::SetSelectable(bool isSelectable) {
    if (LockObject->ActiveSelf()) return;
    NotAvailableObject->SetActive(!isSelectable);
    Refresh();
}

void MultiSelectAbilityCell::UpdateNonSelectedCell() { SetSelectable(selectedCount > 0); }

void MultiSelectAbilityCell::Refresh() {
    constexpr glm::vec3 COUNT_COLOUR{1, 0.85f, 0};
    const bool isDimmed = LockObject->ActiveSelf() || NotAvailableObject->ActiveSelf();
    const float name = isDimmed ? 0.4f : selectedCount > 0 ? 1 : 0.8f;  // shades of grey
    const float count = isDimmed ? 0.5f : 1;
    SelectedRing->SetActive(selectedCount > 0);
    AbilityNameText->color = glm::vec4(glm::vec3(name), 1);
    RepeatSelectHighlightImage->color = glm::vec4(glm::vec3(count), 1);
    RepeatSelectCountText->color = glm::vec4(COUNT_COLOUR * count, 1);
    RepeatSelectCountText->text = ToText(selectedCount);
}

void MultiSelectAbilityCell::IconOnClick() { TrialModeAbilitySelectViewController::instance->CellOnClick(cachedAbility); }

void MultiSelectAbilityCell::LockIconOnClick() { TrialModeAbilitySelectViewController::instance->LockIconOnClick(cachedAbility); }

void MultiSelectAbilityCell::NotAvailableLayerOnClick() {
    TrialModeAbilitySelectViewController::instance->UpdateSelectingAbilityText(cachedAbility);
}

void MultiSelectAbilityCell::Describe(Fields& f) {
    AbilityIcon::Describe(f);
    FIELDS(AbilityNameText, SelectedRing, RepeatSelectObject, RepeatSelectHighlightImage, RepeatSelectCountText, LockObject,
           NotAvailableObject);
    CALLS(LockIconOnClick, NotAvailableLayerOnClick);
}

}  // namespace game
