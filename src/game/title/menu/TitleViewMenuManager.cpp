// The start-up, a step in each frame, so that the start screen goes on showing how far it is.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/records/Preferences.h"
#include "engine/views/Views.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Container.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/screens/LoadingScreenController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/MessageBox.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/backdrop/LandmarkViewController.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/map/WorldMapViewController.h"
#include "game/title/settings/WebAddresses.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

REGISTER(TitleViewMenuManager);

static void ShowLoading(float percent) {
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->SetLoading(percent);
}

void TitleViewMenuManager::OnCreate() { instance = this; }

void TitleViewMenuManager::OnStart() {
    if (!GameManager::instance) {  // opened without the start-up
        Scene::Unload(SceneController::GetSceneName(SceneController::eScene::TitleView));
        Scene::Load(SceneController::GetSceneName(SceneController::eScene::StartGame));
        return;
    }
    GameManager::instance->NoInternetPopup = NoInternetObj;
    Btn_networkBack->click.Add(this, [] { GameManager::instance->CheckIfInternetBack(); });
    if (!GameManager::instance->isDebugMode) Destroy(DeveloperPanel);
    ChatButton->SetActive(!WebAddresses::Get().chatServer.empty());
    ShowLoading(70);
    GameManager::instance->SetUpAfterTimeChanged();
    quitBack.Push(this, [this] { AskQuitGame(); });  // first: what a late purchase shows meanwhile closes before it
    StartRoutine(StartTasks());
    acceptGoogleCookies = Preferences::GetInt("AlwaysAcceptGoogleCookies") == 1;
}

Routine TitleViewMenuManager::StartTasks() {
    Log::Info("StartTasks");
    co_await NextFrame();

    if (RunState::IsRaid() && RaidBossViewController::cachedEvent) {
        displayingRaidBossMode = true;
        RaidBossViewController::GenerateInstance();
        PlayerPlate->Play("TopPanelUIAnim_ToRank");
    }
    co_await NextFrame();

    ShowLoading(72);
    PlayerSaveDataManager::instance->LoadAllData();
    PlayButton->interactable = false;
    co_await NextFrame();

    ShowLoading(73);
    SettingMenuManager::Instance()->InitView();
    AudioManager::instance->PlayMusic("Music");
    SetUpBottomBar(WORLD_TAB);
    ShowLoading(75);
    co_await ReferenceLoad();
    co_await NextFrame();

    ShowLoading(76);
    co_await LoadBackdrop();
    co_await NextFrame();

    ShowLoading(78);
    ShowWaitingClear();
    CheckTutorial();
    InitLevelBar();
    co_await NextFrame();

    ShowLoading(79);
    if (!displayingRaidBossMode) World::Try(object, [] { HeroViewController::instance->Init(); });
    co_await NextFrame();

    ShowLoading(80);
    if (NewPlayerPrefs::HasKey(RestartGameData::KEY)) {
        if (!RunState::IsRaid()) co_return OfferResume();
        World::Try(object, &RaidBossInGameViewController::HandInStoredRun);  // a raid is never taken up again
    }
    ShowScene();
    StartRoutine(TaskAfterLandmark());
    co_await NextFrame();

    SceneController::instance->HideLoadingScreen();
    // Who still taps through the end of a run doesn't begin another.
    const Ref<Deliberate> settling = PlayButton->object->AddComponent<Deliberate>();
    co_await Seconds(Deliberate::MOMENT);
    Destroy(settling);
}

Routine TitleViewMenuManager::ReferenceLoad() {
    co_await LoadTemplate(PartyViewController::instance->CellRef, &PartyViewController::instance->cellTemplate);
    co_await LoadTemplate(PartyViewController::instance->EmptyCellRef, &PartyViewController::instance->emptyCellTemplate);
    co_await LoadTemplate(HeroViewController::instance->abilityIconRef, &HeroViewController::instance->abilityIconTemplate);
    co_await LoadTemplate(MissionViewController::instance->missionCellRef, &MissionViewController::instance->missionCellTemplate);
}

Routine TitleViewMenuManager::LoadTemplate(std::string key, Ref<Object>* into) {
    if (key.empty() || *into) co_return;
    const ContentHandle loading = Content::Load(key, this);
    while (!loading.IsDone()) co_await NextFrame();
    *into = loading.GetObject();
    if (*into) SceneController::instance->releaseList.push_back(loading);
}

bool TitleViewMenuManager::AreTemplatesLoaded() const {
    return landmarkViewController && PartyViewController::instance->cellTemplate && PartyViewController::instance->emptyCellTemplate &&
           HeroViewController::instance->abilityIconTemplate;
}

// As a page opens without what has failed to load. The player is told when it fails again.
Routine TitleViewMenuManager::LoadTemplatesAgain() {
    const auto hold = ReferenceAssets::instance->HoldUI(this);
    co_await ReferenceLoad();
    if (!landmarkViewController) {
        co_await LoadBackdrop();
        MoveBackdrop(currLandmarksIndex, /*immediatedly=*/true);
        ShowBackdrop(lastViewIndex);
        if (landmarkViewController) landmarkViewController->SetUpTitleViewHero();
    }
    templateLoad = {};
    if (!AreTemplatesLoaded()) ReferenceAssets::instance->DisplayFailureMessage("Msg_LoadingError", /*isSuccess=*/false);
    PartyViewController::instance->Init();
    HeroViewController::instance->SetUpCell();
}

Routine TitleViewMenuManager::LoadBackdrop() {
    const ContentHandle backdrop = Content::Instantiate("Landmark_Ref", object, this);
    while (!backdrop.IsDone()) co_await NextFrame();
    co_await NextFrame();
    const auto init = [&] {
        landmarkViewController = backdrop.GetObject()->GetComponent<LandmarkViewController>();
        landmarkViewController->SetShown(false);
        landmarkViewController->Init();
    };
    FirebaseUtility::ErrorFunctionTryCatch(init, " landmarkViewController.Init()");
}

void TitleViewMenuManager::OpenSpecialLevels(bool areOpen) {
    SpecialLevelButtonBlock->SetActive(!areOpen);
    LeftEvents->SetActive(areOpen);
}

// The start screen is still there for a moment, and neither covers the other. Until now only that one was seen, since the title was half
// made; from now on it is only the title.
void TitleViewMenuManager::ShowScene() {
    if (StartLoadingViewController::instance) StartLoadingViewController::instance->GetComponent<Canvas>()->SetEnabled(false);
    HeroViewController::instance->worldCameraTrans->GetComponent<Camera>()->SetEnabled(true);
    Bars->SetEnabled(true);
    ShowOnlyPage(WORLD_TAB);
    if (landmarkViewController) landmarkViewController->SetShown(true);
}

// The pop-up hides the loading overlay, and resumes the run or calls GiveUpRestartData. When it can't ask, the run goes on.
void TitleViewMenuManager::OfferResume() {
    for (const Ref<Object>& part : ResumeHideUIs) part->SetActive(false);
    OpenPopUp<Component>("ResumeMenu", this, [this](Component&) { ShowScene(); }, [] { GameManager::instance->StartGame(); });
}

void TitleViewMenuManager::GiveUpRestartData() {
    RestartGameData::Forget();
    NewPlayerPrefs::Flush();
    StartRoutine(TaskAfterLandmark());
    for (const Ref<Object>& part : ResumeHideUIs) part->SetActive(true);
}

// A page that fails to set itself up doesn't keep the player from the others.
Routine TitleViewMenuManager::TaskAfterLandmark() {
    std::shared_ptr<UIHold> hold = ReferenceAssets::instance->HoldUI(this);  // the menu is seen before its pages are ready
    Log::Info("Task After Landmark");
    ShowLoading(81);
    OpenSpecialLevels(Save().normal_level >= MapLevelSetting::instance->levelInfos.at(0)->levelCount);
    UpdateSpecialDungeonButtonIcon();
    SetUpPlayerBar();
    co_await NextFrame();

    World::Try(object, [] { MissionViewController::instance->Init(); });
    co_await NextFrame();

    Log::Info("Task After Landmark : SetUpStaminaBar");
    ShowLoading(86);
    SetUpStaminaBar();
    StartRoutine(LevelUpAddStamina());
    co_await NextFrame();

    ShowLoading(89);
    World::Try(object, [] { PartyViewController::instance->Init(); });
    co_await NextFrame();

    ShowLoading(90);
    World::Try(object, [] { ShopViewController::instance->Init(); });
    UpdateLinkAccountButton();
    BeginVisit();
    hold.reset();
    co_await NextFrame();

    ShowLoading(93);
    Content::Instantiate("AudioSubManager_TitleView", nullptr, this);
    UpdateGiftCount();
    co_await NextFrame();

    ShowLoading(94);
    SpecialLevelViewController::instance->Init();
    co_await NextFrame();

    ShowLoading(97);
    co_await NextFrame();

    ShowLoading(98.8f);
    if (ExpeditionViewController::instance) ExpeditionViewController::instance->Init();
}

// The start-up reads all of it. From then on a phone may keep the game in memory for days.
void TitleViewMenuManager::ReadServerAgain() {
    constexpr double HOUR = 3600;  // seconds
    const DateTime now = FirebaseUtility::GetDateTime();
    if (now.Date() == serverReadAt.Date() && now < serverReadAt.AddSeconds(HOUR)) return;
    if (std::exchange(serverReadAt, now) == DateTime()) return;
    MapLevelSetting::instance->ReadDescendedLevels();
    PlayerSaveDataManager::instance->ReadGifts();
    IAPManager::instance->CheckForNewEvents();
    SceneController::instance->tryLoadTitleView = true;
}

// All three ways end in SetTitleViewAvailable. The breakthrough's tutorial waits until the pop-ups are through.
void TitleViewMenuManager::BeginVisit() {
    constexpr int BEFORE_MINION_LESSON = 3;
    ReadServerAgain();
    if (Save().t_tutorialPhase == BEFORE_MINION_LESSON) CheckTutorial();  // the party tab knows only now whether a minion can be upgraded
    if (Save().notRedeemLevel >= 0) progressBar->StartClearLevelAnim();
    else if (currTutorialPhase == NO_TUTORIAL || currTutorialPhase == BREAKTHROUGH) SetTitleViewAvailable(/*mustCheckRating=*/false);
    else StartTutorial(currTutorialPhase, 0);
}

void TitleViewMenuManager::SetTitleViewAvailable(bool mustCheckRating) {
    Log::Info("SetTitleViewAvailable -----");
    World::Try(object, [&] { TitleViewAvailable(mustCheckRating); });
    ReleasePopUps();
}

void TitleViewMenuManager::TitleViewAvailable(bool mustCheckRating) {
    if (SceneController::instance->autoSelectHeroView > 0) {
        DisplayMenuView(HERO_TAB);
        SceneController::instance->autoSelectHeroView = -1;
    }
    CheckForRating(mustCheckRating);
    CheckVersionUpdated();
    QueueStartUpPopUps();
    // A day that began elsewhere, or before a kill, has ended nothing yet.
    FirebaseLoginManager::instance->CatchUp([] { GameManager::instance->CheckResourceExpire(); });
    WorldMapViewController::instance->Init();
}

// What the back key does when nothing else is open. The raid's screen has no BackEntry: the way to the camera closes all that have one.
void TitleViewMenuManager::AskQuitGame() {
    constexpr float SECOND_PRESS = 2;  // seconds
    const bool isCovered = LoadingScreenController::instance || StartLoadingViewController::instance;
    if (isCovered) return;  // nobody would see what the first press says
    if (RaidBossViewController::instance) {
        AudioManager::Play("ButtonPress");
        return RaidBossViewController::instance->CloseEventView();
    }
    if (Time::now <= killAppTimer) return World::Quit();
    killAppTimer = Time::now + SECOND_PRESS;
    Content::Instantiate("KillAppConfirmBox", ReferenceAssets::instance->SafetyArea, this, [](const ContentHandle& made) {
        if (!made.Failed()) made.GetObject()->GetComponent<MessageBox>()->showTime = SECOND_PRESS;
    });
}

// --- For developers ---

static void ReloadTitle() { SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true); }

void TitleViewMenuManager::DebugUnlockAllButton() {
    if (!GameManager::instance->isDebugMode) return;
    GameManager::instance->DebugSetUnlockAll();
    ReloadTitle();
}

void TitleViewMenuManager::DebugAddCoin() {
    if (GameManager::instance->isDebugMode) PlayerSaveDataManager::instance->UpdateCoin(1'000'000'000);
}

void TitleViewMenuManager::DebugUnlockNightmare() {
    if (!GameManager::instance->isDebugMode) return;
    PlayerSaveData& save = Save();
    save.iap_coin = 100'000'000;
    save.t_tutorialPhase = 6;
    save.normal_level = save.nightmare_level = save.hell_level = save.worldend_level = MapLevelSetting::instance->gameMaxLevel;
    save.eq_enhancementStone = 1'000'000;
    save.h_heroLevels.clear();
    save.eq_hero_equippings.clear();
    save.p_minionLevels.clear();
    save.p_minionCards.clear();
    GameManager::instance->DebugSetUnlockAll();
    PlayerSaveDataManager::instance->inited = false;
    PlayerSaveDataManager::instance->SaveData();
    FirebaseLoginManager::SaveData("", PlayerSaveDataManager::data, /*jsonRawUpdate=*/true);
    PlayerSaveDataManager::instance->LoadAllData();
    ReloadTitle();
}

void TitleViewMenuManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HeroViewCanvas, PartyViewCanvas, WorldViewCanvas, ShopViewCanvas, SpecialLevelViewCanvas, Bars, QuestViewObj, BottomButtonImages,
           BottomIconColors, SelectedBottomIconColors, SpecialLevelButtonIconObjs, SpecialLevelButtonBlock);
    FIELDS(TopPannelUIAnim, PlayerPlate, PlayerIcon, PlayerNameText, PlayerLevelText, PlayerCurrExpText, PlayerRequireExpText,
           PlayerMaxExpText, PlayerProgress, StaminaText, StaminaRegenTimeText, addMaxStaminaAnim);
    FIELDS(MoreButtonsAnim, MoreFunctionPanelObject, MoreFunctionButtonObject, MoreButtonNotiObject, MoreButtonsPanelHorizontalLayoutGroup,
           MoreButtonsObj, ChatButton, GiftCountObject, GiftCountText, announcementNotiIcons);
    FIELDS(progressBar, PlayButton, PlayButtonBlock, PlayButtonText, LeftEvents, GameModeBtnGOs, WorldButtonDisplayObjs);
    FIELDS(ResumeHideUIs, HalfBlackUIBlock, NoInternetObj, Btn_networkBack, DeveloperPanel, characterRareColors, characterTypeSprites);
    CALLS(DisplayMenuView, SpecialLevelBlockOnClick, ShowPlayerProfilePopUp, ShowStaminaOffer, ShowShopSection, MoreButtonOnClick,
          ShowMoreButton, HideMoreButton, ShowSettingPopUp, ShowGiftBox, ShowQuestView, CloseQuestView, ShowAnnouncementWebView,
          DiscordLink);
    CALLS(StartGameButtonOnClick, PlayButtonBlockOnClick, SetUpNightmareMode, SwitchLandmark);
    CALLS(DebugUnlockAllButton, DebugAddCoin, DebugLvUpdate, DebugUnlockNightmare);
}

}  // namespace game
