#pragma once

#include "game/combat/units/Character.h"

namespace game {

// A piece of a large unit that is hit by itself: its owner takes the damage, more or less of it.
class CharacterPart : public Character {
public:
    float radio = 1;           // factor on the damage
    Ref<Character> character;  // the owner

    Ref<Character> _character() const override { return character; }
    float ITakeDamage(int side, float damage, const glm::vec3& extForce, const glm::vec3& textPos, int damageType, float floatingRate,
                      bool isCritical) override;
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, const glm::vec3& textPos, int damageType,
                      float floatingRate, bool isCritical) override;
    float ITakeDamage(int side, float damage, const glm::vec3& extForce, int damageType, float floatingRate, bool isCritical) override;
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, const glm::vec3& extForce, int damageType, float floatingRate,
                      bool isCritical) override;
    float ITakeDamage(int side, float damage, int damageType, float floatingRate, bool showText, bool ignoreImmune) override;
    float ITakeDamage(const Ref<CharactorAction>& from, float damage, int damageType, float floatingRate, bool showText,
                      bool ignoreImmune) override;

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
