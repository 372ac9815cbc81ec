#pragma once

#include <vector>

#include "game/actions/range/RangeAttack.h"

namespace game {

class ActionManager;
class SummonController;

// Shoots at points of a ring of 5 m around its aim, one after the other; with `arroundSelf` outwards from itself.
class PatternRangeAttack : public RangeAttack {
public:
    int shootPerOnce = 3;
    float delayPerShoot = 0.2f;  // seconds
    float waitEvery = 1;         // shots from one such delay to the next
    float angleBetween = 0;      // radians from one point to the next
    bool randomAngle = true;     // of the first point; false: the middle one lies straight behind the aim
    bool RandomPattern = false;  // draws the angle between the points anew for each ring
    bool arroundSelf = false;
    Ref<Object> debugObject;  // is put where the last shot went, if `arroundSelf`

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

protected:
    // Angles in radians.
    struct Ring {
        glm::vec3 centre{0};
        float angle = 0;  // one step before the first point
        float step = 0;
        bool isOutwards = false;
    };
    Ring PlanRing(const glm::vec3& centre, float step) const;
    Routine ShootRing(Ring ring);
};

enum class PackagedTarget { Player, Enemy, Summonmed };

// A ring around each of several units.
class PackagedRangeAttack : public PatternRangeAttack {
public:
    PackagedTarget packagedTarget = PackagedTarget::Player;
    std::vector<Ref<ActionManager>> targets;  // for Summonmed, those of the controller
    Ref<SummonController> summonController;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine ShootRings(std::vector<Ref<ActionManager>> units);
};

}  // namespace game
