#include "game/tools/bench/DebugAbilityButton.h"

#include "engine/views/widgets/Text.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/levels/LevelManager.h"

namespace game {

REGISTER(DebugAbilityButton);

void DebugAbilityButton::Init(const std::shared_ptr<AbilityScriptableObject>& ability) {
    data = ability;
    AbilityNameText->text = ability->GetTranslatedName();
}

void DebugAbilityButton::OnClick() { LevelManager::instance->SelectAbility(data); }

void DebugAbilityButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(AbilityNameText);
    CALLS(OnClick);
}

}  // namespace game
