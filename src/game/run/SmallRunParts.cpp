// What others need of the camera, the level and the traps until the run is built whole.
#include "game/NotBuilt.h"
#include "game/combat/AdditionalPassiveSkill.h"
#include "game/combat/Character.h"
#include "game/data/AbilityScriptableObject.h"
#include "game/run/CameraController.h"
#include "game/run/LevelManager.h"
#include "game/run/Room.h"
#include "game/run/Trap.h"
#include "game/run/TutorialManager.h"
#include "game/shell/GameManager.h"

namespace game {

static const ComponentType& camera = ComponentType::Register<CameraController>("CameraController");
static const ComponentType& level = ComponentType::Register<LevelManager>("LevelManager");
static const ComponentType& tutorial = ComponentType::Register<TutorialManager>("TutorialManager");

// --- The camera's stand follows, its camera is a child that looks down on it ---

void CameraController::OnCreate() { instance = this; }

void CameraController::ResetPosition() {
    if (target) object->SetPosition(target->Position());
}

void CameraController::OnLateUpdate() {
    constexpr float SHARE = 0.12f;          // of the way, each frame
    if (target) object->SetPosition(glm::mix(object->Position(), target->Position(), SHARE));
}

void CameraController::Describe(Fields& f) {
    Component::Describe(f);
    f("target", target);
    f("CollectCoinTrans", CollectCoinTrans);
    f("CollectCardTrans", CollectCardTrans);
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
    f("SelectAbilityView", SelectAbilityView);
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
    f("damage", damage);
}

} // namespace game
