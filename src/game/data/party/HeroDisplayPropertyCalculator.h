#pragma once

#include <vector>

#include "game/Prelude.h"
#include "game/combat/buffs/BuffType.h"

namespace game {

// The stats that a hero's display shows.
class HeroDisplayPropertyCalculator : public Component {
public:
    std::vector<BuffType> DisplayPropertyTypes{BuffType::MaxHP,  BuffType::Attack,     BuffType::Defense,
                                               BuffType::Crit,   BuffType::CritDamage, BuffType::MovingSpeed,
                                               BuffType::SPRate, BuffType::SkillPower, BuffType::ActionSpeed};

    void Describe(Fields& f) override;
};

}  // namespace game
