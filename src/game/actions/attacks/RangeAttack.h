#pragma once

#include "game/actions/core/CharactorAction.h"

namespace game {

// Sends a projectile at the target.
class RangeAttack : public SingleActionRateAction {
public:
    Ref<Object> bulletPrefab;  // template

    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override;
    void Describe(Fields& f) override;
};

class BurstRangeAttack : public RangeAttack {
public:
    int shootPerOnce = 1;

    void Describe(Fields& f) override;
};

class ScarlettSimpleRangeAttack : public RangeAttack {
public:
    int bounceTime = 0;
    float bounceDamageRate = 0;
    float bounceRange = 0;        // metres
    bool isOneHitButtet = false;  // a bullet ends at its first hit

    void Describe(Fields& f) override;
};

// On a bullet that hurts several times when it explodes.
class ExplodeArrow : public Component {
public:
    int DamageCount = 1;

    void Describe(Fields& f) override;
};

}  // namespace game
