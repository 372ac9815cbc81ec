#include "game/actions/range/RangeAttack.h"

#include "engine/sound/AudioSource.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/projectiles/Arrow.h"
#include "game/combat/units/Character.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(RangeAttack);
REGISTER(LockRangeAttack);
REGISTER(BurstRangeAttack);
REGISTER(BrustRangeAttackMultiAmount);
REGISTER(ScarlettSimpleRangeAttack);

void RangeAttack::OnCreate() {
    SingleActionRateAction::OnCreate();
    if (const Ref<Projectile> bullet = bulletPrefab ? bulletPrefab->GetComponent<Projectile>() : nullptr) {
        fixY = !bullet->IsLobbed();
        return;
    }
    const std::string what = bulletPrefab ? "Projectile is missing: " : "Projectile Prefab is missing: ";
    Log::Error(what + object->name + " from " + (character ? character->object->name : ""));
}

void RangeAttack::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    SpawnProjectile(GetTargetPos());
}

// --- Aiming. The unit faces its target, so the aim lies ahead; the farther away, the less the spread turns it. ---

glm::vec3 RangeAttack::GetTargetPos() const {
    const glm::vec3 target = character->actionManager->targetCachedPosition;
    if (LockTarget) return target;
    const float ahead = std::max(2.f, glm::distance(character->object->Position(), target) * 0.125f);
    return GetRandomTargetPos(PointAhead(object->Forward() * ahead));
}

glm::vec3 RangeAttack::PointAhead(const glm::vec3& way) const {
    glm::vec3 start = object->Position();
    if (fixY) start.y = 1;
    return start + way;
}

glm::vec3 RangeAttack::GetRandomTargetPos(const glm::vec3& oriPos) const { return oriPos + ActionUtility::RandomInSquare(shift) / 5.f; }

glm::vec3 RangeAttack::Muzzle() const { return (ShootingPosition ? ShootingPosition : object)->Position(); }

// --- Launching ---

Ref<Projectile> RangeAttack::SpawnProjectile(const glm::vec3& targetPos) {
    return Launch(TakeBullet(Muzzle(), character->object->Position(), targetPos));
}

Ref<Projectile> RangeAttack::SpawnProjectile() { return SpawnTurned(0); }

Ref<Projectile> RangeAttack::SpawnProjectile(const glm::vec3& targetPos, const Ref<Object>& from) {
    const glm::vec3 place(from->Position().x, targetPos.y, from->Position().z);
    return Launch(TakeBullet(place, place, targetPos));
}

Ref<Projectile> RangeAttack::SpawnTurned(int degrees) {
    return Launch(TakeBullet(object->Position(), object->Rotation() * ActionUtility::Yaw(static_cast<float>(degrees))));
}

Ref<Projectile> RangeAttack::TakeBullet(const glm::vec3& place, const glm::vec3& from, const glm::vec3& to) {
    return TakeBullet(place, ActionUtility::Yaw(glm::degrees(std::atan2(to.x - from.x, to.z - from.z))));
}

Ref<Projectile> RangeAttack::TakeBullet(const glm::vec3& place, const glm::quat& rotation) {
    if (!bulletPrefab || !bulletPrefab->GetComponent<Projectile>()) return nullptr;
    const Ref<Object> bullet = PoolingManager::instance->GetGameObject(bulletPrefab);
    bullet->SetPosition(place);
    bullet->SetRotation(rotation);
    bullet->SetActive(true);
    return bullet->GetComponent<Projectile>();
}

Ref<Projectile> RangeAttack::Launch(const Ref<Projectile>& bullet) {
    if (bullet) bullet->Init(this);
    return bullet;
}

// A fan turns its shots, not the action: volleys may overlap, and be cut short.
Routine RangeAttack::Shoot(Volley volley) {
    const int step = volley.fan && volley.shots > 1 ? *volley.fan / (volley.shots - 1) : 0;
    const int first = (1 - volley.shots) * step / 2;
    for (int i = 0; i < volley.shots && !character->isDying; ++i) {
        Ref<Projectile> bullet;
        if (volley.around) bullet = SpawnProjectile(GetRandomTargetPos(*volley.around));
        else if (volley.fan) bullet = SpawnTurned(first + i * step);
        else bullet = SpawnProjectile(GetTargetPos());
        if (bullet) AfterVolleyShot(bullet);
        if (volley.delay <= 0) continue;
        co_await Seconds(volley.delay);
    }
}

void RangeAttack::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(bulletPrefab, ShootingPosition, shift, LockTarget, bounceTime, bounceDamageRate, bounceRange);
}

// --- Bursts ---

void BurstRangeAttack::Cast(const Ref<Character>& target) {
    RangeAttack::Cast(target);
    StartBurst();
}

void BurstRangeAttack::Cast(const glm::vec3& position) {
    character->actionManager->targetCachedPosition = position;
    SetUpWhenCast();
    StartBurst();
}

void BurstRangeAttack::StartBurst() {
    Volley volley{.shots = shootPerOnce, .delay = delayPerShoot};
    if (!RandomAngle) volley.fan = angle;
    const Ref<Character> leader = character->actionManager->GetPlayerCharacter();
    if (TargetAtFrontOfLeader && leader) volley.around = PointAhead(leader->object->Forward() * 5.f);
    StartRoutine(Shoot(volley));
}

void BurstRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    FIELDS(shootPerOnce, delayPerShoot, RandomAngle, angle, TargetAtFrontOfLeader);
}

void BrustRangeAttackMultiAmount::SetUpWhenCast() {
    constexpr int COINS_FOR_A_SHOT = 10;
    const Ref<QuestManager> run = QuestManager::instance;
    std::int64_t count = shootPerOnce;
    if (multiParameter == MultiParameter::CoinCount)
        count = run && run->valuePerCoin != 0 ? run->inGameCoin / run->valuePerCoin / COINS_FOR_A_SHOT : 0;
    shootPerOnce = static_cast<int>(std::max<std::int64_t>(minimumBullet, std::min<std::int64_t>(count, maximumBullet)));
    BurstRangeAttack::SetUpWhenCast();
}

void BrustRangeAttackMultiAmount::Describe(Fields& f) {
    BurstRangeAttack::Describe(f);
    FIELDS(minimumBullet, maximumBullet, multiParameter);
}

// --- Shots that abilities change ---

void ScarlettSimpleRangeAttack::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (audioSource) audioSource->volume = fullVolume;
    Volley volley{.shots = shootPerOnce, .delay = delayPerShoot};
    if (!RandomAngle) volley.fan = angle;
    StartRoutine(Shoot(volley));
}

void ScarlettSimpleRangeAttack::AfterVolleyShot(const Ref<Projectile>& bullet) {
    constexpr float SP_SHARE = 0.35f;  // of a shot that bounces: each bounce earns SP again
    if (const Ref<AccArrow> arrow = bullet.As<AccArrow>(); arrow && !isOneHitButtet) arrow->fliesOn = true;
    if (bounceTime <= 0) return;
    bullet->bounceTime = bounceTime;
    bullet->bounceAttackRate = bounceDamageRate;
    bullet->SPChargeRate *= SP_SHARE;
    if (!audioSource) {
        audioSource = bullet->GetComponentInChildren<AudioSource>();
        if (audioSource) fullVolume = audioSource->volume;
    }
    if (audioSource) audioSource->volume /= 2;
}

void ScarlettSimpleRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    FIELDS(shootPerOnce, delayPerShoot, RandomAngle, angle, isOneHitButtet);
}

}  // namespace game
