#include "game/events/minigame/lanes/MiniGameEnemy.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/text/Numbers.h"
#include "game/events/minigame/MiniGameManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(MiniGameEnemy);

void MiniGameEnemy::Init() {
    EnemyAnimator->speed = InitAnimatorSpeed;
    currHP = HP;
    CurrentState = State::New;
    queue = RoundToInt(Random::Value());
    if (ProtectShell) ProtectShell->SetActive(true);
}

void MiniGameEnemy::WalkTo(const glm::vec3& place, float speed) {
    StopRoutine(walk);
    walkSpeed = speed;
    walk = StartRoutine(Move(place, speed));
}

Routine MiniGameEnemy::Move(glm::vec3 endPos, float speed) {
    const glm::vec3 start = object->Position();
    EnemyAnimator->SetFloat("WalkSpeed", speed);
    for (float progress = 0; progress < 1;) {
        co_await NextFrame();
        progress = std::min(progress + Time::delta * speed, 1.f);
        object->SetPosition(glm::mix(start, endPos, progress));
    }
    EnemyAnimator->SetFloat("WalkSpeed", 0);
}

void MiniGameEnemy::Attack() {
    CurrentState = State::Attack;
    EnemyAnimator->Play("Bite Attack");
}

void MiniGameEnemy::ShellBreak() {
    ProtectShell->SetActive(false);
    MiniGameManager::instance->WhiteFlash->Play("On");
    ProtectShellBreakFX->Play();
}

void MiniGameEnemy::Escape() {
    CurrentState = State::Run;
    object->LookAt(EscapeExit->Position());
    if (isDragon) EnemyAnimator->SetTrigger("Leaving");
    WalkTo(EscapeExit->Position(), isDragon ? walkSpeed / 5 : walkSpeed * 1.5f);
    StartRoutine(Hide(3));
}

Routine MiniGameEnemy::Throw(glm::vec3 endPos, float angle, float velocityMultiplier) {
    constexpr float GRAVITY = 9.8f;
    StopRoutine(walk);
    const float distance = glm::distance(object->Position(), endPos), slope = glm::radians(angle);
    const float speed = std::sqrt(velocityMultiplier * distance * GRAVITY / std::sin(2 * slope));
    const float forwards = speed * std::cos(slope), upwards = speed * std::sin(slope);
    object->LookAt(endPos);
    ThrowCloud->Play();
    for (float time = 0; time < distance / forwards; time += Time::delta) {
        object->Translate(object->TransformDirection(glm::vec3(0, upwards - GRAVITY * time, forwards) * Time::delta));
        co_await NextFrame();
    }
}

Routine MiniGameEnemy::Death(float time) {
    CurrentState = State::Die;
    EnemyAnimator->SetTrigger("Die");
    StartRoutine(Hide(2));
    co_await Seconds(time);
    if (!MiniGameManager::instance->EndingFever) MiniGameManager::instance->EnemyMove();
}

// In the pool it is inactive, which ends all its routines.
Routine MiniGameEnemy::Hide(float time) {
    co_await Seconds(time);
    PoolingManager::instance->HideGameObject(object);
}

void MiniGameEnemy::InstantKill() { Destroy(object); }

void MiniGameEnemy::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HP, isDragon, InitAnimatorSpeed, EnemyAnimator, ProtectShell, ProtectShellBreakFX, ThrowCloud);
}

}  // namespace game
