#pragma once

#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

// Heals its target by the action's value.
class Healer : public SingleActionRateAction {
public:
    void Cast(const Ref<Character>& target) override;
};

// Heals its own unit.
class SelfHealingAction : public SingleActionRateAction {
public:
    float HealAmount = 1;
    float healthPercentage = 0;  // above 0: this share of the caster's MaxHP instead
    bool fullHeal = false;
    bool displayText = false;
    bool triggerOnHealAction = false;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

protected:
    virtual std::vector<Ref<Character>> Patients() const { return {character}; }
};

enum class TeamHealTarget { Self, WholeTeam, Hero, Minions, ExcludeSelf };

// The same for several, each by the same amount.
class TeamHealingAction : public SelfHealingAction {
public:
    TeamHealTarget healTarget = TeamHealTarget::WholeTeam;

    void Describe(Fields& f) override;

private:
    std::vector<Ref<Character>> Patients() const override;
};

// Hurts its own unit past all armour, as if the other side had done it.
class SelfTakeDamage : public CharactorAction {
public:
    float DamageAmount = 0;
    bool IsDamageByPercentage = false;  // the amount is a share of MaxHP

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Its unit dies and leaves nothing behind.
class CommitSuicide : public CharactorAction {
public:
    float DieAnimationTime = 0;  // seconds

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
