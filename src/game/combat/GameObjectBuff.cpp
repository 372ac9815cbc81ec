#include "game/combat/GameObjectBuff.h"

#include "engine/drawing/Particles.h"
#include "engine/drawing/Trail.h"
#include "game/combat/Hero.h"
#include "game/data/PartyManager.h"
#include "game/run/QuestManager.h"

namespace game {

static const std::array types = {
    &ComponentType::Register<ParticleAddToPlayer>("ParticleAddToPlayer"), &ComponentType::Register<GameObjectBuff>("GameObjectBuff"),
    &ComponentType::Register<GroupFollower>("GroupFollower"), &ComponentType::Register<BulletTail>("BulletTail"),
};

void ParticleAddToPlayer::OnStart() {
    if (QuestManager::instance) StartRoutine(AddToPlayer());
}

Routine ParticleAddToPlayer::AddToPlayer() {
    while (!PartyManager::instance || !PartyManager::instance->SpawnedHero) co_await NextFrame();
    for (const Ref<Particles>& particles : object->GetComponentsInChildren<Particles>()) PartyManager::instance->SpawnedHero->visualEffectList.push_back(particles);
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
    f("time", time);
    f.Call("EndBuff", &GameObjectBuff::EndBuff);
}

void GroupFollower::OnUpdate() {
    if (!target) return;
    const glm::vec3 way = target->Position() - object->Position();
    const float distance = glm::length(way);
    if (distance > followingDistance) object->Translate(way * std::min(static_cast<float>(Time::STEP) * (distance * 0.5f + 0.5f), 1.f));
}

void GroupFollower::Describe(Fields& f) {
    Component::Describe(f);
    f("target", target);
    f("followingDistance", followingDistance);
}

void BulletTail::OnCreate() {
    if (!trailRenderer) trailRenderer = GetComponent<Trail>();
}

void BulletTail::Init() {
    if (trailRenderer) trailRenderer->Clear();
}

void BulletTail::Describe(Fields& f) {
    Component::Describe(f);
    f("trailRenderer", trailRenderer);
    f.Call("Init", &BulletTail::Init);
}

} // namespace game
