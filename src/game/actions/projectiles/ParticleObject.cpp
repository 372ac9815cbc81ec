#include "game/actions/projectiles/ParticleObject.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(ParticleObject);

void ParticleObject::OnEnable() {
    if (time <= 0)
        for (const Ref<Particles>& particles : object->GetComponentsInChildren<Particles>())
            time = std::max(time, particles->delay + particles->duration + particles->lifetime.y);
    if (PoolingManager::instance) timer = StartRoutine(ReturnLater());
}

Routine ParticleObject::ReturnLater() {
    co_await Seconds(time);
    if (PoolingManager::instance) PoolingManager::instance->HideGameObject(object);
}

void ParticleObject::StopTimer() { StopRoutine(timer); }

void ParticleObject::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(time);
}

}  // namespace game
