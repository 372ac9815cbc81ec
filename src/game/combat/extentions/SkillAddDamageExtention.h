#pragma once

#include <string_view>

#include "game/Prelude.h"

namespace game {

class Character;
class DamageExtention;

// Gives copies of the damage extension beside it to others, as soon as it starts.
class SkillAddDamageExtention : public Component {
public:
    enum class AddExtentionTarget { Party, Hero, Summoner };

    AddExtentionTarget addExtentionTarget = AddExtentionTarget::Party;
    Ref<Object> effect;          // template shown on each unit; may be none
    bool isSelfDestroy = false;  // goes when the copies are made
    OrderedMap<Ref<Character>, Ref<DamageExtention>> addedCharacters;

    Ref<DamageExtention> ActivateDamageExtention(const Ref<DamageExtention>& extension, const Ref<Character>& unit);
    void RemoveExtention();

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
