#pragma once

#include "game/actions/projectiles/Projectile.h"

namespace game {

// A strike that is placed, not launched: after a wait it hurts its area several times.
class Meteor : public Projectile {
public:
    bool canCrit = false;
    float waitForDamageTime = 3;     // seconds
    float waitForAnimationEnd = 3;   // seconds from the end of the last tick's interval to the pool
    Ref<Collider> ColliderOverride;  // the area; none: a sphere
    float AOERadius = 3;             // metres, times its own scale
    int DamageCount = 5;             // ticks
    float DamageInterval = 0.1f;     // seconds
    bool DamageDividedByCount = false;
    float cameraShake = 1;  // strength; none up to 0.3
    bool WillAddSp = false;
    bool ApplyPassiveOnlyOnFirstHit = false;

    void Init(const Ref<CharactorAction>& action) override;
    Routine HideSelf() override;
    void Describe(Fields& f) override;

private:
    std::vector<Ref<Collider>> Caught() const;
};

}  // namespace game
