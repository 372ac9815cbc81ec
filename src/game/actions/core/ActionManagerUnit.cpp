// What animations and the player's input do with a unit between its casts.
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/moves/DashAttack.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/camera/CameraController.h"

namespace game {

bool ActionManager::CharacterIsReady() const {
    return character->stunTimer <= 0 && character->isReady && !character->isDying && !character->isRepeling && !isTakingAction;
}

void ActionManager::BackToIdle() {
    if (const Ref<Animator> animator = character->charAnim) {
        animator->SetBool("Attack", false);
        if (currPlayingAction && !currPlayingAction->animationName.empty()) animator->ResetTrigger(currPlayingAction->animationName);
    }
    isTakingAction = isLookActionTarget = false;
    character->isRepelDisable = false;
    character->isAutoFollowing = true;
}

void ActionManager::SetMoveEnable(int isEnable) { character->TryToSetAgent(isEnable == 1, /*activeTrigger=*/true); }
void ActionManager::SetIsTakeAction(bool isTake) { isTakingAction = isTake; }
void ActionManager::SetAnimatorBoolTrue(const std::string& name) { character->charAnim->SetBool(name, true); }
void ActionManager::SetAnimatorBoolFalse(const std::string& name) { character->charAnim->SetBool(name, false); }
void ActionManager::RemoveBuff(const std::shared_ptr<Buff>& buff) { character->RemoveBuff(buff, /*skipVisualRemove=*/false); }
void ActionManager::RemoveBuff(const std::string& buffName) { character->RemoveBuff(buffName); }

void ActionManager::ForceStopDashing() {
    if (lastDash) lastDash->StopDashing();
}

// --- Following the player out of a fight ---

void ActionManager::WaitCancelAndMove() {
    if (!character->isForceMoving && !forceMoveCoroutine && character->object->Active())
        forceMoveCoroutine = StartRoutine(ForceMoveCountDown());
}

Routine ActionManager::ForceMoveCountDown() {
    constexpr float END = 5, EACH_FRAME = 3 * static_cast<float>(Time::STEP);
    character->isForceMoving = character->allowForceMoving;
    for (ForceMoveIndex = 0; ForceMoveIndex < END;) {
        ForceMoveIndex += EACH_FRAME;
        co_await NextFrame();
    }
    if (character->agent) character->agent->stoppingDistance = 0;
}

void ActionManager::StopForceMoveCountDown() {
    StopRoutine(forceMoveCoroutine);
    character->isForceMoving = false;
    if (character->agent && character->agent->IsActive()) character->agent->Stop();
}

// --- The skill bar ---

void ActionManager::DisplayRequireSP(float amount) {
    currRequireSP = amount;
    if (character->skillSystem) character->skillSystem->UpdateSkillPanel(amount);
}

void ActionManager::DisplayRequireSP(float amount, bool canCastWithoutTarget) {
    if (character->skillSystem) character->skillSystem->canCastWithoutTarget = canCastWithoutTarget;
    DisplayRequireSP(amount);
}

void ActionManager::SetStopAddSp(bool SetTrue) {
    if (character->skillSystem) character->skillSystem->StopAddSP = SetTrue;
}

void ActionManager::EndOnClickSkill() {
    if (character->skillSystem) character->skillSystem->EndSkill();
}

// --- Camera and effects ---

void ActionManager::ShakeCamera(float strength) {
    if (CameraController::instance) CameraController::instance->ShakeBy(strength);
}

void ActionManager::ShakeCameraLong(float strength) {
    if (CameraController::instance) CameraController::instance->LongShake(strength * 3, strength);
}

void ActionManager::ZoomSkill(float target) {
    if (CameraController::instance) CameraController::instance->SetZoomOutEffect(target, 0.1f);
}

void ActionManager::PlaySpawnEffect() {
    const glm::vec3 place = character->object->Position() + glm::vec3(0, 0.2f, 0);
    if (character->spawnParticlePrefab) ShowEffect(character->spawnParticlePrefab, place);
    else ShowEffect("EnemySpawnFX", place);
}

}  // namespace game
