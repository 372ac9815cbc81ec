#include "game/actions/displays/ParticleObject.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(ParticleObject);
REGISTER(IncreaseSizeByTime);

void ParticleObject::OnEnable() {
    if (time <= 0)
        for (const Ref<Particles>& particles : object->GetComponentsInChildren<Particles>())
            time = std::max(time, particles->delay + particles->duration + particles->lifetime.y);
    if (PoolingManager::instance) timer = StartRoutine(ReturnLater());
}

Routine ParticleObject::ReturnLater() {
    co_await Seconds(time);
    ReturnToPool(object);
}

void ParticleObject::StopTimer() { StopRoutine(timer); }

void ParticleObject::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(time);
}

void IncreaseSizeByTime::OnEnable() {
    scale = basicSize;
    object->SetLocalScale(scale);
}

void IncreaseSizeByTime::OnPhysicsStep() {
    object->SetLocalScale(scale);
    scale += scaleIncreaseRate;
    object->SetLocalPosition(object->LocalPosition() + glm::vec3(0, yIncreaseRate, 0));
    if (rotateTransform) rotateTransform->Rotate(rotate);
}

void IncreaseSizeByTime::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(basicSize, scaleIncreaseRate, yIncreaseRate, rotate, rotateTransform);
}

}  // namespace game
