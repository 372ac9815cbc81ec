#pragma once

#include "game/combat/units/Character.h"

namespace game {

// A piece of a large unit that is hit by itself: its owner takes the damage, more or less of it.
class CharacterPart : public Character {
public:
    float radio = 1;           // factor on the damage
    Ref<Character> character;  // the owner

    Ref<Character> _character() const override { return character; }
    float TakeHit(const Hit& hit) override;

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    bool IsPartOfBoss() const override { return character.IsSet() && character->IsBoss(); }
};

// A blow that reaches a unit and a part of it hits the part.
std::vector<Ref<Collider>> PartsFirst(std::vector<Ref<Collider>> colliders);

}  // namespace game
