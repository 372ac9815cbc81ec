#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/actions/projectiles/Projectile.h"

namespace game {

class BuffScriptableObject;
class Enemy;

// Passes through the units that it hits, as far as its range; it may come back, and hit again those that stay inside it.
class PenetrateBullet : public Projectile {
public:
    float bulletRange = 4;  // metres; it flies as far as its action reaches, if that is farther
    bool willReturn = false;
    bool passTheWall = false;
    bool destroyByScript = false;      // no range ends it
    float damageTime = 0;              // seconds after which one that doesn't return is harmless; 0: never
    float resetHitTime = 0;            // seconds after which it hits the same units again; 0: never
    float decreaseRate = 0.8f;         // factor on the damage each time
    float acc = 0;                     // metres a second gained in each physics step; at first twice that
    bool repelFromBallCenter = false;  // instead of away from its owner
    bool FollowTarget = false;
    float InitHideTime = 0;  // seconds after the launch in which it touches nothing
    bool hasDamage = true;

    void Init(const Ref<CharactorAction>& action) override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void OnHitWall(const Ref<Object>& wall) override;

    void OnCreate() override;
    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

private:
    Routine Arm(Ref<Collider> collider);
    Routine FlyRange();
    Routine ResetHits();
    void StartReturn();
    Routine Return();

    std::vector<Ref<Collider>> colliders;
    Ref<Object> returnTarget;
    float range = 0;  // of this launch
    int steps = 0;    // flown without seeking
    Routine rangeCoroutine;
    Routine resetCoroutine;
};

// Casts one of its owner's AddBuff actions at each hit; on a boss it hits harder and fills the buff's stacks.
class BossSpecificPenetrateBullet : public PenetrateBullet {
public:
    bool ResetSkillStack = false;  // the first enemy hit at a skill's end takes the buff from those who hold it
    bool includeElite = false;
    int AddBuffActionNum = -1;          // -1: none
    int BossAddBuffActionNum = -1;      // -1: the same
    int BossBuffStackAmountToAdd = -1;  // -1: as many as the buff stacks
    float BossBulletSingleActionRate = 1;

    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void Describe(Fields& f) override;

private:
    int BossActionNum() const { return BossAddBuffActionNum >= 0 ? BossAddBuffActionNum : AddBuffActionNum; }
    std::shared_ptr<BuffScriptableObject> BuffOfAction(int index) const;  // none when that is no AddBuff
    int BossCasts() const;
    void RemoveStacks();
};

struct BulletDropData {
    float chance = 0;  // 0 to 1, at the first hit
    std::string dropKey;
    float dropDecreaseRate = 0;  // taken off the chance after each drop
    float tempChance = 0;        // what is left of it in this launch

    void Describe(Fields& f);
};

// Knocks items out of the enemies that it hits.
class PenetrateDropItemBullet : public PenetrateBullet {
public:
    std::string dropItemKey;  // at every hit
    std::vector<BulletDropData> bulletDropDatas;

    void Init(const Ref<CharactorAction>& action) override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void Describe(Fields& f) override;

private:
    void Drop(Enemy& enemy);
};

}  // namespace game
