// What others need of the camera, the level and the traps until the run is built whole.
#include "game/NotBuilt.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/run/camera/CameraController.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/Room.h"
#include "game/run/traps/Trap.h"
#include "game/run/tutorial/TutorialManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(CameraController);
REGISTER(LevelManager);
REGISTER(TutorialManager);

// --- The camera's stand follows, its camera is a child that looks down on it ---

void CameraController::OnCreate() { instance = this; }

void CameraController::ResetPosition() {
    if (target) object->SetPosition(target->Position());
}

void CameraController::OnLateUpdate() {
    constexpr float SHARE = 0.12f;  // of the way, each frame
    if (target) object->SetPosition(glm::mix(object->Position(), target->Position(), SHARE));
}

void CameraController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(target, CollectCoinTrans, CollectCardTrans);
}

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

void Trap::ApplyingPassivesList(std::vector<std::shared_ptr<AdditionalPassiveSkill>>& passives, const Ref<Character>& target) {
    using Type = AdditionalPassiveSkill::Type;
    for (const std::shared_ptr<AdditionalPassiveSkill>& passive : std::vector(passives)) {
        passive->Trigger(damage, target);
        if (passive->type == Type::Lightning || passive->type == Type::UseSkill) std::erase(passives, passive);
    }
}

void Trap::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(damage);
}

}  // namespace game
