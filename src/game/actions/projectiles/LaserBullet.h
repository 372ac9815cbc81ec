#pragma once

#include "game/actions/projectiles/Projectile.h"

namespace game {

// A beam that doesn't fly: at its launch and every `onUpdateTime` seconds it hurts the first unit in front of it.
class Beam : public Projectile {
public:
    Ref<Object> HitEffect;  // a child, kept at the beam's end

    virtual void ShotRay() = 0;
    virtual void DisablePrepare() { UpdateSaver = true; }  // ends the beam

    void Init(const Ref<CharactorAction>& action) override;
    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void OnHitOpponentLasar(const Ref<IDamagable>& damagable, const glm::vec3& hitPoint);

    bool UpdateSaver = false;  // no more rays in this launch
};

// Drawn as a row of its own particles. It moves with its caster, and thins away at its end.
class LaserBullet : public Beam {
public:
    float range = 20;      // metres
    float laserScale = 1;  // half the metres from one particle to the next

    void Init(const Ref<CharactorAction>& action) override;
    void ShotRay() override;
    void DisablePrepare() override;

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void Draw();

    float length = 0;         // metres of the last ray
    float dissovleTimer = 0;  // seconds since its end
};

// Drawn as a line, as far as its action reaches.
class LaserBulletB : public Beam {
public:
    Ref<Line> Laser;
    float HitOffset = 0;            // metres that the hit effect stands off the surface
    bool useLaserRotation = false;  // for the hit effect, instead of facing out of the surface
    bool AutoLockTarget = false;    // turns to its owner's target at the launch
    float MainTextureLength = 1;    // pictures for each metre of beam
    float NoiseTextureLength = 1;

    void Init(const Ref<CharactorAction>& action) override;
    void ShotRay() override;
    void DisablePrepare() override;
    void LookDirection();

    void Describe(Fields& f) override;

private:
    void Draw(const glm::vec3& end);

    float MaxLength = 0;  // metres
};

}  // namespace game
