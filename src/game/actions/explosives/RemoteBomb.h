#pragma once

#include <vector>

#include "game/actions/explosives/ExplodeArrow.h"
#include "game/actions/projectiles/Arrow.h"

// A RemoteBombArrow leaves a RemoteBombController on whom it hits, which becomes a RemoteBomb when that unit dies or its
// owner sets all of them off. The owner's SummonControllerWithRemoteBomb lists the three kinds.
namespace game {

class SummonControllerWithRemoteBomb;

// Lies there until it is set off, or its time is over; no touch does that.
class RemoteBomb : public ExplodeArrow {
public:
    bool OnHitCheckCurrentAtk = false;  // the blast takes its action's value of that moment

    void ForceExplosion();
    void onDeathHide() { Hide(); }

    void Init(const Ref<CharactorAction>& action) override;
    void Hide() override;
    void OnHitOpponent(const Ref<IDamagable>&, const Ref<Object>&, bool) override {}
    void OnHitWall(const Ref<Object>&) override {}
    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void LeaveList();

    float initSingleActoinRate = 1;  // before the stacks multiply it
};

class RemoteBombArrow : public AccArrow {
public:
    Ref<Object> BombExistFX;  // template, shown on a marked unit
    bool ExplodeWhenEnemyDied = false;
    std::vector<Ref<Object>> BombPrefab;  // templates by the number of stacks; the first serves where one is missing
    int MaxBombAmount = 0;                // stacks; a boss takes any number
    bool storedInSummonController = true;
    float randomPositionRange = 0;  // metres that the bomb lies beside the unit
    bool canLeaveBomb = true;       // in this launch

    void Init(const Ref<CharactorAction>& action) override;
    void Hide() override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void Describe(Fields& f) override;

private:
    void Mark(const Ref<Character>& unit);
    Ref<Object> BombFor(int stacks) const;

    Ref<SummonControllerWithRemoteBomb> summonController;
};

}  // namespace game
