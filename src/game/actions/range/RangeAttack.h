#pragma once

#include <optional>

#include "game/actions/core/CharactorAction.h"

namespace game {

class LauraRopeArrow;
class Projectile;

// Sends a projectile from the pool straight ahead. From then on that flies, hits and earns SP by itself.
class RangeAttack : public SingleActionRateAction {
public:
    Ref<Object> bulletPrefab;      // template with a Projectile
    Ref<Object> ShootingPosition;  // none: the action's own place
    float shift = 0;               // spread of the aim: a fifth of it in metres, all of it for a lobbed shot
    bool LockTarget = false;       // aims at where the target stood, without spread
    bool fixY = false;             // aims at a height of 1 m; set for projectiles that fly level
    int bounceTime = 0;
    float bounceDamageRate = 0;
    float bounceRange = 0;        // metres
    glm::vec3 casheTargetPos{0};  // where the last lobbed shot comes down

    glm::vec3 GetTargetPos() const;
    glm::vec3 GetRandomTargetPos(const glm::vec3& oriPos) const;

    // --- All answer none when the template is no projectile ---
    virtual Ref<Projectile> SpawnProjectile(const glm::vec3& targetPos);
    Ref<Projectile> SpawnProjectile();  // from the action, as that faces
    Ref<Projectile> SpawnProjectile(const glm::vec3& targetPos, const Ref<Object>& from);

    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    struct Volley {
        int shots = 1;
        float delay = 0;                  // seconds after each shot
        std::optional<int> fan;           // degrees from the first shot to the last; none: each is aimed anew
        std::optional<glm::vec3> around;  // a point to aim at instead
    };
    Routine Shoot(Volley volley);
    virtual void AfterVolleyShot(const Ref<Projectile>& /*bullet*/) {}

    // Stands at `place` and flies level, as from `from` to `to`; it waits for its Init.
    Ref<Projectile> TakeBullet(const glm::vec3& place, const glm::vec3& from, const glm::vec3& to);
    Ref<Projectile> Launch(const Ref<Projectile>& bullet);
    glm::vec3 Muzzle() const;
    glm::vec3 PointAhead(const glm::vec3& way) const;  // from the action, at the height that it aims at

private:
    Ref<Projectile> TakeBullet(const glm::vec3& place, const glm::quat& rotation);
    Ref<Projectile> SpawnTurned(int degrees);
};

// Another name that content has for a RangeAttack.
class LockRangeAttack : public RangeAttack {};

// At a target: one aimed shot, and `shootPerOnce` more. At a place: only these.
class BurstRangeAttack : public RangeAttack {
public:
    int shootPerOnce = 3;
    float delayPerShoot = 0.2f;  // seconds
    bool RandomAngle = true;     // false: a fan
    int angle = 0;               // degrees across the fan
    bool TargetAtFrontOfLeader = false;

    void Cast(const Ref<Character>& target) override;
    void Cast(const glm::vec3& position) override;
    void Describe(Fields& f) override;

private:
    void StartBurst();
};

// A burst that grows by one shot for every ten coins picked up in the run.
class BrustRangeAttackMultiAmount : public BurstRangeAttack {
public:
    enum class MultiParameter { CoinCount };

    int minimumBullet = 1;
    int maximumBullet = 15;
    MultiParameter multiParameter = MultiParameter::CoinCount;

    void SetUpWhenCast() override;
    void Describe(Fields& f) override;
};

// The shots that abilities make bounce, pierce or burst.
class ScarlettSimpleRangeAttack : public RangeAttack {
public:
    int shootPerOnce = 1;
    float delayPerShoot = 0.2f;  // seconds
    bool RandomAngle = true;     // false: a fan
    int angle = 0;               // degrees across the fan
    bool isOneHitButtet = true;  // false: an AccArrow flies on after a hit

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    void AfterVolleyShot(const Ref<Projectile>& bullet) override;

    Ref<AudioSource> audioSource;  // of the first bouncing bullet: quieter with each shot of a volley
    float fullVolume = 1;
};

// Shoots an arrow on a rope, and no other while that one is out.
class RopeArrowAttack : public RangeAttack {
public:
    Ref<Line> ropeRenderer;           // with its points in its own space
    Ref<Object> StartPoint;           // that holds the rope
    Ref<LauraRopeArrow> currentRope;  // the arrow clears it when it is put away

    void Cast(const Ref<Character>& target) override;
    Ref<Projectile> SpawnProjectile(const glm::vec3& targetPos) override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
