#pragma once

#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

// Leaps to where the target stands and strikes there. The animator's trigger "EndJump" tells of the landing.
//
// It strikes with the value of its last update, and never critically: its cast has no set-up.
class JumpAttack : public CharactorAction {
public:
    std::vector<DamageRange> damageRanges;
    float height = 1;                  // twice the metres that it rises in its first step of 0.02 s
    float gravity = 0.045f;            // each step rises 2.2 times this less than the one before
    float lerpSpeed = 0.08f;           // share of the way left that a step covers
    float followSpeed = 0.5f;          // share a second by which the preview follows the target before the leap
    bool LerpSpeedRelated = false;     // slower over less than a metre, up to twice as fast over more
    bool DistanceRelated = false;      // stays longer in the air, the farther it goes
    bool StopOnlyAtTarpos = false;     // being near the height 0 is no landing
    bool ignoreNavMesh = false;        // nor is being near the ground
    std::vector<int> JumpChainAction;  // numbers of the actions that follow the strike

    glm::vec3 targetPos{0};

    void BackToIdleState();

    void ActionBeforeCast() override;
    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    void OnCreate() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

protected:
    // All for one step.
    struct Arc {
        float rise = 0;   // metres
        float fall = 0;   // metres less in each
        float share = 0;  // of the level way that is left
        int stepsInAFrame = 1;
    };
    virtual Arc TakeOff() const;
    virtual bool HasLanded() const;
    virtual Routine Strike();
    float WayLeft() const;     // metres
    float PlainShare() const;  // before `DistanceRelated`
    bool IsNearGround(float metres) const;
    void HitAround();

    bool startedJump = false;

private:
    Routine FollowTarget();
    Routine Jump();
    bool Advance(Arc& arc);  // false: it has landed
    void SetAirborne(bool isAirborne);

    Routine dashIEnumerator;
    Routine lockIEnumerator;
    bool holdsUnit = false;  // from the cast until it is idle again
};

// A flat, fast leap that strikes as it lands.
class LancerJumpAttack : public JumpAttack {
public:
    void Cast(const Ref<Character>& target) override;

private:
    Arc TakeOff() const override;
    bool HasLanded() const override;
    Routine Strike() override;
};

// Leaps to one of `targetPoss`, or else to somewhere around the target.
class RepositionJump : public JumpAttack {
public:
    float MinRandomDistance = 0;  // metres from the target
    float MaxRandomDistance = 0;
    std::vector<Ref<Object>> targetPoss;

    void ActionBeforeCast() override;
    void Describe(Fields& f) override;

private:
    glm::vec3 ChooseLanding() const;
};

// Slows the game down for a fifth of a second of its own time.
class LauraJumpAttack : public CharactorAction {
public:
    float slowMotionTimeScale = 0.1f;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine SlowMotion();

    Routine jumpCoroutine;
};

}  // namespace game
