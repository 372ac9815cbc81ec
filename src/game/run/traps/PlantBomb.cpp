// Bombs that fly, and their marker.
#include "engine/motion/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/actions/extensions/PreviewAreaAnimation.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/run/rooms/Room.h"
#include "game/run/traps/Bombs.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(PlantBomb);
REGISTER(TreantBomb);
REGISTER(BombDirectionPreview);
REGISTER(PlantBombRefresher);

void PlantBomb::OnStart() {
    startPos = modelTrans->LocalPosition();
    startQuaternion = modelTrans->LocalRotation();
    BombTrap::OnStart();
}

void PlantBomb::Init() {
    if (isRandomSize) startScale *= Random::Range(0.8f, 1.2f);
    if (isActived) Regrow();
    else modelTrans->SetLocalScale(startScale);
    Trap::Init();
}

void PlantBomb::Regrow() {
    modelTrans->SetLocalPosition(startPos);
    modelTrans->SetLocalRotation(startQuaternion);
    modelTrans->SetLocalScale(0.1f);
    modelTrans->SetActive(true);
    m_rigidbody->kinematic = true;
    Tween::Scale(modelTrans, startScale.x, 0.2f).Ease(Ease::OutBounce);
}

void PlantBomb::OnTrigger(const Ref<Hero>& character) {
    constexpr float KICK = 1500, NUDGE = 600, REACH = 1;  // newtons, metres
    const glm::vec3 foot = (character->modelTrans ? character->modelTrans : character->object)->Position();
    if (isActived) {
        m_rigidbody->Blast(NUDGE, foot, REACH);
    } else if (Ignite(character)) {
        m_rigidbody->kinematic = false;
        m_rigidbody->Blast(KICK, foot, REACH);
        Explosion();
    }
    CheckTriggeredPassive();
}

void PlantBomb::Explosion() {
    constexpr float USUAL_SCALE = 0.6f;  // at which `ExploTime` is in seconds
    ShowWarning(startScale.x * ExploTime);
    StartSequence();
    s.Interval(ExploTime * startScale.x / USUAL_SCALE);
    s.Append(Tween::ShakeScale(modelTrans, 0.3f, 0.3f)).Append(Tween::Scale(modelTrans, 1.9f, 0.1f));
    s.Call([this] {
        ExplosionDamage();
        HideWarning();
    });
    AppendRefresh();
}

void PlantBomb::OnPhysicsStep() {
    if (isActived) previewArea->object->SetPosition(GroundPlace());
}

void PlantBomb::ExplosionDamage() {
    ShowEffect(explodeParticlePrefab, GroundPlace());
    BombTrap::ExplosionDamage();
    modelTrans->SetActive(false);
}

std::optional<BombTrap::Blow> PlantBomb::BlowAt(const Ref<Character>& unit) {
    if (unit.As<Hero>()) return std::nullopt;
    return unit.As<Enemy>() ? Blow{Side::Hero, heroAttack * 20, repel} : Blow{Side::Enemy, heroMaxHP / 3, repel * 0.75f};
}

void PlantBomb::SetOffNeighbour(const Ref<Trap>& other) {
    constexpr float CHAIN_COUNTDOWN = 2, FORCE = 1000, REACH = 8;
    const Ref<PlantBomb> plant = other.As<PlantBomb>();
    if (!plant) return;
    plant->ExploTime = CHAIN_COUNTDOWN;
    plant->OnTrigger(triggerharacter);
    plant->m_rigidbody->Blast(FORCE, object->Position(), REACH);
}

void PlantBomb::CheckFalling() {
    if (!Navigation::HasGround(modelTrans->Position(), 3)) m_rigidbody->freezePosition = m_rigidbody->freezeRotation = false;
}

void PlantBomb::Describe(Fields& f) {
    BombTrap::Describe(f);
    FIELDS(isRandomSize, m_rigidbody);
    CALLS(CheckFalling);
}

// --- The thrower ---

void TreantBomb::OnTrigger(const Ref<Hero>& character) {
    if (Ignite(character)) {
        const glm::vec3 way = character->object->Position() - animator->object->Position();
        Tween::ShakeScale(animator->object, 0.1f, 0.5f);
        animator->SetTrigger("action");
        Tween::Turn(animator->object, {0, glm::degrees(std::atan2(way.x, way.z)), 0}, delay).EndWith(this).Then([this] { Throw(); });
    }
    PlantBomb::OnTrigger(character);
}

void TreantBomb::Throw() {
    m_rigidbody->kinematic = false;
    m_rigidbody->velocity = animator->object->Forward() * bulletForwardSpeed + glm::vec3(0, bulletUp, 0);
    Explosion();
}

void TreantBomb::Explosion() {
    ShowWarning(ExploTime);
    StartSequence();
    s.Interval(ExploTime);
    AppendBlasts();
    AppendRefresh();
}

void TreantBomb::ExplosionDamage() {
    BombTrap::ExplosionDamage();
    modelTrans->SetActive(false);
}

std::optional<BombTrap::Blow> TreantBomb::BlowAt(const Ref<Character>& unit) {
    return unit.As<Enemy>() ? Blow{Side::Hero, damage * 3, repel} : Blow{Side::Enemy, damage, repel * 0.75f};
}

void TreantBomb::Describe(Fields& f) {
    PlantBomb::Describe(f);
    FIELDS(animator, delay, bulletForwardSpeed, bulletUp);
}

// --- The marker ---

void BombDirectionPreview::OnCreate() {
    if (PreviewCanvas) PreviewCanvas->SetActive(false);
}

void BombDirectionPreview::OnTriggerEnter(Collider& other) {
    if (!LeaderOf(other) || !GameManager::IsPlaying()) return;
    triggeredCharacter = other.object;
    isDetected = true;
}

void BombDirectionPreview::OnTriggerExit(Collider& other) {
    if (LeaderOf(other) && GameManager::IsPlaying()) isDetected = false;
}

void BombDirectionPreview::OnUpdate() {
    if (!PreviewCanvas || !bomb) return;
    const bool shows = isDetected && triggeredCharacter && !bomb->isActived;
    if (std::exchange(isActivated, shows) != shows) PreviewCanvas->SetActive(shows);
    if (shows) PreviewCanvas->LookAt(triggeredCharacter->Position());
}

void BombDirectionPreview::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PreviewCanvas, bomb);
}

}  // namespace game
