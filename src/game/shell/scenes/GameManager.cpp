#include "game/shell/scenes/GameManager.h"

#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/input/InputController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/settings/RatingViewController.h"
#include "services/Answer.h"
#include "services/Services.h"

namespace game {

REGISTER(GameManager);

void GameManager::OnCreate() {
    if (!BecomeOnlyInstance(*this)) return;
    ownNoInternetPopup = NoInternetPopup;
}

void GameManager::OnFocus(bool focused) {
    if (!focused || !std::exchange(isTimeReInited, false)) return;
    SetUpAfterTimeChanged();
    if (!IsTimeInited() || !FirebaseUtility::IsClockSet()) return;
    // Now, too: the server's answer may come after the first tap.
    const auto catchUp = [this] {
        CheckDay(FirebaseUtility::GetDateTime());
        if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->SetUpStaminaBar();
    };
    FirebaseLoginManager::instance->CatchUp(catchUp, /*isServerThere=*/false);
}

// --- The run ---

void GameManager::StartGame() {
    AudioManager::Stop("Music");
    NewPlayerPrefs::Flush();
    SceneController::instance->ChangeMainScene(SceneController::eScene::InGame, /*showLoading=*/true);
}

static void StopWalkingSound() {
    if (InputController::instance) InputController::instance->UpdateWalkingSound(/*isEnable=*/false);
}

void GameManager::GameOver(float delayTime) {
    if (currGameState != GameState::Playing) return;
    FacebookLogEvent::NewbieEventTracking("Death", -1);
    StopWalkingSound();
    if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->StopAllSnake();
    if (!RunState::IsTrial() && QuestManager::instance) {
        QuestManager::instance->SetUpLoseRestartData();
        QuestManager::instance->UpdateGameEndExp();
    }
    currGameState = GameState::GameOver;
    menuDelay = StartRoutine(SetMenuDelay(delayTime));
}

void GameManager::WinGame() {
    Log::Info("Win Game");
    if (currGameState != GameState::GameLoad) return;
    StopWalkingSound();
    LevelManager::instance->LevelClear();
    currGameState = GameState::GameWin;
    menuDelay = StartRoutine(SetMenuDelay(1));
}

Routine GameManager::SetMenuDelay(float seconds) {
    co_await Seconds(seconds);
    if (!QuestManager::instance) co_return;  // the player left meanwhile
    if (currGameState == GameState::GameWin) QuestManager::instance->GameEndMenuDisplay(/*isWin=*/true);
    else if (RaidBossInGameViewController::instance) RaidBossInGameViewController::instance->GameEnd();
    else if (!QuestManager::instance->CanPlayerRelive() || TutorialManager::instance || RunState::IsTrial())
        QuestManager::instance->GameEndMenuDisplay(/*isWin=*/false);
    else QuestManager::instance->ShowRelivePopUp();
}

void GameManager::BackToTitle(bool) { StartRoutine(BackToTitleTask()); }

void GameManager::BackToMainFromPause() {
    StopWalkingSound();
    if (AudioManager::instance) AudioManager::instance->StopLevelMusic(/*isPuase=*/false);
    RestartGameData::Forget();
    NewPlayerPrefs::Flush();
    StartRoutine(BackToTitleTask());
}

Routine GameManager::BackToTitleTask() {
    StopRoutine(menuDelay);  // the next run may have begun by then
    if (currGameState == GameState::GameOver) currTips = 0;
    co_await NextFrame();
    const bool isFirstRun = PlayerSaveDataManager::data->t_tutorialPhase == 0;  // which is played again
    currGameState = isFirstRun ? GameState::GameLoad : GameState::Menu;
    SceneController::instance->ChangeMainScene(isFirstRun ? SceneController::eScene::InGame : SceneController::eScene::TitleView,
                                               /*showLoading=*/true);
}

// --- Tips ---

std::string GameManager::GetLoadingMessage() {
    if (currTips == DRAW_TIP) currTips = 1 + Random::drawing.NextWhole(0, std::max(tipsCount - 1, 1));
    const std::string term = "Tips_" + ToText(currTips);
    const std::string tip = Translations::Get(term);
    return tip.empty() ? term : tip;
}

void GameManager::AskForReview() {
    const Ref<TitleViewMenuManager> title = TitleViewMenuManager::instance;
    OpenPopUp<RatingViewController>(
        "RatingView", title, [](RatingViewController& view) { view.Init(); }, [title] { title->ClosePopUpEvent(); });
}

void GameManager::SetQuestionnaireOn(bool on) {
    Log::Info("isQuestionnaireOn: " + ToText(temp) + " => " + ToText(on));
    temp = on;
}

// --- Connection ---

void GameManager::InternetDisconnected() {
    hasInternet = false;
    const Ref<Object> popup = NoInternetPopup ? NoInternetPopup : ownNoInternetPopup;
    if (popup && !popup->ActiveSelf()) popup->SetActive(true);
}

bool GameManager::IsAskingToConnect() const {
    const auto isShown = [](const Ref<Object>& popup) { return popup && popup->Active(); };
    return isShown(NoInternetPopup) || isShown(ownNoInternetPopup);
}

void GameManager::HideNoInternetPopup() {
    for (const Ref<Object>& popup : {NoInternetPopup, ownNoInternetPopup})
        if (popup) popup->SetActive(false);
}

void GameManager::CheckIfInternetBack() {
    const auto answered = [this](const services::Answer& answer, const Value& isOnline) {
        if (answer.NoConnection()) {
            if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("Msg_NoNetwork", /*isSuccess=*/false);
        } else if (!answer || isOnline == Value(true)) {
            InternetIsBack();  // after a refusal the start asks who plays
        }
    };
    services::Get().functions->Call("CheckServerStatus", {}, {this, answered});
}

void GameManager::InternetIsBack() {
    hasInternet = true;
    if (IsTimeInited()) {
        SetUpAfterTimeChanged([this] { HideNoInternetPopup(); });
        return;
    }
    HideNoInternetPopup();  // the start-up stands where the connection was lost: it begins anew
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->StartProgress();
}

void GameManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(NoInternetPopup, tipsCount);
    CALLS(CheckIfInternetBack, StartGame, BackToMainFromPause);
}

}  // namespace game
