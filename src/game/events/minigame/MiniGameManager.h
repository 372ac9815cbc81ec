#pragma once

#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class MiniGameComboPanel;
class MiniGameEnemy;
class MiniGameFeverGround;
class MiniGameScoreManager;
class ScrollablePages;
class SettingMenuViewController;

// The mini-game's scene: spiders come in one queue along two lanes, and the hero strikes left or right (docs/minigame.md).
class MiniGameManager : public Component {
public:
    enum class MiniGameState { Title, Ready, Playing, GameEnd };
    static inline Ref<MiniGameManager> instance;

    // --- The rules' numbers ---
    float InitTime = 30;                           // seconds
    std::vector<float> DifficultyScoreMultiplier;  // by difficulty
    std::vector<std::string> ReadyTextArr;         // terms of the countdown
    float InitMovingSpeed = 1.5f;                  // rows a second
    float MovingSpeedIncreaseRate = 0.01f;         // at each kill, as the next one
    float FeverIncreaseRate = 0.01f;
    float InitTimeToStopFeverAttack = 0.5f;  // seconds without a tap after which the hero stops whirling
    float InitAnimatorAttackSpeed = 1;
    float AnimatorAttackSpeedMultiplier = 20;  // what his blows gain for each gain of the enemies' speed
    float HitCoolDown = 0.01f;                 // seconds

    // --- The stage ---
    Ref<Animator> CameraAnimator, ArthurAnimator;
    Ref<Object> TitleStateDeco, PlayStateDeco;
    Ref<MiniGameFeverGround> FeverGround;
    Ref<Particles> FeverFX, EndFeverFX, LastFiveParticle;

    // --- The title ---
    Ref<Animator> TitleStateUI;
    Ref<MiniGameScoreManager> scoreManager;
    Ref<Text> EventTimerText;
    Ref<Object> EventEndObject;
    Ref<ScrollablePages> DifficultyObject;  // with the button that starts

    // --- Over the game ---
    Ref<Animator> PlayStateUI;
    std::vector<Ref<Image>> Hearts;
    std::vector<std::shared_ptr<Picture>> HeartSprites;  // full, empty
    Ref<Animator> TimerAnimator;
    Ref<Text> TimeCount;
    Ref<Image> TimerIcon;
    std::array<glm::vec4, 2> TimerColor{};  // the second for the last five seconds
    Ref<Animator> ScoreAnimator;
    Ref<Text> CurrScoreText, AddScoreText;
    Ref<MiniGameComboPanel> ComboObject;
    Ref<Image> NonFeverBar, FeverBar;
    Ref<Object> FeverBarSparkle;
    Ref<Animator> ReadyAnimator;
    Ref<Text> ReadyText;
    Ref<Animator> TutorialAnimator, FeveringAnimator, RedFlash, WhiteFlash, GamePauseAnimator;
    Ref<SettingMenuViewController> SettingMenu;  // of the pause

    // --- After it ---
    Ref<Animator> EndGameAnimator;
    Ref<Text> EndTitleText;
    Ref<Text> GameEndCurrScoreText, DifficultyMultiplierText, GameEndCalculatedScoreText;
    Ref<Object> HighScoreObject;
    Ref<Object> PlayAgainButton;
    std::vector<Ref<Object>> ObjectToBeDisabledWhenRestart;

    // --- State ---
    MiniGameState currGameState = MiniGameState::Title;
    int Difficulty = 0;
    int currHP = 0;
    int currScore = 0;   // multiplied once the game has ended
    float currTime = 0;  // seconds left
    float currMovingSpeed = 0;
    float currFeverRate = 0;  // 0 to 1
    bool isFever = false;     // from its announcement to the end of its closing blow
    bool EndingFever = false;
    bool canSummonDragon = true;
    bool isEventEnded = false;  // only its results are left

    // --- Its controls ---
    void StartFromTitle();
    void RestartGameButton();
    void BackToMiniGameTitle();
    void GamePause(bool isPause);
    void BackToTitleFromPause();
    void BackToTitleScene();
    void RewardButtonOnClick();
    void LeaderboardButtonOnClick();
    void LeftTapped() { TappedReaction(/*isRight=*/false); }
    void RightTapped() { TappedReaction(/*isRight=*/true); }

    void EnemyMove();  // fills the queue and moves it up, if somebody has left it

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override { isAway = !focused; }
    void Describe(Fields& f) override;

private:
    static constexpr int HEART_COUNT = 5;
    static constexpr int LAST_SECONDS = 5;

    // --- From state to state ---
    void GoBack();     // the back key
    void DressHero();  // in what the player gave him
    void TurnOnTitleUI();
    Routine ReturnToTitleUI();
    void UpdateEventTimerText();
    Routine StartAfterCamera();
    void ResetMiniGameData();
    void RestartMiniGame();
    Routine GetReadyText(float eachLineTime);
    void EnterPlayingState();
    void CountTime();
    void ShowTime();
    void GameEnded(bool isWin);
    Routine GameEndMusicDelay(bool isWin);
    Routine CloseOverlay(Ref<Animator> overlay);
    static void OpenOverlay(const Ref<Animator>& overlay, const char* state = "On");
    bool IsPaused() const { return pauseTime.IsHeld(); }

    // --- Taps ---
    void CheckKeyDown();
    void TappedReaction(bool isRight);
    void CheckHit();
    void AttackEnemy();
    void ProtectDragon();
    void GotDamaged();
    Routine EnemyAttack(float time);
    void EnemyKilled();
    void AddScore(const MiniGameEnemy& killed);
    void ResetMovingSpeed();
    void BreakStreak();
    void Swing(int attackIndex);
    void PlayHitFx();
    static void Shake(float duration, float strength);

    // --- Fever ---
    void IncreaseFeverBar();
    Routine StartFever();
    Routine DecreaseFeverBar();
    Routine EndFever();
    void ShowFeverBar(bool fever);
    void Whirl(bool on);
    void PauseFeverAttack();

    TimeHold pauseTime;
    bool isAway = false;    // the window has no focus
    bool Counting = false;  // the clock runs
    int LastFiveIndex = 0;  // the next second to announce
    bool StopTap = false;
    bool EnemyMovable = false;
    bool FacingRight = true;
    double nextStrikeTime = 0;  // game time
    int ArthurAttackIndex = 1;
    float currAnimatorAttackSpeed = 1;
    float currTimeToStopFeverAttack = 0;
    bool FeverFXIsOn = false;
    int gamesEnded = 0;          // tells whose upload has answered
    int shownEventSeconds = -1;  // left
    Routine pauseClosing;
    BackEntry back;
};

}  // namespace game
