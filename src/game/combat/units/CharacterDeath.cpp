// How a unit dies.
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"

namespace game {

constexpr float FALL_SECONDS = 1.8f;

void Character::Death(bool isFall) {
    if (isDying) return;
    if (OwnsHpBar()) HPBarFadeOutTween();
    isDying = true;
    isAgentDisable = DEAD_HOLD;
    SwitchAgent(false);
    if (Ref<Collider> collider = GetComponent<Collider>()) collider->SetEnabled(false);
    if (charAnim) charAnim->Play("Death");
    if (actionManager && actionManager->currPlayingAction && actionManager->currPlayingAction->action)
        if (Ref<Object> preview = actionManager->currPlayingAction->action->actionAreaPreviewGO) preview->SetActive(false);
    for (const Ref<DamageReductionShield>& shield : std::vector(damageReductionShieldOrigin))
        if (shield) shield->RemoveExtention();
    for (const PassiveRef& passive : std::vector(adrenalines))
        if (passive->AdrenalineTeamBuff && passive->appliedDebuff && group) group->RemoveGroupBuff(passive->appliedDebuff);
    if (stateEffectControl) stateEffectControl->object->SetActive(false);
    if (!object->Active()) {
        Destroy();
        return;
    }

    StartRoutine(DeathIEnumerator(isFall ? FALL_SECONDS : deathAnimationTime));
    if (isFall) {
        StartRoutine(FallingLoop());
    } else {
        if (actionManager) actionManager->OnDeath();
        if (Ref<RemoteBombController> bomb = GetComponentInChildren<RemoteBombController>()) bomb->SpawnBomb(/*forceExplode=*/false);
    }
}

Routine Character::DeathIEnumerator(float) { co_await NextFrame(); }

void Character::PlayDeathEffect(const std::string& key) {
    const glm::vec3 position = object->Position();
    if (overrideDeathEffect) ShowEffect(overrideDeathEffect, position);
    else ShowEffect(key, position);
    Destroy();
}

}  // namespace game
