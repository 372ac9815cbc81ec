#include "game/events/minigame/MiniGameManager.h"

#include "engine/content/Content.h"
#include "engine/core/Scene.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/sound/Haptics.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/minigame/MiniGameComboPanel.h"
#include "game/events/minigame/MiniGamePopUps.h"
#include "game/events/minigame/MiniGameScoreManager.h"
#include "game/events/minigame/ScrollablePages.h"
#include "game/events/minigame/lanes/MiniGameEnemy.h"
#include "game/events/minigame/lanes/MiniGameEnemyManager.h"
#include "game/events/minigame/lanes/MiniGameProps.h"
#include "game/roster/rules/Looks.h"
#include "game/roster/rules/Slots.h"
#include "game/run/ending/LeaveGameConfirmPopUpView.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/parts/CameraShake.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/settings/SettingMenuViewController.h"

namespace game {

REGISTER(MiniGameManager);

void MiniGameManager::OnCreate() { instance = this; }

void MiniGameManager::OnStart() {
    if (!GameManager::instance) {  // opened without the start-up
        SetEnabled(false);
        Scene::Unload(object->GetScene()->name);
        Scene::Load(SceneController::GetSceneName(SceneController::eScene::StartGame));
        return;
    }
    if (!RankingEventManager::currLoadedEvent) return SetEnabled(false);  // logged out as this scene loaded, which is left again
    Content::Instantiate("AudioSubManager_MiniGame", nullptr, this);
    scoreManager->Init();
    DressHero();
    ResetMiniGameData();
    TurnOnTitleUI();
    UpdateEventTimerText();
    back.Push(this, [this] { GoBack(); });
}

void MiniGameManager::DressHero() {
    const Ref<Hero> hero = ArthurAnimator->GetComponent<Hero>();
    for (int slot = 0; slot < Slots::FACE; ++slot)
        if (const auto look = Looks::ShownIn(hero->ID, slot)) look->ShowSkin(hero);
    hero->GetComponent<HeroEquipmentPos>()->DrawFaceSkin(Save().SkinAt(hero->ID, Slots::FACE));
}

void MiniGameManager::OnUpdate() {
    if (isAway) GamePause(true);
    if (currGameState == MiniGameState::Playing) {
        CheckKeyDown();
        PauseFeverAttack();
        CountTime();
    }
    UpdateEventTimerText();
}

void MiniGameManager::OnPause(bool paused) {
    if (paused) GamePause(true);
}

void MiniGameManager::GoBack() {
    if (!GameManager::instance->hasInternet) return;  // the game would go on behind the box that says so
    if (currGameState == MiniGameState::Playing) GamePause(!IsPaused());
    else if (currGameState == MiniGameState::GameEnd) BackToMiniGameTitle();
    else BackToTitleScene();
}

void MiniGameManager::OpenOverlay(const Ref<Animator>& overlay, const char* state) {
    overlay->object->SetActive(true);
    overlay->Play(state);
}

Routine MiniGameManager::CloseOverlay(Ref<Animator> overlay) {
    overlay->Play("Off");
    co_await Seconds(0.2);
    overlay->object->SetActive(false);
}

// --- The title ---

void MiniGameManager::TurnOnTitleUI() {
    OpenOverlay(TitleStateUI);
    PlayStateUI->object->SetActive(false);
}

void MiniGameManager::UpdateEventTimerText() {
    if (!FirebaseUtility::IsClockSet()) return;  // offline it stays as it was
    const RankingEvent& event = *scoreManager->cachedEvent;
    const DateTime now = FirebaseUtility::GetDateTime();
    isEventEnded = event.IsEventStopParticipating();
    DifficultyObject->object->SetActive(!isEventEnded);
    PlayAgainButton->SetActive(!isEventEnded);
    EventEndObject->SetActive(isEventEnded);

    const double eventCountDownTime = ((isEventEnded ? event.ViewResultEndDate : event.EndDate) - now).TotalSeconds();
    if (eventCountDownTime <= 0) {
        currGameState = MiniGameState::Title;
        return BackToTitleScene();
    }
    const int seconds = static_cast<int>(std::min<double>(eventCountDownTime, std::numeric_limits<int>::max()));
    if (std::exchange(shownEventSeconds, seconds) != seconds)
        EventTimerText->SetTerm("TimeLeft", {ShopViewController::SecondToDateString(seconds, /*shortForm=*/true)});
}

void MiniGameManager::RewardButtonOnClick() { OpenPopUp<MiniGamePersonalRewardPopUp>("MiniGamePersonalRewardView", this); }

void MiniGameManager::LeaderboardButtonOnClick() { OpenPopUp<MiniGameLeaderboardPopUpView>("MiniGameRankingView", this); }

void MiniGameManager::BackToTitleScene() {
    if (currGameState != MiniGameState::Title || SceneController::instance->IsChangingScene()) return;
    AudioManager::instance->StopLevelMusic(/*isPuase=*/false);
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
}

// --- The start of a game ---

void MiniGameManager::StartFromTitle() {
    if (currGameState != MiniGameState::Title) return;
    AudioManager::instance->PlayMusic("Boss");
    Difficulty = DifficultyObject->GetCurrentPage();
    CameraAnimator->SetBool("Play", true);
    TitleStateUI->Play("Off");
    StartRoutine(StartAfterCamera());
}

Routine MiniGameManager::StartAfterCamera() {
    const auto hold = ReferenceAssets::instance->HoldUI(this);  // the title's buttons are still there while they fade
    co_await Seconds(2);
    RestartMiniGame();
}

void MiniGameManager::RestartGameButton() {
    if (currGameState != MiniGameState::GameEnd) return;
    AudioManager::instance->PlayMusic("Boss");
    ResetMiniGameData();
    RestartMiniGame();
}

void MiniGameManager::ResetMiniGameData() {
    StopAllRoutines();
    currFeverRate = 0;
    isFever = EndingFever = Counting = StopTap = false;
    canSummonDragon = FacingRight = true;
    ShowFeverBar(false);
    Whirl(false);
    EndFeverFX->StopAndClear();
    ArthurAnimator->object->SetRotation(object->Rotation());
    ArthurAnimator->Restart();
    for (const Ref<Animator>& overlay : {EndGameAnimator, GamePauseAnimator, TutorialAnimator, FeveringAnimator, ReadyAnimator})
        overlay->object->SetActive(false);
    FeverGround->object->SetActive(false);
    PlayStateDeco->SetActive(true);
}

void MiniGameManager::RestartMiniGame() {
    pauseTime.Release();
    currGameState = MiniGameState::Ready;
    currTime = InitTime;
    LastFiveIndex = LAST_SECONDS;
    ShowTime();
    TimerAnimator->Restart();
    currScore = 0;
    CurrScoreText->text = "0";
    ScoreAnimator->object->SetActive(true);
    ScoreAnimator->Restart();
    currHP = HEART_COUNT;
    for (const Ref<Image>& heart : Hearts) heart->picture = HeartSprites.at(0);
    ArthurAttackIndex = 1;
    BreakStreak();

    TitleStateDeco->SetActive(false);
    TitleStateUI->object->SetActive(false);
    for (const Ref<Object>& hidden : ObjectToBeDisabledWhenRestart) hidden->SetActive(false);
    OpenOverlay(PlayStateUI);
    MiniGameEnemyManager::instance->StartGameSummon();
    OpenOverlay(ReadyAnimator);
    StartRoutine(GetReadyText(1));
}

// The first line stands twice as long as the second; the third is only seen fading, over the game that has begun.
Routine MiniGameManager::GetReadyText(float eachLineTime) {
    for (int line = 0; line < std::ssize(ReadyTextArr); ++line) {
        ReadyText->SetTerm(ReadyTextArr[line]);
        if (line >= 2) continue;
        co_await Seconds(eachLineTime * static_cast<float>(2 - line));
    }
    EnterPlayingState();
}

void MiniGameManager::EnterPlayingState() {
    currGameState = MiniGameState::Playing;
    Counting = EnemyMovable = true;
    StartRoutine(CloseOverlay(ReadyAnimator));
    const Ref<MiniGameEnemy> placeholder = MiniGameEnemyManager::instance->Front();
    MiniGameEnemyManager::instance->RemoveCurrentEnemy(0.1f);
    placeholder->InstantKill();
    EnemyMove();
    OpenOverlay(TutorialAnimator);
}

// --- The clock, and the end ---

void MiniGameManager::CountTime() {
    if (!Counting) return;
    currTime -= Time::delta;
    ShowTime();
    if (currTime <= 0) return GameEnded(/*isWin=*/true);
    if (currTime > static_cast<float>(LastFiveIndex)) return;
    --LastFiveIndex;
    TimerAnimator->Play("Last Five");
    LastFiveParticle->Play();
}

void MiniGameManager::ShowTime() {
    TimeCount->text = ToText(static_cast<int>(std::ceil(currTime)));
    TimeCount->color = TimerIcon->color = TimerColor[currTime <= LAST_SECONDS];
}

void MiniGameManager::GameEnded(bool isWin) {
    currGameState = MiniGameState::GameEnd;
    Counting = isFever = StopTap = false;
    StartRoutine(GameEndMusicDelay(isWin));

    EndTitleText->SetTerm(isWin ? "MiniGame_End" : "MiniGame_Lost");
    const float multiplier = DifficultyScoreMultiplier.at(Difficulty);
    GameEndCurrScoreText->text = ToText(currScore, "N0");
    DifficultyMultiplierText->text = ToText(multiplier, "N2");
    currScore = static_cast<int>(std::ceil(multiplier * static_cast<float>(currScore)));
    GameEndCalculatedScoreText->text = ToText(currScore, "N0");
    for (const Ref<Object>& hidden : {ScoreAnimator->object, TutorialAnimator->object, HighScoreObject}) hidden->SetActive(false);
    OpenOverlay(EndGameAnimator);

    const auto showBest = [this, game = ++gamesEnded](bool isHighScore) {
        if (gamesEnded != game) return;
        HighScoreObject->SetActive(isHighScore);
        Haptics::Play(Haptics::Preset::Success);
    };
    RankingEventManager::UploadRecord(currScore, *scoreManager->cachedEvent, WhileThere(this, showBest), /*levelDifficulty=*/-1);
}

Routine MiniGameManager::GameEndMusicDelay(bool isWin) {
    AudioManager::instance->StopLevelMusic(/*isPuase=*/false);
    co_await Seconds(0.7);
    AudioManager::instance->PlayResultMusic(isWin);
}

void MiniGameManager::BackToMiniGameTitle() {
    if (currGameState == MiniGameState::Title) return;
    AudioManager::instance->PlayMusic("Level_Forest");
    pauseTime.Release();
    currGameState = MiniGameState::Title;
    ResetMiniGameData();
    MiniGameEnemyManager::instance->ClearAllEnemies();
    TitleStateDeco->SetActive(true);
    CameraAnimator->SetBool("Play", false);
    PlayStateUI->Play("Off");
    StartRoutine(ReturnToTitleUI());
}

Routine MiniGameManager::ReturnToTitleUI() {
    co_await Seconds(1.25);
    TurnOnTitleUI();
}

// --- The pause ---

void MiniGameManager::GamePause(bool isPause) {
    if (currGameState != MiniGameState::Playing || (isPause && IsPaused())) return;
    if (!isPause && !IsPaused()) return Log::Error("MiniGame -- can't resume: the game is not paused.");
    StopRoutine(pauseClosing);
    if (isPause) {
        pauseTime.Set(this);
        CameraShake::shakeAmount = 0;
        OpenOverlay(GamePauseAnimator);
        SettingMenu->SetUpView();
    } else {
        pauseTime.Release();
        pauseClosing = StartRoutine(CloseOverlay(GamePauseAnimator));
    }
}

void MiniGameManager::BackToTitleFromPause() {
    if (!IsPaused()) return;
    OpenPopUp<LeaveGameConfirmPopUpView>("LeaveGameConfirmBox", this, [](LeaveGameConfirmPopUpView& box) {
        box.Init();
        box.LeaveGameMessageText->SetTerm("MiniGame_Leave");
    });
}

void MiniGameManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(InitTime, DifficultyScoreMultiplier, ReadyTextArr, InitMovingSpeed, MovingSpeedIncreaseRate, FeverIncreaseRate);
    FIELDS(InitTimeToStopFeverAttack, InitAnimatorAttackSpeed, AnimatorAttackSpeedMultiplier, HitCoolDown);
    FIELDS(CameraAnimator, ArthurAnimator, TitleStateDeco, PlayStateDeco, FeverGround, FeverFX, EndFeverFX, LastFiveParticle);
    FIELDS(TitleStateUI, scoreManager, EventTimerText, EventEndObject, DifficultyObject);
    FIELDS(PlayStateUI, Hearts, HeartSprites, TimerAnimator, TimeCount, TimerIcon, TimerColor, ScoreAnimator, CurrScoreText, AddScoreText);
    FIELDS(ComboObject, NonFeverBar, FeverBar, FeverBarSparkle, ReadyAnimator, ReadyText);
    FIELDS(TutorialAnimator, FeveringAnimator, RedFlash, WhiteFlash, GamePauseAnimator, SettingMenu);
    FIELDS(EndGameAnimator, EndTitleText, GameEndCurrScoreText, DifficultyMultiplierText, GameEndCalculatedScoreText);
    FIELDS(HighScoreObject, PlayAgainButton, ObjectToBeDisabledWhenRestart);
    CALLS(StartFromTitle, RestartGameButton, BackToMiniGameTitle, GamePause, BackToTitleFromPause, BackToTitleScene);
    CALLS(RewardButtonOnClick, LeaderboardButtonOnClick, LeftTapped, RightTapped);
}

}  // namespace game
