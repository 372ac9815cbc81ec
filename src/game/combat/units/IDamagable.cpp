#include "game/combat/units/IDamagable.h"

#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"

namespace game {

float IDamagable::ITakeDamage(Side side, float damage, const glm::vec3& extForce, const glm::vec3& textPos, DamageKind damageType,
                              float floatingRate, bool isCritical) {
    return TakeHit({.side = side,
                    .damage = damage,
                    .kind = damageType,
                    .floatingRate = floatingRate,
                    .isCritical = isCritical,
                    .push = extForce,
                    .textPos = textPos});
}

float IDamagable::ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, const glm::vec3& textPos,
                              DamageKind damageType, float floatingRate, bool isCritical) {
    return TakeHit({.action = from,
                    .side = from->actionBelongs,
                    .damage = damage,
                    .kind = damageType,
                    .floatingRate = floatingRate,
                    .isCritical = isCritical,
                    .push = extForce,
                    .textPos = textPos});
}

float IDamagable::ITakeDamage(Side side, float damage, const glm::vec3& extForce, DamageKind damageType, float floatingRate,
                              bool isCritical) {
    return ITakeDamage(side, damage, extForce, object->Position(), damageType, floatingRate, isCritical);
}

float IDamagable::ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, DamageKind damageType,
                              float floatingRate, bool isCritical) {
    return ITakeDamage(from, damage, extForce, object->Position(), damageType, floatingRate, isCritical);
}

float IDamagable::ITakeDamage(Side side, float damage, DamageKind damageType, float floatingRate, bool showText, bool ignoreImmune) {
    return TakeHit({.side = side,
                    .damage = damage,
                    .kind = damageType,
                    .floatingRate = floatingRate,
                    .showText = showText,
                    .ignoreImmune = ignoreImmune});
}

float IDamagable::ITakeDamage(const Ref<CharactorAction>& from, float damage, DamageKind damageType, float floatingRate, bool showText,
                              bool ignoreImmune) {
    return TakeHit({.action = from,
                    .side = from.IsSet() ? from->actionBelongs : _character()->OpposingSide(),
                    .damage = damage,
                    .kind = damageType,
                    .floatingRate = floatingRate,
                    .showText = showText,
                    .ignoreImmune = ignoreImmune});
}

}  // namespace game
