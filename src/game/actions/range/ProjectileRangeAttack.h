#pragma once

#include "game/actions/range/RangeAttack.h"

namespace game {

// Lobs a shell that comes down where the target stood.
class ProjectileRangeAttack : public RangeAttack {
public:
    float projectileTime = 1.5f;  // seconds of the flight
    Ref<Object> previewHit;       // template of the mark where it will land
    float hitScale = 1;           // of that mark
    bool UpdateCachedPositionBeforeShot = false;
    Ref<Object> defaultTargetPos;  // where it goes when there is nobody

    void UpdateCachedPosition();  // aims anew
    Ref<Projectile> SpawnProjectileInProjectile(const glm::vec3& targetPos);

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

protected:
    glm::vec3 SetUpAndAim();
};

// Several shells at one place, each with its own spread.
class MuiltProjectileRangeAttack : public ProjectileRangeAttack {
public:
    int shootPerOnce = 5;
    float delayPerShoot = 0;  // seconds

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine Lob(glm::vec3 targetPos);
};

}  // namespace game
