#pragma once

#include "game/Prelude.h"

namespace game {

class Character;
class CharactorAction;

// Whose hit it is.
struct Side {
    enum : int { Boss = -1, Enemy = 0, Hero = 1, Minion = 2, FriendlyFire = 3 };
};

// How a hit is taken: each of the first two has its receive rate.
struct DamageKind {
    enum : int { None = 0, Melee = 1, Range = 2, Pure = 3 };  // Pure: armour and defence don't count
};

// Whatever attacks, projectiles, traps and effects can hurt.
//
// All answer the damage dealt. `floatingRate`: random spread of an ordinary hit, extra share of a critical one.
class IDamagable : public Component {
public:
    // --- With a push, and the number shown at a place; without one, at the unit ---
    virtual float ITakeDamage(int side, float damage, const glm::vec3& extForce, const glm::vec3& textPos, int damageType,
                              float floatingRate, bool isCritical) = 0;
    virtual float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, const glm::vec3& textPos,
                              int damageType, float floatingRate, bool isCritical) = 0;
    virtual float ITakeDamage(int side, float damage, const glm::vec3& extForce, int damageType, float floatingRate, bool isCritical) = 0;
    virtual float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, int damageType, float floatingRate,
                              bool isCritical) = 0;
    // --- Without a push. The action may be none. ---
    virtual float ITakeDamage(int side, float damage, int damageType, float floatingRate, bool showText, bool ignoreImmune) = 0;
    virtual float ITakeDamage(const Ref<CharactorAction>& from, float damage, int damageType, float floatingRate, bool showText,
                              bool ignoreImmune) = 0;

    virtual bool readyToHit() const = 0;
    virtual Ref<Character> _character() const = 0;  // who takes the damage
};

}  // namespace game
