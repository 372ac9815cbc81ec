// The bar of the abilities that levels unlock.
#include "game/roster/heroes/HeroViewController.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/tables/Tables.h"
#include "game/roster/heroes/HeroViewAbilityIcon.h"
#include "game/shell/screens/SubBox.h"

namespace game {

using AbilityRows = std::vector<std::shared_ptr<AbilityScriptableObject>>;

// His own and the shared ones, by the level that they need. One that both lists name counts once.
static AbilityRows AbilitiesByLevel(const RandomSkillDatabase& table, int heroID) {
    const AbilityRows& shared = table.abilitiesData.at(0).ability;
    AbilityRows rows = heroID < std::ssize(table.abilitiesData) ? table.abilitiesData[heroID].ability : AbilityRows();
    for (const auto& ability : shared) std::erase_if(rows, [&](const auto& own) { return own && ability && own->name == ability->name; });
    rows.insert(rows.end(), shared.begin(), shared.end());
    std::erase_if(rows, [](const auto& ability) { return !ability || ability->requiredHeroLevel <= 0; });
    std::ranges::stable_sort(rows, {}, &AbilityScriptableObject::requiredHeroLevel);
    return rows;
}

void HeroViewController::SetUpAbilityBar() {
    constexpr float SPACING = 210;  // units from icon to icon
    if (!abilityIconTemplate) return;
    if (!abilityDatabase) abilityDatabase = Tables::Get<RandomSkillDatabase>();
    const AbilityRows abilities = AbilitiesByLevel(*abilityDatabase, currID);
    while (abilityIcons.size() < abilities.size())
        abilityIcons.push_back(Instantiate(abilityIconTemplate, abilityIconContainer)->GetComponent<HeroViewAbilityIcon>());
    float unlocked = 0;
    for (std::size_t i = 0; i < abilityIcons.size(); ++i) {
        abilityIcons[i]->object->SetActive(i < abilities.size());
        if (i < abilities.size() && abilityIcons[i]->Init(abilities[i])) ++unlocked;
    }
    const auto count = static_cast<float>(abilities.size());
    abilityIconContent->SetSize({std::max(count * SPACING - 60, 0.f), 300});
    abilityBarRect->SetSize({std::max(count * SPACING - 285, 0.f), 25});
    abilityBarFillImage->fill = std::max(unlocked - 1, 0.f) / std::max(count - 1, 1.f);
}

void HeroViewController::DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>& ability) {
    abilityPopUpIconImage->picture = ability->icon;
    abilityPopUpTitleText->text = ability->GetTranslatedName();
    abilityPopUpDescriptionText->text = ability->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true);
    abilityPopUpUnlockText->object->SetActive(ability->requiredHeroLevel > 0);
    abilityPopUpUnlockText->SetTerm("HeroView_UnlockAt", {ToText(ability->requiredHeroLevel + 1)});
    abilityPopUpView->Show();
}

void HeroViewController::HideAbilityPopUp() { abilityPopUpView->Close(); }

}  // namespace game
