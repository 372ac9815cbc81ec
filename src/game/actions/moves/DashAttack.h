#pragma once

#include "game/actions/core/CharactorAction.h"

namespace game {

// Runs through the enemies.
class DashAttack : public CharactorAction {
public:
    DamageRange damageRange;
    std::vector<DamageRange> damageRanges;

    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override;
    void StopDashing();
    void Describe(Fields& f) override;
};

}  // namespace game
