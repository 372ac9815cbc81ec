#include "game/run/hazards/ContactTraps.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(FireTrap);
REGISTER(SpikeTrap);
REGISTER(DamageTrap);
REGISTER(ContinueDamageTrap);
REGISTER(SandTrap);
REGISTER(SpikeObstacle);

namespace {

// What a trap has touched.
struct Victim {
    Ref<IDamagable> hit;
    Ref<Character> unit;  // none: it can't be hurt now

    Victim(const Collider& collider, bool reachesFliers) : hit(collider.GetComponentInParent<IDamagable>()) {
        if (hit && hit->readyToHit() && (reachesFliers || !hit->_character()->flying)) unit = hit->_character();
    }
    explicit operator bool() const { return bool(unit); }
    bool IsOfParty() const { return bool(unit.As<Hero>()); }

    // A trap is on the side of its victim's opponents.
    void Hurt(const Trap& trap, float damage, DamageKind kind, float repel = 0) const {
        const glm::vec3 push = Character::DamageForce(trap.object, unit->object, repel);
        hit->ITakeDamage(IsOfParty() ? Side::Enemy : Side::Hero, damage, push, kind, 0, /*isCritical=*/false);
    }
    float BaseMaxHP() const { return unit->selfBaseProperties.GetTypeValue(BuffType::MaxHP); }
};

void ShowTrapHit(CharactorAction::OnHitParticleEffect effect, const Character& unit) {
    if (effect == CharactorAction::OnHitParticleEffect::None) return;
    const std::string& key = ReferenceAssets::instance->OnHitParticleAssetKeys.at(static_cast<std::size_t>(effect));
    ShowEffect(key, unit.object->Position() + glm::vec3(0, Random::Range(0.6f, 1.4f), 0));
}

}  // namespace

// --- Flames ---

void FireTrap::OnTrigger() {
    if (isActived) return;
    CheckTriggeredPassive();
    preFireParticleSystem->Play();
    s.Kill();
    s = Sequence(this).Interval(1).Call([this] {
        isActived = true;
        fireParticleSystem->Play();
    });
    s.Append(Stretch(6, 0.5f)).Interval(2).Call([this] { isActived = false; }).Append(Stretch(1, 0.1f));
}

Tween FireTrap::Stretch(float length, float seconds) const {
    return Tween::Scale(spike, {length, spike->LocalScale().y, spike->LocalScale().z}, seconds);
}

void FireTrap::Burn(const Collider& other, bool reachesFliers) {
    const Victim victim(other, reachesFliers);
    if (!isActived || !victim) return;
    ApplyPassives(victim.unit);
    victim.Hurt(*this, damage, DamageKind::Melee);
}

void FireTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(spike, preFireParticleSystem, fireParticleSystem);
}

// --- Spikes ---

void SpikeTrap::OnTrigger() {
    constexpr float PEEPING = 0.2f, UP = 0.94f;  // metres
    CheckTriggeredPassive();
    if (isActived || !GameManager::IsPlaying()) return;
    isActived = true;
    s.Kill();
    navMeshObstacle->SetEnabled(false);  // they may not have sunk yet
    s = Sequence(this);
    if (isAuto) {
        s.Append(MoveSpikes(PEEPING, 0.1f).Ease(Ease::InFlash));
        s.Append(Tween::ShakePosition(spike, 2, 0.04f, 30, 90, /*fades=*/false).Ease(Ease::InCirc));
    }
    s.Append(MoveSpikes(UP, 0.1f).Ease(Ease::InFlash)).Append(Tween::ShakeScale(spike, 0.5f, 1.f));
    s.Interval(0.5f).Call([this] { navMeshObstacle->SetEnabled(true); });
    s.Interval(0.5f).Call([this] { isActived = false; });
    s.Append(MoveSpikes(isAuto ? -PEEPING : 0, 0.5f)).Call([this] { navMeshObstacle->SetEnabled(false); });
}

Tween SpikeTrap::MoveSpikes(float height, float seconds) const {
    return Tween::MoveLocal(spike, {spike->LocalPosition().x, height, spike->LocalPosition().z}, seconds);
}

void SpikeTrap::OnTriggerEnter(Collider& other) {
    const Victim victim(other, /*reachesFliers=*/false);
    if (!isActived || !victim) return;
    if (victim.IsOfParty()) victim.Hurt(*this, victim.BaseMaxHP() / 5 + 1, DamageKind::Melee);
    else victim.unit->Executed(nullptr, DamageKind::None, 0, /*showText=*/true, /*showParticle=*/false);
}

void SpikeTrap::OnCollisionEnter(Collider& other) {
    const Victim victim(other, /*reachesFliers=*/false);
    if (isActived && victim) victim.Hurt(*this, victim.IsOfParty() ? victim.BaseMaxHP() * 0.5f + 1 : 999, DamageKind::Melee);
}

void SpikeTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(spike, navMeshObstacle);
}

// --- A zone that is switched ---

void DamageTrap::Init() {
    const bool wasOn = isActived;
    Trap::Init();
    Switch(wasOn);
}

void DamageTrap::OnTrigger() {
    CheckTriggeredPassive();
    Switch(!isActived && GameManager::IsPlaying());
}

void DamageTrap::Switch(bool on) {
    isActived = on;
    if (!trapAnimation) return;
    if (on) trapAnimation->Play();
    else trapAnimation->Stop();
}

void DamageTrap::OnTriggerEnter(Collider& other) {
    constexpr float DEADLY = 1e9f;
    constexpr int CROWD = 8;  // of enemies, above which a slow device is spared the effects
    const Victim victim(other, KillFlying);
    if (!isActived || !victim || std::ranges::count(affectLayer, other.object->layer) == 0) return;
    if (disappearEnemy) {
        victim.unit->deathAnimationTime = 0;
        return victim.Hurt(*this, DEADLY, DamageKind::Range, repelRate);
    }
    victim.Hurt(*this, victim.IsOfParty() ? damage : damage * 1.5f, DamageKind::Range);
    if (SettingMenuManager::isHighQuality || EnemyGenerateManager::GroupCount() <= CROWD) ShowTrapHit(onHitParticleEffect, *victim.unit);
}

void DamageTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(disappearEnemy, KillFlying, repelRate, onHitParticleEffect, trapAnimation, affectLayer);
}

// --- A zone that keeps hurting ---

void ContinueDamageTrap::Init() {
    Trap::Init();
    isActived = true;
    s.Kill();
    if (animator) {
        s = Sequence(this).Call([this] { animator->SetTrigger(animTrigger); }).Interval(restartTime);
        s.Loop(-1);
    }
    StopRoutine(KeepDueDamageCourtine);
    KeepDueDamageCourtine = StartRoutine(KeepHurting());
}

Routine ContinueDamageTrap::KeepHurting() {
    while (true) {
        co_await Seconds(damageInterval);
        if (!m_Collider->object->Active() || !GameManager::IsPlaying()) continue;
        for (const Ref<Collider>& inside : Physics::Overlapping(m_Collider, CharactorAction::PARTY_MASK | CharactorAction::ENEMY_MASK)) {
            const Victim victim(*inside, /*reachesFliers=*/true);
            if (!victim || !inside->GetComponent<IDamagable>()) continue;
            ApplyPassives(victim.unit);
            victim.Hurt(*this, damage, DamageKind::Melee);
            if (const Ref<Minion> minion = victim.unit.As<Minion>()) SendAway(*minion);
        }
    }
}

// A minion doesn't wait or shoot in here, but beside it. One that strikes stays with its foe, and the stick comes first.
void ContinueDamageTrap::SendAway(const Minion& minion) const {
    constexpr float ARM = 3, SAFE = 1.9f, ELBOW = 1.8f, REACH = 0.5f;  // metres; the third from the party's middle
    if (minion.isForceMoving || minion.cannotMove || !minion.group || !minion.agent || !minion.agent->OnMesh()) return;
    const glm::vec3 place = minion.object->Position(), middle = object->Position();
    if (minion.currTarget && glm::distance(minion.currTarget->object->Position(), place) < ARM) return;
    const glm::vec3 outwards = glm::normalize(glm::vec3(place.x - middle.x + 0.01f, 0, place.z - middle.z));  // also from the very middle
    for (const float degrees : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
        const auto ground = Navigation::NearestPoint(middle + RotationOf({0, degrees, 0}) * outwards * SAFE, REACH);
        if (!ground || glm::distance(*ground, minion.group->object->Position()) < ELBOW) continue;
        if (minion.followingPoint) minion.followingPoint->SetPosition(*ground);
        minion.agent->SetOut(*ground);
        return;
    }
}

void ContinueDamageTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(m_Collider, damageInterval, animator, animTrigger, restartTime);
}

// --- Sand ---

void SandTrap::Init() {
    Trap::Init();
    isActived = true;
}

void SandTrap::OnTriggerStay(Collider& other) {
    constexpr float REACH = 9, PACE = 0.2f;
    const Ref<Character> unit = other.GetComponent<Character>();
    if (!isActived || !GameManager::IsPlaying() || !Draws(unit)) return;
    const glm::vec3 middle = object->Position();
    const auto draw = [&](Object& drawn, float share) {
        drawn.SetPosition(glm::mix(drawn.Position(), middle, std::clamp(share, 0.f, 1.f)));
    };
    const float pull = PullOn(*unit) * static_cast<float>(Time::STEP) * PACE;
    if (unit->group) draw(*unit->group->object, pull);
    draw(*unit->object, pull * (REACH - glm::distance(unit->object->Position(), middle) * suckingPowerDecay));
    Hold(unit);
}

bool SandTrap::Draws(const Ref<Character>& unit) const {
    return unit && !unit->flying && !unit->cannotMove && !(BossImmune && unit.As<Boss>()) && !(PlayerGroupImmune && unit.As<Hero>());
}

float SandTrap::PullOn(Character& unit) const {
    if (!RepelResistRelated) return suckingPower;
    const float weakness = unit.isEliteRepel ? 1 - std::max(unit.HP, 0.f) / unit.Final(BuffType::MaxHP) : 1;
    return suckingPower * (1 - unit.Final(BuffType::RepelReduce)) * (weakness * unit.Final(BuffType::RepelResist));
}

void SandTrap::Hold(const Ref<Character>& unit) {
    constexpr double EVERY = 0.15;  // seconds
    const auto [entry, isNew] = characterNextAttractTime.try_emplace(unit, 0);
    if (isNew || entry->second >= Time::now || !unit->agent || !unit->agent->IsActive()) return;
    entry->second = Time::now + EVERY;
    unit->agent->stopped = true;
}

void SandTrap::LetGo(const Ref<Character>& unit) {
    if (unit && unit->object->Active() && unit->agent && unit->agent->OnMesh()) unit->agent->stopped = false;
}

void SandTrap::OnTriggerExit(Collider& other) {
    const Ref<Character> unit = other.GetComponent<Character>();
    if (unit && characterNextAttractTime.erase(unit) > 0) LetGo(unit);
}

void SandTrap::OnDisable() {
    for (const auto& [unit, time] : std::exchange(characterNextAttractTime, {})) LetGo(unit);
}

void SandTrap::Describe(Fields& f) {
    Trap::Describe(f);
    FIELDS(BossImmune, PlayerGroupImmune, RepelResistRelated, suckingPower, suckingPowerDecay);
}

// --- A wall of spikes ---

void SpikeObstacle::OnCollisionEnter(Collider& other) {
    const Ref<Hero> hero = other.GetComponentInParent<Hero>();
    if (!hero || hero->flying || !hero->isReady || hero->immuneTimer > 0) return;
    ShowTrapHit(onHitParticleEffect, *hero);
    hero->ITakeDamage(Side::Enemy, static_cast<float>(damage), DamageKind::Melee, 0, /*showText=*/true, /*ignoreImmune=*/false);
}

void SpikeObstacle::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(damage, onHitParticleEffect);
}

}  // namespace game
