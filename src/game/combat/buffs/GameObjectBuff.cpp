#include "game/combat/buffs/GameObjectBuff.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/drawing/renderers/Trail.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(ParticleAddToPlayer);
REGISTER(GameObjectBuff);
REGISTER(GroupFollower);
REGISTER(BulletTail);

void ParticleAddToPlayer::OnStart() {
    if (QuestManager::instance) StartRoutine(AddToPlayer());
}

Routine ParticleAddToPlayer::AddToPlayer() {
    while (!PartyManager::instance->SpawnedHero) co_await NextFrame();
    for (const Ref<Particles>& particles : object->GetComponentsInChildren<Particles>())
        PartyManager::instance->SpawnedHero->visualEffectList.push_back(particles);
}

void GameObjectBuff::OnStart() {
    if (!CheckRepeated()) startTime = Time::now;
}

bool GameObjectBuff::CheckRepeated() {
    for (const Ref<GameObjectBuff>& other : object->GetComponents<GameObjectBuff>()) {
        if (other.Get() == this) continue;
        other->startTime = Time::now;
        Destroy(Ref<Component>(this));
        return true;
    }
    return false;
}

void GameObjectBuff::OnUpdate() {
    if (Time::now > startTime + time) EndBuff();
}

void GameObjectBuff::EndBuff() {
    Log::Error("Remove :" + object->name);
    Destroy(object);
}

void GameObjectBuff::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(time);
    CALLS(EndBuff);
}

void GroupFollower::OnUpdate() {
    if (!target) return;
    const glm::vec3 way = target->Position() - object->Position();
    const float distance = glm::length(way);
    if (distance > followingDistance) object->Translate(way * std::min(static_cast<float>(Time::STEP) * (distance * 0.5f + 0.5f), 1.f));
}

void GroupFollower::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(target, followingDistance);
}

void BulletTail::OnCreate() {
    if (!trailRenderer) trailRenderer = GetComponent<Trail>();
}

void BulletTail::Init() {
    if (trailRenderer) trailRenderer->Clear();
}

void BulletTail::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(trailRenderer);
    CALLS(Init);
}

}  // namespace game
