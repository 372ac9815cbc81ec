// What others need of the camera, the level and the traps until the run is built whole.
#include "game/NotBuilt.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(LevelManager);

// --- The level ---

void LevelManager::OnCreate() { instance = this; }

// Until there is a choice, play simply begins.
void LevelManager::DisplayAbilitySelectView(bool) {
    NotBuilt("LevelManager.DisplayAbilitySelectView");
    if (GameManager::instance) GameManager::instance->currGameState = GameManager::GameState::Playing;
}

void LevelManager::SelectAbility(const std::shared_ptr<AbilityScriptableObject>& ability) {
    selectedAbilities.push_back(ability);
    ability->ApplyAbility(false, nullptr, false);
}

void LevelManager::ReApplyHeroAbilities() {
    for (const std::shared_ptr<AbilityScriptableObject>& ability : std::vector(selectedAbilities))
        ability->ApplyAbility(false, nullptr, false);
}

void LevelManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(SelectAbilityView);
}

}  // namespace game
