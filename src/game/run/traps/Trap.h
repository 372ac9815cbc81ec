#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AdditionalPassiveSkill;
class Character;

class Trap : public Component {
public:
    float damage = 0;

    // Lightning and skills leave the list when they have fired.
    void ApplyingPassivesList(std::vector<std::shared_ptr<AdditionalPassiveSkill>>& passives, const Ref<Character>& target);
    void Describe(Fields& f) override;
};

}  // namespace game
