#pragma once

#include "game/actions/core/CharactorAction.h"

namespace game {

// Hits the one target that it is cast on, wherever that stands.
class MeleeAttack : public SingleActionRateAction {
public:
    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    virtual void OnHitEffect(const Ref<Character>& /*target*/) {}  // after a hit that was no execution
};

// A blow whose stun is its `passiveSkill`.
class MeleeStunAttack : public MeleeAttack {};

// Knocks things out of its target, the more the higher its level.
class MeleeSplashAttack : public MeleeAttack {
public:
    Ref<Object> splashPrefab;  // template with a Body
    float splashMaxRange = 2;  // metres a second to each side, at most
    int splashBaseCount = 1;
    float splashCountIncreaseRate = 0.05f;  // more for each level

    // The throw of a dropped thing: up to `range` metres a second to each side, 6 to 10 upwards.
    static glm::vec3 SplashVector(float range);

    void OnHitEffect(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    int Level() const;
};

}  // namespace game
