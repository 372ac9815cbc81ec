#pragma once

#include <vector>

#include "game/actions/projectiles/PenetrateBullet.h"

namespace game {

// A bullet that stays and counts with its lit children; the more are lit, the greater the action that it releases.
class PenetrateBulletStayWithCounter : public PenetrateBullet {
public:
    std::vector<Ref<Object>> bullets;
    std::vector<Ref<CharactorAction>> actionsAccordingToCount;  // the first for one lit bullet; a gap takes the one before it
    int activatedBullet = 0;

    void ActivateBullet(int count);
    void CastAction(int removeCount);  // at the leader's target; then so many bullets go out

    void Init(const Ref<CharactorAction>& action) override;
    Routine HideSelf() override;
    void OnHitWall(const Ref<Object>&) override {}
    void Describe(Fields& f) override;

private:
    void Light(int count);
};

// Of the actions that work such a bullet. The spell that summons it hands it to them.
struct CounterBulletUser {
    Ref<PenetrateBulletStayWithCounter> spawnedBullet;

    bool HasBullet(const Ref<Character>& owner) const { return spawnedBullet && spawnedBullet->IsOutFor(owner); }
};

// Lights its bullets.
class PenetrateBulletCounterStackAction : public CharactorAction, public CounterBulletUser {
public:
    int activateCount = 1;

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Spends all that are lit. Its value is the bullet's damage, too.
class PenetrateBulletControlAction : public SingleActionRateAction, public CounterBulletUser {
public:
    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void UpdateActionValue(bool isSkill) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    void Describe(Fields& f) override;
};

// Puts it away.
class PenetrateBulletDestroyAction : public CharactorAction, public CounterBulletUser {
public:
    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
