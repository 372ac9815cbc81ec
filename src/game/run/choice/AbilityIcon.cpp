#include "game/run/choice/AbilityIcon.h"

#include "engine/views/Views.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(AbilityIcon);

void AbilityIcon::Init(const std::shared_ptr<AbilityScriptableObject>& ability) {
    cachedAbility = ability;
    abilityIconImage->picture = ability->icon;
    if (cellBGImage) cellBGImage->color = ReferenceAssets::instance->AbilityRarityColors.at(static_cast<std::size_t>(ability->rareType));
}

void AbilityIcon::IconOnClick() {
    if (LevelManager::instance) LevelManager::instance->ShowAbilityDescriptionInPauseMenu(cachedAbility);
    else if (HeroViewController::instance) HeroViewController::instance->DisplayAbilityPopUp(cachedAbility);
}

void AbilityIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(abilityIconImage, cellBGImage);
    CALLS(IconOnClick);
}

}  // namespace game
