#pragma once

#include "game/Prelude.h"

namespace game {

// One of the mini-game's queue. It comes from the pool and goes back there.
class MiniGameEnemy : public Component {
public:
    enum class State { New, Attack, Run, Die };
    enum Lane { LEFT, RIGHT };

    float HP = 1;           // strikes
    bool isDragon = false;  // who must not be struck
    float InitAnimatorSpeed = 1;
    Ref<Animator> EnemyAnimator;
    Ref<Object> ProtectShell;  // this and the next may be none
    Ref<Particles> ProtectShellBreakFX;
    Ref<Particles> ThrowCloud;

    float currHP = 0;
    int Score = 0;
    State CurrentState = State::New;
    int queue = LEFT;
    Ref<Object> EscapeExit;

    void Init();                                       // as new, in a lane by chance
    void WalkTo(const glm::vec3& place, float speed);  // takes 1 / `speed` seconds, however far it is
    void Attack();
    void ShellBreak();
    void Escape();
    void InstantKill();
    Routine Throw(glm::vec3 endPos, float angle, float velocityMultiplier);  // degrees; with 1 it lands there
    Routine Death(float time);                                               // after so many seconds the queue moves up

    void Describe(Fields& f) override;

private:
    Routine Move(glm::vec3 endPos, float speed);
    Routine Hide(float time);

    Routine walk;
    float walkSpeed = 0;  // of the last one
};

}  // namespace game
