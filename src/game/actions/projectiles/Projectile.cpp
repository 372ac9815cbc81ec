#include "game/actions/projectiles/Projectile.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/range/RangeAttack.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/CharacterPart.h"
#include "game/combat/units/Character.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(Projectile);

void Projectile::OnCreate() { rb = GetComponent<Body>(); }

// --- Its life ---

void Projectile::TakeNumbers(const Ref<CharactorAction>& action) {
    const Ref<Character>& owner = action->character;
    characterAction = action;
    damage = action->actionValue;
    floatingRate = owner->actionManager->attackFloatingRate;
    isCritical = action->isCritical;
    criticalDamage = owner->Final(BuffType::CritDamage);
    actionBelongs = action->actionBelongs;
    layerMask = action->layerMask;
    repelForceRate = action->RepelForce();
    forwardVectorRatio = action->forwardVectorRatio;
    forwardVector = action->object->Forward();
    SPChargeRate = action->repelRate * owner->selfBaseProperties.GetTypeValue(BuffType::Repel) * SPRate;
    AddedSP = false;
    bounceTime = 0;
    bounceAttackRate = 0;
    ClearDamagedUnit();
}

void Projectile::Init(const Ref<CharactorAction>& action) {
    TakeNumbers(action);
    forwardVector = object->Forward();
    const float rise = ySpeedRandomness == 0 ? ySpeed : ySpeed * (1 + Random::Range(-ySpeedRandomness, ySpeedRandomness));
    if (rb) {
        rb->freezePosition = false;
        rb->velocity = forwardVector * speed + object->Up() * rise;
    }
    detectLayer = 0;
    if (actionBelongs <= Side::Enemy || actionBelongs == Side::FriendlyFire) detectLayer |= CharactorAction::PARTY_MASK;
    if (actionBelongs > Side::Enemy) detectLayer |= CharactorAction::ENEMY_MASK;
    if (!NeverHide) hideCoroutine = StartRoutine(HideSelf());
    onInit.Invoke();
    if (!NeverHide && !onUpdate.Empty()) updateCoroutine = StartRoutine(RaiseUpdates());
}

Routine Projectile::HideSelf() { return HideAfter(HideTime()); }

Routine Projectile::HideAfter(float seconds) {
    co_await Seconds(seconds);
    Hide();
}

Routine Projectile::RaiseUpdates() {
    for (int i = 0; static_cast<float>(i) < HideTime() / onUpdateTime; ++i) {
        onUpdate.Invoke();
        co_await Seconds(onUpdateTime);
    }
}

void Projectile::Hide() { ReturnToPool(object); }  // which ends its routines

void Projectile::Destory() {
    OnHitEffectVisual(object->Position());
    Hide();
}

bool Projectile::IsOutFor(const Ref<Character>& owner) const {
    return object->Active() && characterAction.IsReadable() && Owner() == owner;
}

// --- Its flight ---

void Projectile::Halt() {
    if (!rb) return;
    rb->velocity = glm::vec3(0);
    rb->freezePosition = true;
}

void Projectile::FaceLevel(const glm::vec3& point) { object->LookAt({point.x, object->Position().y, point.z}); }

void Projectile::StartSeeking(bool followTarget) {
    isSeeking = followTarget && Owner()->currTarget;
    target = isSeeking ? Owner()->currTarget->object : nullptr;
}

void Projectile::Seek() {
    constexpr float GROWTH = 1.01f;
    damage *= GROWTH;
    if (!target) return;
    if (glm::dot(rb->velocity, target->Position() - object->Position()) < 0) target = nullptr;
    else FaceLevel(target->Position());
}

// --- What it touches ---

bool Projectile::IsLobbed() const { return !Approximately(ySpeed, 0); }

bool Projectile::IsWall(int layer) const {
    return (1 << layer & ReferenceAssets::COVER_LAYER) || (1 << layer == ReferenceAssets::GROUND_LAYER && IsLobbed());
}

void Projectile::OnTriggerEnter(Collider& other) {
    if (detectLayer == 0) return;  // placed, not launched
    const int layer = other.object->layer;
    if (!(1 << layer & detectLayer)) {
        if (IsWall(layer)) OnHitWall(other.object);
        return;
    }
    const Ref<IDamagable> damagable = other.GetComponent<IDamagable>();
    if (!damagable || !damagable->readyToHit() || std::ranges::count(damagedUnits, damagable->_character())) return;
    const bool fallsOnOwnSide = actionBelongs == Side::FriendlyFire && rb && rb->velocity.y < 0 && layer == Owner()->object->layer;
    if (!fallsOnOwnSide) OnHitOpponent(damagable, nullptr, /*applyPassive=*/true);
}

void Projectile::OnHitWall(const Ref<Object>&) { OnHitWallGeneral(); }
void Projectile::OnHitWallGeneral() { OnHitEffectVisual(object->Position()); }

void Projectile::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) {
    OnHitOpponentGeneral(damagable, repelFrom, applyPassive);
}

void Projectile::ClearDamagedUnit() {
    damagedUnits.clear();
    if (actionBelongs == Side::FriendlyFire) damagedUnits.push_back(Owner());
}

// --- Its hits ---

glm::vec3 Projectile::PointTowards(const Ref<Object>& target) const {
    constexpr float SHARE = 0.6f;  // of the way from the target
    const glm::vec3 here = object->Position(), between = glm::mix(target->Position(), here, SHARE);
    return {between.x, here.y, between.z};
}

void Projectile::OnHitOpponentGeneral(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) {
    const Ref<Character> unit = damagable ? damagable->_character() : nullptr;
    if (!unit || std::ranges::count(damagedUnits, unit)) return;
    onHit.Invoke();
    damagedUnits.push_back(unit);
    const glm::vec3 textPos = damageTextOnTarget ? damagable->object->Position() : PointTowards(damagable->object);
    OnHitEffectVisual(textPos);
    Strike(damagable, repelFrom, textPos, bulletSingleActionRate, applyPassive);
}

void Projectile::Strike(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, const glm::vec3& textPos, float rate,
                        bool applyPassive) {
    const Ref<Character> unit = damagable->_character();
    if (applyPassive) characterAction->ApplyPassives(unit, characterAction->passives);
    if (unit->IsExecutedBy(Owner())) {
        unit->Executed(characterAction, DamageKind::Range, floatingRate, /*showText=*/false, /*showParticle=*/true);
        PayOwner();
        return;
    }
    const bool bounces = bounceAttackRate > 0;
    const float share = bounces ? bounceAttackRate * static_cast<float>(bounceTime + 1) : 1;
    if (bounces) BounceAttack(unit);  // only now: it uses up bounceTime
    const float fullForce = std::exchange(repelForceRate, repelForceRate * share);
    const glm::vec3 push = Character::DamageForce(repelFrom ? repelFrom : object, damagable->object, this);
    repelForceRate = fullForce;
    const float amount = damage * share * rate * (isCritical ? criticalDamage : 1);
    damagable->ITakeDamage(characterAction, amount, push, textPos, DamageKind::Range, floatingRate, isCritical);
    PayOwner();
}

void Projectile::HitAll(const std::vector<Ref<Collider>>& colliders, const Ref<Object>& repelFrom, std::vector<Ref<Character>>* met) {
    for (const Ref<Collider>& collider : PartsFirst(colliders)) {
        const Ref<IDamagable> damagable = collider ? collider->GetComponentInParent<IDamagable>() : nullptr;
        if (!damagable) continue;
        const bool isNew = !met || !std::ranges::count(*met, damagable->_character());
        if (met && isNew) met->push_back(damagable->_character());
        OnHitOpponentGeneral(damagable, repelFrom, /*applyPassive=*/isNew);
    }
}

void Projectile::ChargeOwner() {
    if (Owner()->skillSystem) Owner()->AttackAddSP(SPChargeRate, SPAddFixedAmount);
}

void Projectile::PayOwner() {
    if (AddedSP || !Owner()->skillSystem) return;
    AddedSP = true;
    ChargeOwner();
    if (actionBelongs != Side::Hero) return;
    if (ComboPanel::instance) ComboPanel::instance->AddCombo();
    InputController::RepelHaptic(repelForceRate);
}

void Projectile::OnHitEffectVisual(const glm::vec3& pos) {
    if (onHitParticleEffect == OnHitParticleEffect::None) return;
    const auto show = [pos, scale = effectOnScale ? object->LocalScale() : glm::vec3(1)](const Ref<Object>& effect) {
        if (!effect) return;
        effect->SetPosition(pos);
        effect->SetLocalScale(scale);
        effect->SetActive(true);
    };
    if (onHitParticleEffect == OnHitParticleEffect::Custom) show(TakeFromPool(CustomOnHitEffect, pos));
    else PoolingManager::instance->GetGameObject(ReferenceAssets::instance->OnHitParticleAssetKeys.at(1), show);
}

// --- Bounces ---

Ref<Character> Projectile::NextBounceTarget(const Ref<Character>& currTarget, float range) const {
    Ref<Character> nearest;
    float least = 0;
    for (const Ref<Collider>& collider : Physics::OverlapSphere(object->Position(), range, layerMask)) {
        const Ref<Character> touched = collider->GetComponentInParent<Character>();
        const Ref<Character> unit = touched ? touched->_character() : nullptr;
        if (!unit || unit->isDying || unit == currTarget || unit->immuneTimer > 0) continue;
        const float distance = glm::distance(unit->object->Position(), object->Position());
        if ((nearest && distance >= least) || ActionManager::HasObstruction(object, unit->object)) continue;
        nearest = unit;
        least = distance;
    }
    return nearest;
}

void Projectile::BounceAttack(const Ref<Character>& currTarget) {
    const Ref<RangeAttack> attack = characterAction.As<RangeAttack>();
    if (bounceTime <= 0 || !attack) return;
    const Ref<Character> next = NextBounceTarget(currTarget, attack->bounceRange);
    if (!next) return;
    const glm::vec3 place = next->object->Position();
    const Ref<Projectile> bounce = attack->SpawnProjectile({place.x, object->Position().y, place.z}, object);
    if (!bounce) return;
    bounce->bounceTime = std::exchange(bounceTime, 0) - 1;  // one victim of a blast sends it on, not each of them
    bounce->bounceAttackRate = bounceAttackRate;
    bounce->damagedUnits.push_back(currTarget);
    bounce->damage = damage;
}

void Projectile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(speed, ySpeed, ySpeedRandomness, overrideHideTime, NeverHide, bulletSingleActionRate, SPRate, SPAddFixedAmount);
    FIELDS(onHitParticleEffect, CustomOnHitEffect, effectOnScale, damageTextOnTarget, onInit, onUpdate, onHit, onUpdateTime);
    CALLS(Hide, Destory, ClearDamagedUnit);
}

}  // namespace game
