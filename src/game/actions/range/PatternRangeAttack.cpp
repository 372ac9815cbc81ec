#include "game/actions/range/PatternRangeAttack.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(PatternRangeAttack);
REGISTER(PackagedRangeAttack);

void PatternRangeAttack::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    if (!target) return;
    Ring ring = PlanRing(GetTargetPos(), angleBetween);
    ring.isOutwards = arroundSelf;
    StartRoutine(ShootRing(ring));
}

// The drawn angles are many turns wide, which makes them as good as any.
PatternRangeAttack::Ring PatternRangeAttack::PlanRing(const glm::vec3& centre, float step) const {
    const glm::vec3 back = object->Position() - centre;
    const float behind = std::atan2(back.x, back.z) + glm::pi<float>();
    Ring ring{.centre = centre, .step = step};
    ring.angle = randomAngle ? Random::Value() * 360 : behind - step * static_cast<float>((shootPerOnce + 1) / 2);
    if (RandomPattern) {
        ring.step = glm::degrees(Random::Range(0.1f, 1.f));
        if (Random::Value() <= 0.5f) ring.step = -ring.step;
    }
    return ring;
}

Routine PatternRangeAttack::ShootRing(Ring ring) {
    constexpr float RADIUS = 5;  // metres
    for (int i = 0; i < shootPerOnce && !character->isDying; ++i) {
        ring.angle += ring.step;
        const glm::vec3 offset = glm::vec3(std::sin(ring.angle), ring.isOutwards ? 0 : 1, std::cos(ring.angle)) * RADIUS;
        if (ring.isOutwards) SpawnProjectile(object->Position() + offset, object);
        else SpawnProjectile(ring.centre + offset);
        if (debugObject) debugObject->SetPosition(object->Position() + offset);
        if (delayPerShoot <= 0 || std::fmod(static_cast<float>(i), waitEvery) != 0) continue;
        co_await Seconds(delayPerShoot);
    }
}

void PatternRangeAttack::Describe(Fields& f) {
    RangeAttack::Describe(f);
    FIELDS(shootPerOnce, delayPerShoot, waitEvery, angleBetween, randomAngle, RandomPattern, arroundSelf, debugObject);
}

void PackagedRangeAttack::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    if (packagedTarget == PackagedTarget::Summonmed) {
        if (!summonController) return;
        targets = summonController->sons;
    }
    StartRoutine(ShootRings(targets));
}

Routine PackagedRangeAttack::ShootRings(std::vector<Ref<ActionManager>> units) {
    float step = angleBetween;
    for (const Ref<ActionManager>& unit : units) {
        if (!unit) continue;
        const Ring ring = PlanRing(unit->object->Position(), step);
        step = ring.step;
        co_await ShootRing(ring);
    }
}

void PackagedRangeAttack::Describe(Fields& f) {
    PatternRangeAttack::Describe(f);
    FIELDS(packagedTarget, targets, summonController);
}

}  // namespace game
