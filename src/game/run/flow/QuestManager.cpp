// How a run starts, and what it does in every frame.
#include "game/run/flow/QuestManager.h"

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/Animator.h"
#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/RunState.h"
#include "game/run/hud/BossHPBar.h"
#include "game/run/hud/InGameExpBar.h"
#include "game/run/hud/InGameMessage.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/start/AddressableManager.h"
#include "game/shell/start/DownloadingProgressController.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/settings/SettingMenuViewController.h"

namespace game {

REGISTER(QuestManager, /*order=*/1);  // after the party and the enemies have moved

// A run that is the game's first scene loads behind the start screen, which has a scenery and a camera of its own.
static Routine StayBehindStartScreen(Ref<Object> display) {
    std::vector<Ref<Component>> hidden{CameraController::instance->GetComponent<Camera>()};
    std::ranges::copy(display->GetComponentsInChildren<Canvas>(), std::back_inserter(hidden));
    for (const Ref<Component>& each : hidden) each->SetEnabled(false);
    while (StartLoadingViewController::instance) co_await NextFrame();
    for (const Ref<Component>& each : hidden) each->SetEnabled(true);
}

void QuestManager::OnCreate() {
    instance = this;
    CoinItem::AvailableCoinCount = 0;  // those of a run that was left went with its map
    tagEnemyKillCounts.assign(EnemyScriptData::TAG_COUNT, 0);
    periodBonusEvent = std::make_shared<PeriodBonusEvent>();
}

void QuestManager::OnStart() {
    if (!startsRun) return;
    if (StartLoadingViewController::instance) StartRoutine(StayBehindStartScreen(object));
    StartRoutine(StartTasks());
}

void QuestManager::OnUpdate() {
    if (!GameManager::IsPlaying()) return;
    if (startsRun && HasLeaderFallen()) GameManager::instance->GameOver(0);  // he fell while that didn't count
    UpdateBossCursors();
    if (isBossState && lastBoss && !lastBoss->isDying) UpdateLastBossHP();
    CheckMinionRelive(/*forceReliveAll=*/false);
}

bool QuestManager::HasLeaderFallen() {
    const Ref<Character> leader = PartyManager::instance->SpawnedHero;
    return leader.IsSet() && std::ranges::count(RunState::Party()->characters, leader) == 0;
}

// --- Start ---

// A step a frame, so that the loading screen keeps moving.
Routine QuestManager::StartTasks() {
    Log::Info("InGameScene Start Tasks");
    RunState::Set(RunState::State::GameLoad);
    co_await NextFrame();
    Content::Instantiate("AudioSubManager_InGame", nullptr, this);
    DebugTextGO->SetActive(GameManager::instance->isDebugMode);
    co_await NextFrame();

    const Ref<LevelManager> levels = LevelManager::instance;
    const bool resumes = NewPlayerPrefs::HasKey(RestartGameData::KEY) && LoadRestartGameData();
    if (resumes) levels->LoadLevel(restartData->level, restartData->subLevel, /*isReload=*/true);
    else levels->LoadLevel(MapLevelSetting::instance->selectedLevelIndex, 0, /*isReload=*/false);
    if (!levels->currLevelData) {
        GameManager::instance->BackToTitle(/*showAds=*/false);
        co_return;
    }
    // What is owed comes at once: on the way to the boss no room may be left that would bring it.
    if (resumes && levels->isLastLevel) EnemyGenerateManager::instance->isCheckingEmptyEnemy = true;
    co_await NextFrame();
    if (resumes && Approximately(restartData->heroCurrHP, 0)) co_await ShowLostRun();
    else PartyManager::instance->InitPlayerSnake(resumes);
    co_await NextFrame();

    SettingMenuManager::Instance()->InitView();
    SettingMenu->SetUpView();
    Init();
    co_await NextFrame();
    CameraController::instance->Init();
    co_await NextFrame();
    PoolingManager::instance->Init();
    SceneController::instance->AddBackAction(this, [this] { GamePause(true); });
    co_await RealSeconds(2);
    while (!IAPManager::instance->eventInited) co_await NextFrame();  // a run that is taken up at once may come before the events
    if (ending == Ending::NotYet) ApplyPeriodBonus();
}

// The game ended before the end screen of a lost run or a raid was seen.
Routine QuestManager::ShowLostRun() {
    constexpr double PATIENCE = 30;  // seconds, until the events and passes are read that add to what it gives
    const IAPManager& schedule = *IAPManager::instance;
    const double end = Time::real + PATIENCE;
    while (!(schedule.eventInited && schedule.passes) && Time::real < end) co_await NextFrame();
    while (!MapManager::instance->mapData) co_await NextFrame();
    SceneController::instance->HideLoadingScreen();
    if (!RunState::IsRaid()) {
        EndLostRun();
        co_return;
    }
    while (!RaidBossInGameViewController::instance) co_await NextFrame();
    RaidBossInGameViewController::instance->SetUpFromRestartData(static_cast<float>(restartData->RaidBossDamage));
    RaidBossInGameViewController::instance->GameEnd();
}

void QuestManager::Init() {
    bossBar->object->SetActive(false);
    if (RunState::IsFirstRun()) {
        PauseMenuHomeButtonImage->picture = HomeButtonSprites.at(1);
        expBar->object->SetActive(false);
        if (AddressableManager::instance->downloadInGame) ShowDownload();
    } else if (RunState::IsRaidOrTrial()) {
        NormalGamePlayUIContainer->SetActive(false);
        expBar->InGameExppBarCanvasGroup->object->SetActive(false);
    }
}

// The rest of the game is fetched while the first run is played.
void QuestManager::ShowDownload() {
    Content::Instantiate("MiniDownloadProgress", ReferenceAssets::instance->SafetyArea, this, [](const ContentHandle& made) {
        if (made.Failed()) return;
        AddressableManager& downloads = *AddressableManager::instance;
        Log::Info("AddressableManager.instance.downloadInGame: " + ToText(downloads.downloadInGame));
        if (downloads.downloadInGame) downloads.downloadProgress = made.GetObject()->GetComponent<DownloadingProgressController>();
        else Content::ReleaseInstance(made.GetObject());
    });
}

void QuestManager::ApplyPeriodBonus() {
    const auto& events = IAPManager::instance->periodBonusEvents;
    const int modeBit = 1 << static_cast<int>(RunState::Mode());
    const auto found = std::ranges::find_if(events, [modeBit](const auto& event) { return (event->GameModeBitField & modeBit) != 0; });
    if (found == events.end()) return;
    periodBonusEvent->DropRateBonus += (*found)->DropRateBonus;
    periodBonusEvent->PlayerExpBonus += (*found)->PlayerExpBonus;
    if (periodBonusEvent->DropRateBonus > 0) LevelManager::instance->RecalculateCurrDropRateData(periodBonusEvent->DropRateBonus);
}

// --- Messages ---

void QuestManager::ShowInGameMessage(const std::string& i2Key, const glm::vec3& pos, const glm::vec3& offset,
                                     MessageShowLocation toLocation, const Ref<Character>& character, float time) {
    const bool inWorld = toLocation == MessageShowLocation::MessageCanvas;
    const Ref<Object> parent = inWorld ? MessageCanvasTrans : ReferenceAssets::instance->SafetyArea;
    Content::Instantiate(inWorld ? "InGameMessage" : "InGameMessage_safetyarea", parent, this, [=, this](const ContentHandle& made) {
        if (made.Failed()) return;
        igm = made.GetObject()->GetComponent<InGameMessage>();
        igm->Init(Translations::Has(i2Key) ? Translations::Get(i2Key) : i2Key, pos, offset, inWorld ? character : nullptr, time);
        igm->AdjustMessagePosition(toLocation);
    });
}

void QuestManager::ForceEndMessage() {
    if (igm) igm->ForceEndMessage();
}

static constexpr float OFF_SCREEN = 1500;  // units

void QuestManager::ShowFlagRoomNotice(int spawners) {
    flagRoomCount = spawners;
    flagRoomNoticeSequence.Kill();
    flagRoomNotice->object->SetActive(true);
    flagRoomNotice->SetPosition({OFF_SCREEN, flagRoomNotice->Position().y});
    flagRoomNoticeSequence = Sequence(this);
    flagRoomNoticeSequence.Append(Tween::MoveAnchored(flagRoomNotice, {0, flagRoomNotice->Position().y}, 0.2f));
}

void QuestManager::HideFlagRoomNotice() {
    if (flagRoomCount-- != 1) return;
    flagRoomNoticeSequence.Kill();
    flagRoomNoticeSequence = Sequence(this);
    flagRoomNoticeSequence.Append(Tween::ShakeScale(flagRoomNotice->object, 0.05f, 0.1f))
        .Append(Tween::MoveAnchored(flagRoomNotice, {OFF_SCREEN, flagRoomNotice->Position().y}, 0.2f));
}

void QuestManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(startsRun, HPBarPrefab, HPBarHeroPrefab, HPViewContainer, mainCanvas, DamageTextPrefab, DamageTextColors, coinContainer);
    FIELDS(NormalGamePlayUIContainer, DebugTextGO, DropCardCount, expBar, gameUpdateFreezeBlock, bossBar, cursorPrefab, cursorContainer);
    FIELDS(MinionReliveIconPrefab, MinionReliveIconContainer, MessageCanvasTrans, flagRoomNotice, flagRoomCount, GameOverBlackScreen);
    FIELDS(GamePauseAnimator, SettingMenu, PauseMenuHomeButtonImage, HomeButtonSprites, EscapeBtnCDImage, EscapeBtnCDText);
    CALLS(GamePause, TeleportButtonOnClick, BackToTitleFromPause, CancelLeaveGame, SkipButtonOnClick, BackToTitle);
}

}  // namespace game
