// The fever: a full gauge stops the clock, and for five seconds every tap kills.
#include "game/events/minigame/MiniGameManager.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/views/Views.h"
#include "game/events/minigame/lanes/MiniGameEnemy.h"
#include "game/events/minigame/lanes/MiniGameEnemyManager.h"
#include "game/events/minigame/lanes/MiniGameProps.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

void MiniGameManager::IncreaseFeverBar() {
    constexpr float FULL = 0.99f;
    if (isFever) return;
    currFeverRate += FeverIncreaseRate;
    // Who joins the queue from here on is met in the fever, where no dragon could be spared.
    if (currFeverRate > 1 - FeverIncreaseRate * static_cast<float>(MiniGameEnemyManager::instance->MaxEnemyAmount)) canSummonDragon = false;
    NonFeverBar->fill = currFeverRate;
    if (currFeverRate >= FULL) StartRoutine(StartFever());
}

Routine MiniGameManager::StartFever() {
    const float cachedMovingSpeed = currMovingSpeed;
    isFever = StopTap = true;
    Counting = false;
    PlayStateDeco->SetActive(false);
    OpenOverlay(FeveringAnimator);
    ShowFeverBar(true);
    FeverGround->Fade(1, /*fadeIn=*/true);
    AudioManager::Play("Skill");
    co_await Seconds(0.9);

    StopTap = false;
    currMovingSpeed *= 2;
    currTimeToStopFeverAttack = InitTimeToStopFeverAttack;
    FeveringAnimator->object->SetActive(false);
    OpenOverlay(TutorialAnimator, "Fever");
    Whirl(true);
    Shake(1, 0.3f);
    AudioManager::Play("SkillContinue");
    PlayHitFx();
    EnemyKilled();
    co_await DecreaseFeverBar();

    currMovingSpeed = cachedMovingSpeed;
    co_await EndFever();
}

Routine MiniGameManager::DecreaseFeverBar() {
    constexpr float FEVER_SECONDS = 5;
    while (currFeverRate > 0) {
        FeverBar->fill = currFeverRate;
        co_await NextFrame();
        currFeverRate = std::max(currFeverRate - Time::delta / FEVER_SECONDS, 0.f);
    }
    FeverBar->fill = 0;
}

Routine MiniGameManager::EndFever() {
    EndingFever = canSummonDragon = true;
    TutorialAnimator->object->SetActive(false);
    ArthurAnimator->SetTrigger("EndFever");
    Whirl(false);
    co_await Seconds(0.3);

    EndFeverFX->Play();
    Shake(6, 0.6f);
    PlayHitFx();
    EnemyKilled();
    co_await Seconds(1.5);

    isFever = EndingFever = false;
    Counting = true;
    ShowFeverBar(false);
    FeverGround->Fade(0.5f, /*fadeIn=*/false);
    PlayStateDeco->SetActive(true);
    MiniGameEnemyManager::instance->SetAnimationPace(1);
    EnemyMove();
}

void MiniGameManager::ShowFeverBar(bool fever) {
    FeverBar->fill = 1;
    NonFeverBar->fill = 0;
    FeverBar->object->SetActive(fever);
    FeverBarSparkle->SetActive(fever);
    NonFeverBar->object->SetActive(!fever);
}

void MiniGameManager::Whirl(bool on) {
    ArthurAnimator->SetBool("Fever", on);
    if (std::exchange(FeverFXIsOn, on) == on) return;
    if (on) FeverFX->Play();
    else FeverFX->Stop();
}

void MiniGameManager::PauseFeverAttack() {
    if (!isFever || EndingFever) return;
    currTimeToStopFeverAttack -= Time::delta;
    if (currTimeToStopFeverAttack <= 0) Whirl(false);
}

}  // namespace game
