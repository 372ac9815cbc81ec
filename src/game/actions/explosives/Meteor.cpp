#include "game/actions/explosives/Meteor.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/units/Character.h"
#include "game/run/camera/CameraController.h"

namespace game {

REGISTER(Meteor);

void Meteor::Init(const Ref<CharactorAction>& action) {
    TakeNumbers(action);
    isCritical = isCritical && canCrit;
    AddedSP = !WillAddSp;
    hideCoroutine = StartRoutine(HideSelf());
    onInit.Invoke();
}

Routine Meteor::HideSelf() {
    constexpr float LEAST_SHAKE = 0.3f, SHAKE_SECONDS = 0.5f;
    co_await Seconds(waitForDamageTime);
    if (CameraController::instance && cameraShake > LEAST_SHAKE) CameraController::instance->LongShake(SHAKE_SECONDS, cameraShake);
    if (DamageDividedByCount) damage /= static_cast<float>(DamageCount);
    std::vector<Ref<Character>> met;
    for (int tick = 0; tick < DamageCount; ++tick) {
        HitAll(Caught(), nullptr, ApplyPassiveOnlyOnFirstHit ? &met : nullptr);
        ClearDamagedUnit();
        co_await Seconds(DamageInterval);
    }
    co_await HideAfter(waitForAnimationEnd);
}

std::vector<Ref<Collider>> Meteor::Caught() const {
    if (ColliderOverride) return CharactorAction::GetColliders(ColliderOverride, layerMask);
    return Physics::OverlapSphere(object->Position(), AOERadius * object->LocalScale().x, layerMask);
}

void Meteor::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(canCrit, waitForDamageTime, waitForAnimationEnd, ColliderOverride, AOERadius, DamageCount, DamageInterval, DamageDividedByCount);
    FIELDS(cameraShake, WillAddSp, ApplyPassiveOnlyOnFirstHit);
}

}  // namespace game
