// What a tap does: it strikes the front enemy, lets a dragon go, or costs a heart.
#include "game/events/minigame/MiniGameManager.h"

#include "engine/motion/Animator.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/events/minigame/MiniGameComboPanel.h"
#include "game/events/minigame/lanes/MiniGameEnemy.h"
#include "game/events/minigame/lanes/MiniGameEnemyManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/parts/CameraShake.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

static MiniGameEnemyManager& Lanes() { return *MiniGameEnemyManager::instance; }

void MiniGameManager::Shake(float duration, float strength) {
    CameraShake::shakeDuration = duration;
    CameraShake::shakeAmount = strength;
}

// A gamepad's cross comes as these keys, too.
void MiniGameManager::CheckKeyDown() {
    if (Input::KeyDown("Left")) LeftTapped();
    if (Input::KeyDown("Right")) RightTapped();
}

void MiniGameManager::TappedReaction(bool isRight) {
    constexpr float TURN = 60;  // degrees
    if (currGameState != MiniGameState::Playing || IsPaused() || StopTap || EndingFever) return;
    if (std::ssize(Lanes().currEnemies) < Lanes().MaxEnemyAmount - 2) return;
    TutorialAnimator->object->SetActive(false);
    if (isFever) {
        currTimeToStopFeverAttack = InitTimeToStopFeverAttack;
        Whirl(true);
    } else {
        FacingRight = isRight;
        ArthurAnimator->object->SetRotation(object->Rotation() * RotationOf({0, isRight ? TURN : -TURN, 0}));
    }
    CheckHit();
}

void MiniGameManager::CheckHit() {
    if (Time::now < nextStrikeTime) return;
    if (isFever) {
        PlayHitFx();
        EnemyKilled();
        return Shake(1.5f, 0.2f);
    }
    Shake(1.5f, 0.075f);
    AudioManager::Play("Wood_Stick_Whoosh_01");
    const MiniGameEnemy& front = *Lanes().Front();
    if (FacingRight == (front.queue == MiniGameEnemy::RIGHT)) AttackEnemy();
    else if (front.isDragon) ProtectDragon();
    else GotDamaged();
}

void MiniGameManager::Swing(int attackIndex) {
    nextStrikeTime = Time::now + HitCoolDown;
    ArthurAnimator->SetFloat("speedMulti", currAnimatorAttackSpeed);
    ArthurAnimator->Play("Attack" + ToText(attackIndex));
}

void MiniGameManager::AttackEnemy() {
    MiniGameEnemy& front = *Lanes().Front();
    Swing(ArthurAttackIndex++);
    PlayHitFx();
    front.currHP -= 1;
    if (front.currHP <= 0) return EnemyKilled();
    if (!front.ProtectShell) return;
    AudioManager::Play("Defend");
    front.ShellBreak();
}

void MiniGameManager::ProtectDragon() {
    WhiteFlash->Play("On");
    Swing(1);
    Lanes().Front()->Escape();
    Lanes().RemoveCurrentEnemy(0.1f);
    EnemyMovable = true;
    EnemyMove();
}

void MiniGameManager::PlayHitFx() {
    constexpr glm::vec3 AT_ITS_FACE{0, 1, -0.5f};
    ShowEffect(ReferenceAssets::instance->OnHitParticleAssetKeys.at(1), Lanes().SlotOf(0, Lanes().Front()->queue) + AT_ITS_FACE);
    Haptics::Play(Haptics::Preset::Selection);
}

// --- Mistakes ---

void MiniGameManager::ResetMovingSpeed() { currMovingSpeed = InitMovingSpeed; }

void MiniGameManager::BreakStreak() {
    ResetMovingSpeed();
    currAnimatorAttackSpeed = InitAnimatorAttackSpeed;
    ComboObject->StopCombo();
}

void MiniGameManager::GotDamaged() {
    --currHP;
    ArthurAttackIndex = 1;
    BreakStreak();
    Hearts.at(currHP)->picture = HeartSprites.at(1);
    Haptics::Play(Haptics::Preset::MediumImpact);
    AudioManager::Play("Hammer_Damage_02");
    RedFlash->Play("On");
    StartRoutine(EnemyAttack(0.1f));
    if (currHP > 0) return ArthurAnimator->SetTrigger("Defence");
    ArthurAnimator->Play("Death");
    GameEnded(/*isWin=*/false);
}

Routine MiniGameManager::EnemyAttack(float time) {
    StopTap = true;
    Lanes().Front()->Attack();
    Shake(4.5f, 0.4f);
    co_await Seconds(time);
    StopTap = false;
}

// --- Kills ---

void MiniGameManager::EnemyKilled() {
    struct Send {
        float throwSpeed;
        float deathDelay;  // seconds until the queue moves up
    };
    constexpr Send PLAIN{1.75f, 0.025f}, IN_FEVER{2.25f, 0.01f}, CLOSING_BLOW{0.5f, 1.1f};
    const Ref<MiniGameEnemy> front = Lanes().Front();
    ArthurAttackIndex = 1;
    AudioManager::Play("HitEnemy");
    AddScore(*front);

    if (!isFever && !front->isDragon) {
        currMovingSpeed += MovingSpeedIncreaseRate;
        currAnimatorAttackSpeed += MovingSpeedIncreaseRate * AnimatorAttackSpeedMultiplier;
    }
    if (EndingFever) Lanes().SetAnimationPace(0.5f);
    const Send send = EndingFever ? CLOSING_BLOW : isFever ? IN_FEVER : PLAIN;
    EnemyMovable = true;
    Lanes().RemoveCurrentEnemy(send.throwSpeed);
    front->StartRoutine(front->Death(send.deathDelay));
}

void MiniGameManager::AddScore(const MiniGameEnemy& killed) {
    if (killed.isDragon) {
        BreakStreak();
        currScore = std::max(currScore + killed.Score, 0);
        AddScoreText->text = ToText(killed.Score);
        RedFlash->Play("On");
        Shake(4.5f, 0.5f);
    } else {
        ComboObject->AddCombo();
        IncreaseFeverBar();
        const int points = static_cast<int>(std::ceil(ComboObject->currBuffScoreRate * static_cast<float>(killed.Score)));
        currScore += points;
        AddScoreText->text = "+" + ToText(points);
    }
    ScoreAnimator->Play(killed.isDragon ? "Deduct" : "Add");
    CurrScoreText->text = ToText(currScore, "N0");
}

void MiniGameManager::EnemyMove() {
    if (currGameState != MiniGameState::Playing || !std::exchange(EnemyMovable, false)) return;
    while (std::ssize(Lanes().currEnemies) < Lanes().MaxEnemyAmount) Lanes().SummonNewEnemy();
    Lanes().MoveEnemies(currMovingSpeed);
}

}  // namespace game
