#include "game/control/input/InputController.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/sound/Haptics.h"
#include "game/NotBuilt.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/ComboPanel.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(InputController);
REGISTER(ComboPanel);

void InputController::OnCreate() { instance = this; }

void InputController::OnUpdate() {
    if (players && GameManager::instance && GameManager::instance->currGameState == GameManager::GameState::Playing) players->BasicUpdate();
}

void InputController::PlayerStartForceMoveCountDown() {
    if (!players || players->characters.empty()) return;
    const Ref<Character> leader = players->characters.front();
    leader->isForceMoving = true;
    leader->SetPrefectBlock();
}

void InputController::UpdateWalkingSound(bool isEnable) {
    if (isEnable == isPlayerWalking) return;
    const bool isPlaying = GameManager::instance && GameManager::instance->currGameState == GameManager::GameState::Playing;
    isPlayerWalking = isEnable && isPlaying;
    if (!AudioManager::instance) return;
    if (isPlayerWalking) AudioManager::instance->PlaySound("Footstep");
    else AudioManager::instance->StopSound("Footstep");
}

void InputController::UpdateWalkingSound(const Ref<Character>& player) {
    const float speed = player->agent && player->agent->Enabled() ? glm::length(player->agent->velocity) : 0;
    UpdateWalkingSound(speed > 1);
    if (player->charAnim) player->charAnim->SetFloat("WalkSpeed", speed);
}

void InputController::GameEndHide(bool) { NotBuilt("InputController::GameEndHide"); }
void InputController::RepelHaptic(float repelRate) { Haptics::Emphasis(2 * repelRate + 0.2f, 1); }

void InputController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(players, PlayerLeaderPrefab);
}

// --- The hit combo ---

void ComboPanel::OnCreate() {
    instance = this;
    combo = 0;
    CurrBuffSPRate = 0;
}

void ComboPanel::AddCombo() {
    ++combo;
    for (const auto& [count, bonus] : {std::pair(11, 0.2f), {100, 0.5f}, {200, 1.f}, {500, 2.f}})
        if (combo == count) CurrBuffSPRate = bonus;
}

void ComboPanel::StopCombo() {
    combo = 0;
    CurrBuffSPRate = 0;
}

}  // namespace game
