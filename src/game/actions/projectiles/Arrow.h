#pragma once

#include <vector>

#include "game/actions/projectiles/Projectile.h"

namespace game {

// Ends at the first unit or wall.
class Arrow : public Projectile {
public:
    Ref<Object> projectileDeathEffectFX;  // template, shown where it ends
    bool explosed = false;                // it has ended, and waits for its particles to fade

    void Init(const Ref<CharactorAction>& action) override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void OnHitWall(const Ref<Object>& wall) override;

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void End(float secondsToHide);

private:
    void EndHere();

    std::vector<Ref<Part>> parts;
    std::vector<Ref<Particles>> emitters;
};

// An arrow that gains speed and damage as it flies. It may seek its owner's target, pierce, or explode.
class AccArrow : public Arrow {
public:
    float acc = 0;   // metres a second gained in each physics step, forwards
    float yacc = 0;  // the same downwards, up to a tenth more or less in each launch
    bool FollowTarget = false;
    bool oneHitBullet = false;
    bool explosive = false;
    float explodeRange = 1;  // metres
    bool fliesOn = false;    // in this launch, although it is a `oneHitBullet`

    void Init(const Ref<CharactorAction>& action) override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void OnHitWall(const Ref<Object>& wall) override;

    void OnPhysicsStep() override;
    void Describe(Fields& f) override;

private:
    void Explode();

    float fall = 0;       // `yacc` of this launch
    int steps = 0;        // flown without seeking
    float maxdamage = 0;  // that those steps lead to
};

}  // namespace game
