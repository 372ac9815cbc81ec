#pragma once

#include <optional>

#include "game/Prelude.h"

namespace game {

class Character;
class CharactorAction;

// Whose hit it is. Up to `Enemy` it is the enemies', above the party's.
enum class Side { Boss = -1, Enemy = 0, Hero = 1, Minion = 2, FriendlyFire = 3 };

// How a hit is taken: Melee and Range have their receive rates, and Pure ignores armour and defence.
enum class DamageKind { None = 0, Melee = 1, Range = 2, Pure = 3 };

struct Hit {
    Ref<CharactorAction> action;  // none: a trap's, a buff's
    Side side = Side::Enemy;
    float damage = 0;
    DamageKind kind = DamageKind::None;
    float floatingRate = 0;  // random spread of an ordinary hit, extra share of a critical one
    bool isCritical = false;
    bool showText = true;
    bool ignoreImmune = false;
    std::optional<glm::vec3> push;     // metres a frame; none: no blow, so nothing guards, sounds or shakes
    std::optional<glm::vec3> textPos;  // of the number; none: at the unit
};

// Whatever attacks, projectiles, traps and effects can hurt.
class IDamagable : public Component {
public:
    // Answers the damage dealt.
    virtual float TakeHit(const Hit& hit) = 0;
    virtual bool readyToHit() const = 0;
    virtual Ref<Character> _character() const = 0;  // who takes the damage

    // --- The same from single values. With a push, and the number shown at a place or at this object ---
    float ITakeDamage(Side side, float damage, const glm::vec3& extForce, const glm::vec3& textPos, DamageKind damageType,
                      float floatingRate, bool isCritical);
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, const glm::vec3& textPos,
                      DamageKind damageType, float floatingRate, bool isCritical);
    float ITakeDamage(Side side, float damage, const glm::vec3& extForce, DamageKind damageType, float floatingRate, bool isCritical);
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, DamageKind damageType, float floatingRate,
                      bool isCritical);
    // --- Without a push. Without an action it is the opponents' hit. ---
    float ITakeDamage(Side side, float damage, DamageKind damageType, float floatingRate, bool showText, bool ignoreImmune);
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, DamageKind damageType, float floatingRate, bool showText,
                      bool ignoreImmune);
};

}  // namespace game
