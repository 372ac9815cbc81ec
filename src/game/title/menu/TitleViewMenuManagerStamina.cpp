// Stamina, and the start of a run that it pays for. The save holds the moment at which the bar is full again; the countdown
// only shows the way there.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "engine/views/layout/Container.h"
#include "engine/views/widgets/Group.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/progression/missions/Mission.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

std::string TitleViewMenuManager::SecondToTimeString(int second, bool showHour) {
    const std::string minutes = Format("{0:00}:{1:00}", second / 60 % 60, second % 60);
    return showHour ? Format("{0:00}:{1}", second / 3600, minutes) : minutes;
}

void TitleViewMenuManager::OnUpdate() {
    if (staminaTimer <= 0) return;
    staminaTimer -= Time::delta;
    if (staminaTimer <= 0) RecoveryStamina();
    const int second = static_cast<int>(std::max(staminaTimer, 0.0));
    if (std::exchange(shownStaminaSecond, second) != second) StaminaRegenTimeText->text = SecondToTimeString(second, /*showHour=*/false);
}

void TitleViewMenuManager::RecoveryStamina() {
    SetStamina(Save().s_stamina + 1);
    if (stamina < maxStamina) staminaTimer = SECOND_PER_STAMINA;
    else StopRegeneration();
}

void TitleViewMenuManager::SetUpStaminaBar() {
    if (!GameManager::instance->hasInternet) {
        Log::Warning("Internet -- can't set stamina bar because no internet.");
        return GameManager::instance->InternetDisconnected();
    }
    Log::Info(Format("SetUpStaminaBar: full at {0}, now {1}, stamina {2}", Save().s_staminaTimerMS, FirebaseUtility::GetDateTimeString(),
                     Save().s_stamina));
    StaminaRegenTimeText->object->SetActive(false);
    staminaTimer = -1;
    stamina = Save().s_stamina;
    maxStamina = PlayerSaveDataManager::MaxStamina();
    if (stamina < maxStamina && FirebaseUtility::IsClockSet()) CatchUpStamina();
    ShowStamina(maxStamina);
    UpdatePlayButton();
}

static std::int64_t SecondsUntilFull() {
    return std::max<std::int64_t>(Save().s_staminaTimerMS - FirebaseUtility::GetDateTime().Milliseconds(), 0) / 1000;
}

void TitleViewMenuManager::GrowStamina() {
    int& stamina = Save().s_stamina;
    const int cap = PlayerSaveDataManager::MaxStamina();
    if (stamina >= cap || !FirebaseUtility::IsClockSet()) return;
    const std::int64_t expected = cap - (SecondsUntilFull() + SECOND_PER_STAMINA - 1) / SECOND_PER_STAMINA;
    stamina = expected < 0 ? cap : std::max(stamina, static_cast<int>(expected));  // below 0: further away than a whole bar takes
    SaveCaughtUp(stamina);
}

void TitleViewMenuManager::CatchUpStamina() {
    GrowStamina();
    SetStamina(Save().s_stamina);
    if (stamina >= maxStamina) return StopRegeneration();
    staminaTimer = static_cast<double>((SecondsUntilFull() - 1) % SECOND_PER_STAMINA + 1);
    StaminaRegenTimeText->object->SetActive(true);
}

void TitleViewMenuManager::StaminaRefill(bool levelupRefill) {
    Log::Info(Format("StaminaRefill --> stamina: {0} | maxStamina: {1}", stamina, maxStamina));
    PlayerSaveData& save = Save();
    maxStamina = PlayerSaveDataManager::MaxStamina();
    SetStamina(CappedSum(save.s_stamina, levelupRefill ? maxStamina : STAMINA_REFILL_AMOUNT));
    save.s_staminaTimerMS -= std::int64_t{STAMINA_REFILL_AMOUNT} * SECOND_PER_STAMINA * 1000;
    SaveChanged(save.s_staminaTimerMS);
    if (stamina >= maxStamina) StopRegeneration();
    else if (FirebaseUtility::IsClockSet()) CatchUpStamina();  // the countdown stood still during an advert
    NotificationManager::instance->SetNotification(NotificationManager::NotificationType::StaminaFull);
}

void TitleViewMenuManager::SetStamina(int amount) {
    stamina = Save().s_stamina = amount;
    SaveCaughtUp(Save().s_stamina);  // who buys it also changes what he pays with
    ShowStamina(maxStamina);
    UpdatePlayButton();
    SpecialLevelViewController::instance->UpdateDifficultyCellAvailable();
}

void TitleViewMenuManager::StopRegeneration() {
    staminaTimer = -1;
    StaminaRegenTimeText->object->SetActive(false);
    Save().s_staminaTimerMS = -1;
    SaveCaughtUp(Save().s_staminaTimerMS);
    NotificationManager::instance->ClearNotification(NotificationManager::NotificationType::StaminaFull);
}

void TitleViewMenuManager::ShowStamina(int maximum) { StaminaText->text = Format("{0}/{1}", stamina, maximum); }

Routine TitleViewMenuManager::LevelUpAddStamina() {
    while (StaminaAddCount > 0) {
        ShowStamina(maxStamina - StaminaAddCount--);
        addMaxStaminaAnim->Play("AddMaxStamina");
        co_await Seconds(addMaxStaminaAnim->Length("AddMaxStamina"));
    }
    ShowStamina(maxStamina);
}

// --- What a start costs ---

bool TitleViewMenuManager::CheckStaminaEnough(int require) const { return Save().s_stamina >= (require < 0 ? requiredStamina : require); }

bool TitleViewMenuManager::IsStaminaEnough(int require, bool startGame) {
    if (startGame) requiredStamina = require;
    GrowStamina();
    const PlayerSaveData& save = Save();
    if (!GameManager::instance->isDebugMode) {
        if (save.s_stamina < require) return false;
        Log::Info(Format("SpendStanmina -  PlayerSaveDataManager.data.s_stamina: {0}, requiredStamina: {1}, stamina: {2}", save.s_stamina,
                         requiredStamina, save.s_stamina));
        PlayerSaveDataManager::instance->notedPrice = {require};
        if (instance) instance->stamina = save.s_stamina - require;  // none on the end screen of a run
        if (!save.isUserRated) NewPlayerPrefs::SetInt("RatingWaitCount", NewPlayerPrefs::GetInt("RatingWaitCount", 0) + require);
    }
    if (!instance || !instance->IsExpeditionViewOpen()) MissionManager::UpdateMissionStatus(Mission::MissionType::PlayGame, 0);
    return true;
}

// It is that of the highest act reached, whichever act is shown.
void TitleViewMenuManager::SetUpRequiredStamina() {
    constexpr int RAID_BOSS_STAMINA = 5;
    if (IsStartingGame()) return;
    if (displayingRaidBossMode) requiredStamina = RAID_BOSS_STAMINA;
    else if (const MainDifficulty* difficulty = MainDifficulty::Displayed())
        requiredStamina = MapLevelSetting::instance->levelInfos.at(maxLevelLandmark)->requiredStamina * difficulty->staminaFactor;
    PlayButtonText->text = "x" + ToText(requiredStamina);
    UpdatePlayButton();
}

void TitleViewMenuManager::UpdatePlayButton() {
    const bool isReached = displayingRaidBossMode || maxLevelLandmark >= currLandmarksIndex;
    PlayButton->interactable = isReached && CheckStaminaEnough(-1);
    PlayButtonBlock->SetActive(!PlayButton->interactable);
}

void TitleViewMenuManager::PlayButtonBlockOnClick() {
    if (displayingRaidBossMode || maxLevelLandmark >= currLandmarksIndex) return ShowStaminaOffer();
    ReferenceAssets::instance->DisplayFailureMessage("Msg_ActNotReached", /*isSuccess=*/false);
}

void TitleViewMenuManager::RaidBossModeSwitchHandle(bool toRaidBossMode) {
    CollapseSideButtons();
    displayingRaidBossMode = toRaidBossMode;
    SetUpRequiredStamina();
    ShowOnly(WorldButtonDisplayObjs, toRaidBossMode ? 1 : 0);
    MoreButtonsAnim->Freeze("ExpendFunctionButtons", toRaidBossMode ? 0 : MoreButtonsAnim->Length("ExpendFunctionButtons"));
    MoreFunctionButtonObject->SetActive(toRaidBossMode);
    MoreFunctionPanelObject->SetActive(!toRaidBossMode);
    MoreButtonsPanelHorizontalLayoutGroup->paused = toRaidBossMode;
    PlayerPlate->Play("TopPanelUIAnim_ToRank", toRaidBossMode ? 1 : -1);
}

// --- The start ---

void TitleViewMenuManager::StartGame() {
    if (IsStartingGame() || !IsStaminaEnough(requiredStamina, /*startGame=*/true)) return;
    NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(RunState::Mode()));
    NewPlayerPrefs::Flush();
    LeaveForRun();
}

void TitleViewMenuManager::LeaveForRun() {
    isLeaving = true;
    ReferenceAssets::instance->SetUIBlock(true);  // until the scene has gone
    GameManager::instance->StartGame();
    NoInternetObj = nullptr;
}

void TitleViewMenuManager::StartGameButtonOnClick() {
    if (IsStartingGame()) return;
    MapLevelSetting& levels = *MapLevelSetting::instance;
    PlayerSaveDataManager::instance->currGameMode = displayingRaidBossMode ? GameMode::RaidBoss : levels.GetDisplayingGameMode();
    levels.selectedLevelIndex = displayingRaidBossMode ? levels.displayingModeIndex : levels.landmarkIndex;
    if (displayingRaidBossMode) levels.selectedDungeonLevelKey = RaidBossViewController::cachedEvent->EventKey;  // other tabs set it, too
    StartGame();
}

void TitleViewMenuManager::StartGameFromSpecialLevel(int stamina) {
    if (IsStartingGame()) return;
    requiredStamina = stamina;
    StartGame();
}

}  // namespace game
