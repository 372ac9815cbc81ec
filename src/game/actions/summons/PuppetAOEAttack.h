#pragma once

#include <vector>

#include "game/actions/melee/MeleeAOEAttack.h"

namespace game {

class SummonController;

// Swings the puppet once around its master, and hits all who are nearer than it.
class PuppetAOEAttack : public CharactorAction {
public:
    static constexpr float HIT_FREEZE_TIME = 0.15f;  // seconds

    std::vector<DamageRange> damageRanges;  // only their rates count; nobody is hit by two
    DamageType damageType = DamageType::MeleeAttack;
    Ref<Object> repelCenter;                 // none: the master
    Ref<SummonController> summonController;  // none: the one above it

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void DaulDamageInRange(const DamageRange& zone) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }

    void OnCreate() override;
    void OnDisable() override { EndFreeze(); }
    void Describe(Fields& f) override;

private:
    void Swing(const Ref<Character>& puppet);
    bool Hit(Collider& collider, float rate);
    Routine Freeze();
    void EndFreeze();

    bool SPGained = false;           // in this cast
    bool isFreezeTriggered = false;  // in this cast, too
    bool isFrozen = false;
};

}  // namespace game
