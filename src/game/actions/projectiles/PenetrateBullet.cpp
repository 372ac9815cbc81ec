#include "game/actions/projectiles/PenetrateBullet.h"

#include "engine/motion/Animator.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/levels/LevelManager.h"

namespace game {

REGISTER(PenetrateBullet);
REGISTER(BossSpecificPenetrateBullet);
REGISTER(PenetrateDropItemBullet);

void PenetrateBullet::OnCreate() {
    Projectile::OnCreate();
    colliders = object->GetComponentsInChildren<Collider>();
}

void PenetrateBullet::Init(const Ref<CharactorAction>& action) {
    if (const Ref<Collider> own = GetComponent<Collider>(); own && InitHideTime > 0) StartRoutine(Arm(own));
    Projectile::Init(action);
    range = std::max(bulletRange, action->actionRange);
    returnTarget = action->object;
    hasDamage = true;
    StartSeeking(FollowTarget);
    steps = 0;
    if (!destroyByScript) rangeCoroutine = StartRoutine(FlyRange());
    if (resetHitTime > 0) resetCoroutine = StartRoutine(ResetHits());
}

Routine PenetrateBullet::Arm(Ref<Collider> collider) {
    collider->SetEnabled(false);
    co_await Seconds(InitHideTime);
    collider->SetEnabled(true);
}

void PenetrateBullet::OnPhysicsStep() {
    constexpr int BOOST_STEPS = 500;
    if (!rb || !characterAction.IsSet()) return;
    if (isSeeking) Seek();
    const bool isBoosted = isSeeking || steps++ < BOOST_STEPS;
    if (acc != 0) rb->velocity += object->Forward() * (isBoosted ? 2 * acc : acc);
}

Routine PenetrateBullet::FlyRange() {
    constexpr float BRAKE = 0.95f;  // of its speed is left after each step
    const float flight = overrideHideTime > 0 ? overrideHideTime : range / speed;
    if (willReturn) {
        rb->velocity *= 2.f;
        for (const double end = Time::now + flight; ActionUtility::IsAhead(end);) {
            rb->velocity *= BRAKE;
            co_await PhysicsStep();
        }
    } else if (damageTime > 0 && flight > damageTime) {
        co_await Seconds(damageTime);
        hasDamage = false;
        co_await Seconds(flight - damageTime);
    } else {
        co_await Seconds(flight);
    }
    StartReturn();
}

Routine PenetrateBullet::ResetHits() {
    while (true) {
        co_await Seconds(resetHitTime);
        if (damagedUnits.empty()) continue;
        ClearDamagedUnit();
        damage *= decreaseRate;
        for (const Ref<Collider>& collider : colliders) {  // so that it touches anew who is still inside
            collider->SetEnabled(false);
            collider->SetEnabled(true);
        }
    }
}

void PenetrateBullet::StartReturn() {
    StopRoutine(rangeCoroutine);
    StopRoutine(resetCoroutine);
    if (willReturn && returnTarget) StartRoutine(Return());
    else Hide();
}

Routine PenetrateBullet::Return() {
    constexpr float CAUGHT = 0.5f;  // metres
    constexpr float GAIN = 1.05f;   // factor on its speed in each step
    ClearDamagedUnit();
    glm::vec3 home = returnTarget->Position();
    for (float pace = 1;; pace *= GAIN) {
        if (returnTarget) home = returnTarget->Position();
        home.y = object->Position().y;
        const float distance = glm::distance(home, object->Position());
        if (distance <= CAUGHT) break;
        object->LookAt(home);
        forwardVector = object->Forward();
        rb->velocity = forwardVector * std::min(pace, distance / static_cast<float>(Time::STEP));  // never past its home
        co_await PhysicsStep();
    }
    Hide();
}

void PenetrateBullet::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>&, bool applyPassive) {
    if (hasDamage) OnHitOpponentGeneral(damagable, Owner() && !repelFromBallCenter ? Owner()->object : object, applyPassive);
}

void PenetrateBullet::OnHitWall(const Ref<Object>&) {
    OnHitWallGeneral();
    if (!passTheWall && rangeCoroutine) StartReturn();
}

void PenetrateBullet::Describe(Fields& f) {
    Projectile::Describe(f);
    FIELDS(bulletRange, willReturn, passTheWall, destroyByScript, damageTime, resetHitTime, decreaseRate, acc, repelFromBallCenter);
    FIELDS(FollowTarget, InitHideTime);
}

// --- BossSpecificPenetrateBullet ---

std::shared_ptr<BuffScriptableObject> BossSpecificPenetrateBullet::BuffOfAction(int index) const {
    const auto situation = Owner()->actionManager->SituationAt(index);
    const Ref<AddBuff> giver = situation ? situation->action.As<AddBuff>() : nullptr;
    return giver ? giver->buffScriptObject : nullptr;
}

int BossSpecificPenetrateBullet::BossCasts() const {
    const std::shared_ptr<BuffScriptableObject> script = BuffOfAction(BossActionNum());
    if (!script) return 0;
    if (!script->buff->forceStack || script->buff->maxStackCount <= 0) return 1;
    return BossBuffStackAmountToAdd == -1 ? script->buff->maxStackCount : BossBuffStackAmountToAdd;
}

void BossSpecificPenetrateBullet::RemoveStacks() {
    const std::shared_ptr<BuffScriptableObject> script = BuffOfAction(BossActionNum());
    if (!script) return;
    for (const Ref<Character>& holder : ActionUtility::ReceiversOf(*script, Owner())) holder->RemoveBuff(script->buff->buffName);
}

void BossSpecificPenetrateBullet::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool) {
    const Ref<Enemy> enemy = damagable->_character().As<Enemy>();
    const bool isBoss = enemy.As<Boss>() || (includeElite && enemy && enemy->isElite);
    if (const Ref<Character>& owner = Owner(); owner && !owner->isDying) {
        if (ResetSkillStack && enemy && owner->charAnim->GetBool("SkillEnd")) RemoveStacks();
        const int casts = isBoss ? BossCasts() : BuffOfAction(AddBuffActionNum) ? 1 : 0;
        for (int i = 0; i < casts; ++i) owner->actionManager->Cast(isBoss ? BossActionNum() : AddBuffActionNum);
        owner->charAnim->SetBool("SkillEnd", false);
    }
    const float plain = std::exchange(damage, isBoss ? damage * BossBulletSingleActionRate : damage);
    PenetrateBullet::OnHitOpponent(damagable, repelFrom, /*applyPassive=*/true);
    damage = plain;
}

void BossSpecificPenetrateBullet::Describe(Fields& f) {
    PenetrateBullet::Describe(f);
    FIELDS(ResetSkillStack, includeElite, AddBuffActionNum, BossAddBuffActionNum, BossBuffStackAmountToAdd, BossBulletSingleActionRate);
}

// --- PenetrateDropItemBullet ---

void BulletDropData::Describe(Fields& f) { FIELDS(chance, dropKey, dropDecreaseRate); }

void PenetrateDropItemBullet::Init(const Ref<CharactorAction>& action) {
    PenetrateBullet::Init(action);
    for (BulletDropData& drop : bulletDropDatas) drop.tempChance = drop.chance;
}

void PenetrateDropItemBullet::OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool) {
    if (const Ref<Enemy> enemy = damagable->_character().As<Enemy>(); enemy && !enemy->isDying) Drop(*enemy);
    PenetrateBullet::OnHitOpponent(damagable, repelFrom, /*applyPassive=*/true);
}

void PenetrateDropItemBullet::Drop(Enemy& enemy) {
    const glm::vec3 place = enemy.object->Position();
    const auto leave = [&](const std::string& key) { enemy.GenerateItem(key, place, /*jumpType=*/-1, /*destroyWithLevel=*/true); };
    if (dropItemKey == "Item_Coin") Enemy::DropCoin(Enemy::GivenCoins, place, 1, LevelManager::instance->calculatedLevel / 2 + 1);
    else if (!dropItemKey.empty()) leave(dropItemKey);
    const float drawn = Random::Value();
    for (BulletDropData& drop : bulletDropDatas) {
        if (drawn >= drop.tempChance) continue;
        leave(drop.dropKey);
        drop.tempChance -= drop.dropDecreaseRate;
    }
}

void PenetrateDropItemBullet::Describe(Fields& f) {
    PenetrateBullet::Describe(f);
    FIELDS(dropItemKey, bulletDropDatas);
}

}  // namespace game
