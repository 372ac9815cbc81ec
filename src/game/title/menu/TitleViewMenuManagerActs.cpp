// Which act and difficulty the world page shows, and what follows when a run has cleared a level.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/content/Content.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/heroes/GetHeroViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/settings/WebAddresses.h"

namespace game {

// It is rewarded where it was won. This device may have shown another difficulty last.
void TitleViewMenuManager::ShowWaitingClear() {
    const int cleared = Save().notRedeemLevel;
    const MainDifficulty* won = cleared < 0 ? nullptr : MainDifficulty::Of(static_cast<GameMode>(Save().notRedeemMode));
    if (!won) return;
    MapLevelSetting& levels = *MapLevelSetting::instance;
    PlayerSaveDataManager::instance->currGameMode = won->mode;
    levels.displayingModeIndex = won->Number();
    levels.landmarkIndex = levels.GetLevelFromInt(cleared - 1).x;
}

void TitleViewMenuManager::InitLevelBar() {
    MapLevelSetting& levels = *MapLevelSetting::instance;
    currMaxLevel = LastOpenAct(levels.displayingModeIndex);
    maxLevelLandmark = levels.GetDisplayMaxLevelLandmark();
    const bool wasActPlayed = MainDifficulty::Of(RunState::Mode()) != nullptr;
    currLandmarksIndex = wasActPlayed ? std::clamp(levels.landmarkIndex, 0, maxLevelLandmark) : maxLevelLandmark;
    levels.landmarkIndex = levels.shownActs.at(levels.displayingModeIndex) = currLandmarksIndex;
    if (!displayingRaidBossMode) MoveBackdrop(currLandmarksIndex, /*immediatedly=*/true);
    else if (landmarkViewController) landmarkViewController->cachedFogIndex = currLandmarksIndex;  // where it returns to
    SetUpNightmareMode(-1);
}

// A difficulty that isn't open yet leads back to the first.
int TitleViewMenuManager::GateDifficulty(int gameModeIndex) {
    const int phase = Save().t_tutorialPhase;
    const bool isHellRefused = gameModeIndex >= MainDifficulty::HELL && phase < HELL_NOTICE;
    const bool isWorldEndRefused = gameModeIndex >= MainDifficulty::WORLD_END && (phase < WORLD_END_NOTICE || displayingRaidBossMode);
    return isHellRefused || isWorldEndRefused ? MainDifficulty::NORMAL : gameModeIndex;
}

void TitleViewMenuManager::SetUpNightmareMode(int gameModeIndex) {
    constexpr int NIGHTMARE_TAUGHT = 5;  // of t_tutorialPhase
    MapLevelSetting& levels = *MapLevelSetting::instance;
    if (const int difficulty = GateDifficulty(gameModeIndex); difficulty >= 0) {
        levels.displayingModeIndex = difficulty;
        PlayerSaveDataManager::instance->currGameMode = levels.GetDisplayingGameMode();
        NewPlayerPrefs::SetInt("displayingModeIndex", difficulty);
        NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(RunState::Mode()));
        NewPlayerPrefs::Flush();
    }
    const bool hasChoice = levels.displayingModeIndex != MainDifficulty::NORMAL || Save().t_tutorialPhase >= NIGHTMARE_TAUGHT;
    ShowDifficultyButton(hasChoice ? levels.displayingModeIndex : -1);

    currMaxLevel = LastOpenAct(levels.displayingModeIndex);
    if (const MainDifficulty* displayed = MainDifficulty::Displayed()) maxLevelLandmark = levels.GetLevelFromInt(displayed->Reached()).x;
    maxLevelLandmark = std::min(maxLevelLandmark, currMaxLevel);

    SetUpRequiredStamina();
    if (displayingRaidBossMode) RaidBossViewController::EventDifficultyUpdate(levels.displayingModeIndex);
    else ShowActOfDifficulty();
    UpdatePlayButton();
}

void TitleViewMenuManager::ShowDifficultyButton(int index) {
    ShowOnly(GameModeBtnGOs, index);
    GameModeBtnGOs.front()->Parent()->SetActive(index >= 0);
    if (index >= 0) PulseDifficultyButton(index, false);  // it may have been hidden while it was large
}

// Coming back to a difficulty leads to the act that was shown on it, and the first time to the newest.
void TitleViewMenuManager::ShowActOfDifficulty() {
    const int displayed = MapLevelSetting::instance->displayingModeIndex, shown = MapLevelSetting::instance->shownActs.at(displayed);
    const int act = shown < 0 ? maxLevelLandmark : shown;
    if (act != currLandmarksIndex) SwitchLandmark(act - currLandmarksIndex);
    progressBar->ChangeGameMode(currLandmarksIndex, maxLevelLandmark);
}

void TitleViewMenuManager::TutorialChangeNightmareMode() {
    MoveBackdrop(0, /*immediatedly=*/false);
    currLandmarksIndex = maxLevelLandmark = MapLevelSetting::instance->landmarkIndex = 0;
    SetUpNightmareMode(MainDifficulty::NIGHTMARE);
}

// --- From act to act ---

void TitleViewMenuManager::SwitchLandmark(int index) { SwitchLandmarkWithImmediatedly(index, /*immediatedly=*/false); }

void TitleViewMenuManager::SwitchLandmarkWithImmediatedly(int index, bool immediatedly) {
    const int target = currLandmarksIndex + index;
    if (target < 0 || target > LastOpenAct(MapLevelSetting::instance->displayingModeIndex)) return;
    MapLevelSetting& levels = *MapLevelSetting::instance;
    currLandmarksIndex = progressBar->currLandmarksIndex = levels.landmarkIndex = target;
    levels.shownActs.at(levels.displayingModeIndex) = target;
    landmarkHold = immediatedly ? nullptr : ReferenceAssets::instance->HoldUI(this);
    MoveBackdrop(target, immediatedly);
    progressBar->UpdateLevelArrow();
}

void TitleViewMenuManager::MoveBackdrop(int act, bool immediatedly) {
    if (landmarkViewController) return landmarkViewController->MoveToLandmark(act, immediatedly);
    if (immediatedly) return;
    UpdateLevelName();
    LandmarkMoveFinishHandle();
}

void TitleViewMenuManager::UpdateLevelName() {
    progressBar->UpdateCurrIndex(currLandmarksIndex);
    UpdatePlayButton();
}

void TitleViewMenuManager::LandmarkMoveFinishHandle() { landmarkHold.reset(); }

bool TitleViewMenuManager::IsLandmarkChangeRequired() { return progressBar->ChangeGameMode(currLandmarksIndex, maxLevelLandmark); }

// --- After a clear. It begins in TitleViewLevelProgressBar::ClearLevelAnim. ---

void TitleViewMenuManager::HoldForLevelClear(bool isHeld) { levelClearHold = isHeld ? ReferenceAssets::instance->HoldUI(this) : nullptr; }

// Several may be on their way at once: a bundle can hold more than one hero.
void TitleViewMenuManager::ShowGetNewHero(int ID) {
    Content::Instantiate("GetNewHeroView", ReferenceAssets::instance->SafetyArea, this,
                         [this, ID, hold = ReferenceAssets::instance->HoldUI(this)](const ContentHandle& made) {
                             const auto show = [&] { made.GetObject()->GetComponent<GetHeroViewController>()->GetNewHero(ID); };
                             if (!made.Failed() && World::Try(object, show)) return;
                             Content::ReleaseInstance(made.GetObject());
                             GoOnWithNewHero();
                         });
}

void TitleViewMenuManager::GoOnWithNewHero() {
    if (isRedeemingLevel) DisplayNextLandmarkAnim();
    else if (lastViewIndex == HERO_TAB) HeroViewController::instance->Reload(/*currPage=*/true);
    GoOnAfterShow();
}

void TitleViewMenuManager::DisplayNextLandmarkAnim() {
    if (!std::exchange(isRedeemingLevel, false)) return;
    HoldForLevelClear(true);
    StartRoutine(DisplayNextLevelAnim());
}

Routine TitleViewMenuManager::DisplayNextLevelAnim() {
    progressBar->BossRewardObject->SetActive(false);
    progressBar->BossBlipAnim->Freeze("BossBlip", 0);  // not before: the reward would leap back to the bar
    co_await Seconds(0.1);
    if (currLandmarksIndex == currMaxLevel) {
        if (!CheckGameClearMsg()) EndRedeemLevelHandle();
        co_return;
    }
    maxLevelLandmark = std::min(maxLevelLandmark + 1, currMaxLevel);  // an older game didn't tell the clear's difficulty
    SetUpRequiredStamina();
    Tween::Fill(progressBar->ProgressBarFill, 0, 0.5f);
    SwitchLandmarkWithImmediatedly(1, /*immediatedly=*/false);
    co_await Seconds(0.6);
    if (currLandmarksIndex == 1 && SpecialLevelButtonBlock->ActiveSelf()) {
        SpecialLevelButtonBlock->GetComponent<ClipPlayer>()->Play("UnlockTab");
        co_await Seconds(1.25);
        OpenSpecialLevels(true);
    }
    EndRedeemLevelHandle();
}

void TitleViewMenuManager::EndRedeemLevelHandle() {
    FirebaseLoginManager::instance->CatchUp([this] { UpdateWinLevelDataCore(); });
    HoldForLevelClear(false);
    if (currTutorialPhase == NO_TUTORIAL) SetTitleViewAvailable(/*mustCheckRating=*/false);
    else StartTutorial(currTutorialPhase, 0);
}

void TitleViewMenuManager::UpdateWinLevelDataCore() {
    PlayerSaveData& save = Save();
    const int cleared = std::exchange(save.notRedeemLevel, -1);
    if (cleared < 0) return;
    const MainDifficulty* difficulty = MainDifficulty::Of(RunState::Mode());
    if (difficulty) {
        // Never down: a clear whose difficulty an older game didn't tell may be taken for one of another.
        int& reached = difficulty->Reached();
        reached = std::max(reached, std::min(cleared, ActEnd(currMaxLevel)));
        SaveChanged(reached);
    }
    SaveChanged(save.notRedeemLevel);
    if (difficulty) MissionManager::UpdateMissionStatus(difficulty->mission, 0);
}

bool TitleViewMenuManager::CheckGameClearMsg() {
    const int act = MapLevelSetting::instance->landmarkIndex;
    if (RunState::Mode() != GameMode::WorldEndLevel || NewPlayerPrefs::GetInt("GameClearLevelMsg", 0) >= act) return false;
    DisplayClearGameMsgPopUpView();
    NewPlayerPrefs::SetInt("GameClearLevelMsg", act);
    return true;
}

void TitleViewMenuManager::DisplayClearGameMsgPopUpView() {
    const auto fill = [this](SubBox& message) {
        HoldForLevelClear(false);
        message.closed.Add(this, [this, view = message.object] {
            Content::ReleaseInstance(view);
            EndRedeemLevelHandle();
        });
        const Ref<Object> chat = message.object->FindDeep("ClearGameChatButton");
        chat->SetActive(!WebAddresses::Get().chatServer.empty());
        chat->GetComponent<Button>()->click.Add(this, [this] { DiscordLink(); });
    };
    OpenPopUp<SubBox>("ClearGameMsgPopUpView", this, fill, [this] { EndRedeemLevelHandle(); });
}

}  // namespace game
