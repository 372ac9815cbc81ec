#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityIcon;
class AbilityScriptableObject;
class MultiSelectAbilityCell;
class SubBox;

// Before a trial the player takes up to five of all the hero's abilities.
class TrialModeAbilitySelectViewController : public Component {
public:
    using Ability = std::shared_ptr<AbilityScriptableObject>;

    static inline Ref<TrialModeAbilitySelectViewController> instance;

    Ref<Text> TitleText;  // this and the next: of the ability touched last
    Ref<Text> AbilityDesText;
    Ref<Object> CellContainer;
    Ref<Object> CellPrefab;
    Ref<Text> SelectedCountText;
    Ref<Button> ResetButton;
    Ref<SubBox> ExcludedAbilityPopUp;  // tells why one is locked
    Ref<AbilityIcon> ExcludedAbilityIcon;
    Ref<Text> ExcludedAbilityNameText;
    Ref<Text> ExcludedByText;

    OrderedMap<Ability, Ref<MultiSelectAbilityCell>> cells;
    OrderedMap<Ability, std::vector<Ability>> excludedAbilities;  // for each, the chosen ones that lock it
    std::vector<Ability> selectedAbilities;                       // once for each pick

    void Init(const std::vector<Ability>& abilityPool);
    void CellOnClick(const Ability& ability);
    void LockIconOnClick(const Ability& ability);
    void UpdateSelectingAbilityText(const Ability& ability);
    void ClearSelectedAbilities();
    void CloseExcludedPopUp();
    void StartGame();

    void Describe(Fields& f) override;

private:
    bool IsFull() const;
    void SelectCell(const Ability& ability);
    void CancelCell(Ability ability);
    void LockExcluded(const Ability& chosen, bool isChosen);
    void ShowCount();
};

}  // namespace game
