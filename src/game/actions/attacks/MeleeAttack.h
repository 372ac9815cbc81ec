#pragma once

#include "game/actions/core/CharactorAction.h"

namespace game {

// Hits all that stand in its volumes.
class MeleeAttack : public SingleActionRateAction {
public:
    std::vector<DamageRange> damageRanges;  // none: the target alone, when it is in range

    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override;
    void Describe(Fields& f) override;

private:
    void HitTarget(const Ref<Character>& target);
};

class MeleeAOEAttack : public SingleActionRateAction {
public:
    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override;
};

}  // namespace game
