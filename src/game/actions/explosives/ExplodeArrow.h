#pragma once

#include "game/actions/projectiles/Projectile.h"

namespace game {

// Explodes at what it touches, and hurts all around it once or several times.
class ExplodeArrow : public Projectile {
public:
    Ref<Object> Look;                     // may be none
    Ref<Object> explodeParticlePrefab;    // template
    Ref<SphereCollider> explodeCollider;  // gives the blast's centre and radius; may be none
    float explodeRange = 2;               // metres
    bool isExplodeByScale = false;        // times its own scale
    bool exploseOnGround = false;         // flies through units
    bool instantHide = false;             // its look goes at the blast
    bool instantExpo = false;             // explodes at its launch
    float ExplodeDelay = 0;               // seconds from the touch to the blast
    int DamageCount = 1;                  // ticks
    float DamageInterval = 0.5f;          // seconds
    float LongDamageScale = 1;            // factor from the second tick on
    float LongRepelScale = 1;             // the same for push and SP
    bool ApplyPassiveOnlyOnFirstHit = false;
    bool explosed = false;

    Routine Explosion(Ref<Character> target);  // who was struck; may be none

    void Init(const Ref<CharactorAction>& action) override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void OnHitWall(const Ref<Object>& wall) override;
    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

protected:
    Routine explosion;  // the one that was started last

private:
    Ref<Object> Burst();  // answers what stands at the blast's centre
    void WeakenLaterTicks();
};

// Explodes when its fuse has burnt down, if nothing set it off before.
class ExplodeArrow_Time : public ExplodeArrow {
public:
    float expoTime = 3;  // seconds

    Routine HideSelf() override;
    void Describe(Fields& f) override;
};

}  // namespace game
