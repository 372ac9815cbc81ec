#include "game/run/choice/TrialModeAbilitySelectViewController.h"

#include "engine/content/Content.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/choice/MultiSelectAbilityCell.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/screens/SubBox.h"

namespace game {

REGISTER(TrialModeAbilitySelectViewController);

void TrialModeAbilitySelectViewController::Init(const std::vector<Ability>& abilityPool) {
    instance = this;
    for (const Ability& ability : abilityPool) {
        if (cells.contains(ability)) continue;
        cells[ability] = Instantiate(CellPrefab, CellContainer)->GetComponent<MultiSelectAbilityCell>();
        cells[ability]->Init(ability);
    }
    ClearSelectedAbilities();
}

bool TrialModeAbilitySelectViewController::IsFull() const { return std::ssize(selectedAbilities) >= LevelManager::TRIAL_ABILITY_COUNT; }

void TrialModeAbilitySelectViewController::UpdateSelectingAbilityText(const Ability& ability) {
    TitleText->text = ability->GetTranslatedName();
    AbilityDesText->text = ability->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true);
}

void TrialModeAbilitySelectViewController::CellOnClick(const Ability& ability) {
    UpdateSelectingAbilityText(ability);
    const bool isChosen = std::ranges::count(selectedAbilities, ability) > 0;
    if (IsFull() || (isChosen && !ability->allowMultiple)) CancelCell(ability);
    else SelectCell(ability);
    ShowCount();
}

void TrialModeAbilitySelectViewController::SelectCell(const Ability& ability) {
    cells.at(ability)->Select();
    selectedAbilities.push_back(ability);
    LockExcluded(ability, /*isChosen=*/true);
    if (!IsFull()) return;
    for (const auto& [other, cell] : cells) cell->UpdateNonSelectedCell();
}

// All its picks at once.
void TrialModeAbilitySelectViewController::CancelCell(Ability ability) {
    if (std::erase(selectedAbilities, ability) == 0) return;
    cells.at(ability)->Cancel();
    LockExcluded(ability, /*isChosen=*/false);
    for (const auto& [other, cell] : cells) cell->SetSelectable(true);
}

void TrialModeAbilitySelectViewController::LockExcluded(const Ability& chosen, bool isChosen) {
    if (chosen->excludeSkillPercentage > 0) return;  // those only become rarer in a draw
    for (const Ability& other : chosen->mutuallyExclusiveAbilities) {
        std::vector<Ability>& lockedBy = excludedAbilities[other];
        std::erase(lockedBy, chosen);
        if (isChosen) lockedBy.push_back(chosen);
        if (const Ref<MultiSelectAbilityCell> cell = cells.Get(other)) cell->SetLock(!lockedBy.empty());
    }
}

void TrialModeAbilitySelectViewController::ShowCount() {
    SelectedCountText->SetTerm("TrialMode_SelectAbilityCount",
                               {ToText(selectedAbilities.size()), ToText(LevelManager::TRIAL_ABILITY_COUNT)});
    ResetButton->interactable = !selectedAbilities.empty();
}

void TrialModeAbilitySelectViewController::ClearSelectedAbilities() {
    TitleText->SetTerm("TrialMode_SelectAbility_Title");
    AbilityDesText->text.clear();
    while (!selectedAbilities.empty()) CancelCell(selectedAbilities.front());
    ShowCount();
}

void TrialModeAbilitySelectViewController::LockIconOnClick(const Ability& ability) {
    UpdateSelectingAbilityText(ability);
    std::string names;
    for (const Ability& other : excludedAbilities.Get(ability)) names += (names.empty() ? "" : "\n") + other->GetTranslatedName();
    if (names.empty()) return;
    ExcludedAbilityIcon->Init(ability);
    ExcludedAbilityNameText->text = ability->GetTranslatedName();
    ExcludedByText->text = names;
    ExcludedAbilityPopUp->Show();
}

void TrialModeAbilitySelectViewController::CloseExcludedPopUp() { ExcludedAbilityPopUp->Close(); }

void TrialModeAbilitySelectViewController::StartGame() {
    LevelManager& level = *LevelManager::instance;
    for (const Ability& ability : selectedAbilities) {
        level.GenerateAbilityIconInPauseView(ability);
        LevelManager::GiveToLeader(ability);
    }
    level.ResumeAfterChoice();
    Content::ReleaseInstance(object);
}

void TrialModeAbilitySelectViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TitleText, AbilityDesText, CellContainer, CellPrefab, SelectedCountText, ResetButton);
    FIELDS(ExcludedAbilityPopUp, ExcludedAbilityIcon, ExcludedAbilityNameText, ExcludedByText);
    CALLS(ClearSelectedAbilities, CloseExcludedPopUp, StartGame);
}

}  // namespace game
