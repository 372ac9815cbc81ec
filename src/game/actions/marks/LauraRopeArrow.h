#pragma once

#include <string>

#include "game/actions/projectiles/Projectile.h"

namespace game {

// An arrow on a rope: holds on to the unit that it hits, so that its owner's skill goes on, and is reeled back in.
class LauraRopeArrow : public Projectile {
public:
    Ref<Object> projectileDeathEffectFX;  // templates: where it strikes, and where it holds
    Ref<Object> targetPositionFX;
    float onHitHoldTime = 0.5f;                     // seconds in a unit that it can't hold
    float returnRequiredTime = 0.1f;                // seconds of reeling
    std::string SkillContinue = "SkillContinue";    // trigger of the owner's animator, when it holds
    std::string RopeArrowExist = "RopeArrowExist";  // flag there, while it is out
    bool hitHold = false;

    void StartReturnRope();

    void Init(const Ref<CharactorAction>& action) override;
    void Hide() override;
    void OnHitOpponent(const Ref<IDamagable>& damagable, const Ref<Object>& repelFrom, bool applyPassive) override;
    void OnHitWall(const Ref<Object>& wall) override;

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void Stick();
    Routine ReturnAfter(float seconds);
    Routine ReturnRope();

    Ref<Object> target;
    Ref<Object> held;         // the unit that carries it along
    glm::vec3 heldOffset{0};  // metres from there
    Routine returnCoroutine;
};

}  // namespace game
