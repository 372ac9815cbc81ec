#pragma once

#include <deque>

#include "engine/text/DateTime.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class LandmarkViewController;
class LeaderboardPlayerIcon;
class SubBox;
class TitleViewLevelProgressBar;
class UIHold;

// The home between runs. It exists only while the title scene is loaded, which tells the others that the title is shown.
// docs/title.md tells how the scene is put together.
class TitleViewMenuManager : public Component {
public:
    enum Tab { HERO_TAB, PARTY_TAB, WORLD_TAB, SHOP_TAB, SPECIAL_TAB, TAB_COUNT };

    // Values of currTutorialPhase. The save's t_tutorialPhase counts otherwise: see CheckTutorial.
    enum Tutorial {
        NO_TUTORIAL = -1,
        ADD_MINION = 0,
        UPGRADE_HERO = 1,
        UPGRADE_MINION = 2,
        NIGHTMARE = 3,
        EXPEDITIONS = 4,
        HELL_NOTICE = 6,
        BREAKTHROUGH = 7,
        WORLD_END_NOTICE = 8,
    };

    static constexpr int SECOND_PER_STAMINA = 900;
    static constexpr int STAMINA_REFILL_AMOUNT = 20;

    static inline Ref<TitleViewMenuManager> instance;
    static inline DateTime serverReadAt;    // game's clock
    static inline int requiredStamina = 0;  // of the next start
    static inline int StaminaAddCount = 0;  // raises of the stamina cap still to be shown

    // --- Pages and tabs ---
    Ref<Canvas> HeroViewCanvas;
    Ref<Canvas> PartyViewCanvas;
    Ref<Canvas> WorldViewCanvas;
    Ref<Canvas> ShopViewCanvas;
    Ref<Canvas> SpecialLevelViewCanvas;
    Ref<Canvas> Bars;          // at the top and the bottom, over all pages
    Ref<SubBox> QuestViewObj;  // the missions
    std::vector<Ref<Image>> BottomButtonImages;
    std::vector<glm::vec4> BottomIconColors;  // this and the next two by MapLevelSetting::specialDungeonButtonIndex
    std::vector<glm::vec4> SelectedBottomIconColors;
    std::vector<Ref<Object>> SpecialLevelButtonIconObjs;
    Ref<Object> SpecialLevelButtonBlock;  // covers its tab until the first act is cleared

    // --- The player's bar ---
    Ref<ClipPlayer> TopPannelUIAnim;
    Ref<ClipPlayer> PlayerPlate;  // turns from the player's name to the rank while a raid boss is shown
    Ref<LeaderboardPlayerIcon> PlayerIcon;
    Ref<Text> PlayerNameText;
    std::vector<Ref<Text>> PlayerLevelText;
    Ref<Text> PlayerCurrExpText;  // shares its parent with the next one
    Ref<Text> PlayerRequireExpText;
    Ref<Text> PlayerMaxExpText;
    std::vector<Ref<Image>> PlayerProgress;
    Ref<Text> StaminaText;
    Ref<Text> StaminaRegenTimeText;
    Ref<ClipPlayer> addMaxStaminaAnim;

    // --- Side buttons ---
    Ref<ClipPlayer> MoreButtonsAnim;
    Ref<Object> MoreFunctionPanelObject;   // their column
    Ref<Object> MoreFunctionButtonObject;  // unfolds the column, which is folded while a raid boss is shown
    Ref<Object> MoreButtonNotiObject;
    Ref<Container> MoreButtonsPanelHorizontalLayoutGroup;
    Ref<SubBox> MoreButtonsObj;  // the drawer with those that are seldom used
    Ref<Object> ChatButton;
    Ref<Object> GiftCountObject;
    Ref<Text> GiftCountText;
    std::vector<Ref<Object>> announcementNotiIcons;

    // --- The world page ---
    Ref<TitleViewLevelProgressBar> progressBar;
    Ref<Button> PlayButton;
    Ref<Object> PlayButtonBlock;  // covers it while it is grey, and tells why
    Ref<Text> PlayButtonText;
    Ref<Object> LeftEvents;                           // hidden until the first act is cleared, as the special levels are
    std::vector<Ref<Object>> GameModeBtnGOs;          // button i is shown on difficulty i and leads to the next
    std::vector<Ref<Object>> WorldButtonDisplayObjs;  // for the acts, for a raid boss

    // --- Over the pages, and for other screens ---
    std::vector<Ref<Object>> ResumeHideUIs;
    Ref<Object> HalfBlackUIBlock;
    Ref<Object> NoInternetObj;
    Ref<Button> Btn_networkBack;
    Ref<Object> DeveloperPanel;
    std::vector<glm::vec4> characterRareColors;  // no rule reads this and the next: screens ask ReferenceAssets
    std::vector<std::shared_ptr<Picture>> characterTypeSprites;

    // --- State ---
    Ref<LandmarkViewController> landmarkViewController;  // none until it is loaded, and if that failed
    int lastViewIndex = WORLD_TAB;                       // the open tab
    int currLandmarksIndex = -1;                         // the act that is shown
    int maxLevelLandmark = 0;                            // highest act reached on the displayed difficulty
    int currMaxLevel = 0;                                // last act that has the displayed difficulty
    bool isRedeemingLevel = false;                       // the view of an act's reward calls DisplayNextLandmarkAnim when it closes
    bool displayingRaidBossMode = false;
    int currTutorialPhase = NO_TUTORIAL;  // due, or running
    bool triggerTutorialWithWeapon = false;
    int stamina = 0;  // as shown
    int maxStamina = 0;
    double staminaTimer = 0;  // seconds to the next point; at or below 0 nothing counts
    bool acceptGoogleCookies = false;

    // --- Start-up ---
    void GiveUpRestartData();                          // the stored run is not resumed: the start-up goes on
    void SetTitleViewAvailable(bool mustCheckRating);  // the player takes over, after the pop-ups that wait
    void AskQuitGame();
    void ReadServerAgain();  // what it shows of the server: once on each day, and after an hour

    // --- Pop-ups that open by themselves, one after another ---
    // What `action` opens must call ClosePopUpEvent when it closes, and when it fails to open.
    void AddPopUpEvent(std::function<void()> action);
    void ClosePopUpEvent();                                            // nothing unless one of them is showing
    void GoOnAfterShow();                                              // the same, unless a calendar that brought it is still open
    bool IsPopUpShowing() const { return popUpQueue != Queue::Idle; }  // or they wait for the start-up or a tutorial
    void ReleasePopUps();                                              // ends that wait
    void ShowEventPopUp(const std::string& key);
    void CheckForRating(bool mustShow);
    void CheckVersionUpdated();
    void ShowAnnouncementWebView(bool isAuto);
    void DisplayFacebookConflictPopUp();

    // --- Tabs ---
    void DisplayMenuView(int index);
    void SetUpBottomBar(int index);
    void UpdateSpecialDungeonButtonIcon();
    void SpecialLevelBlockOnClick();

    // --- The player's bar and the side buttons ---
    void ShowPlayerIconPanel(bool expand);
    void SetUpPlayerBar();
    void DisplayPlayerMaxLevel();
    void UpdatePlayerExpText(int curr, int req);
    void SetUpPlayerAvatar();
    void ShowPlayerProfilePopUp();
    void ShowStaminaOffer();
    void ShowShopSection(int index);
    void MoreButtonOnClick();
    void ShowMoreButton();
    void HideMoreButton();
    void ShowSettingPopUp();
    void ShowGiftBox();
    void ShowQuestView();
    void CloseQuestView();
    void UpdateGiftCount();
    void UpdateMoreButtonNotiIcon();
    void DiscordLink();
    void OpenPageLinkHandle(const std::string& firstLink, const std::string& backUpLink);  // an app's link, else the web page
    void UpdateUILanguage();
    void UpdateSkipAdText();
    void UpdateLinkAccountButton();

    // --- Stamina, and the start of a run ---
    static std::string SecondToTimeString(int second, bool showHour);  // "01:01:40", or "01:40"
    void SetUpStaminaBar();                                            // from the save and the game's clock
    static void GrowStamina();                                         // the same in the save alone, for whoever gives or takes some
    void RecoveryStamina();
    void StaminaRefill(bool levelupRefill);
    Routine LevelUpAddStamina();
    bool CheckStaminaEnough(int require) const;                // below 0: requiredStamina
    static bool IsStaminaEnough(int require, bool startGame);  // and notes it for PlayerSaveDataManager::SpendStamina
    void SetUpRequiredStamina();
    void RaidBossModeSwitchHandle(bool toRaidBossMode);
    bool IsStartingGame() const { return isLeaving; }  // further starts are ignored
    void LeaveForRun();                                // of the mode and level that are chosen, without asking for stamina
    void StartGame();
    void StartGameButtonOnClick();
    void PlayButtonBlockOnClick();
    void StartGameFromSpecialLevel(int stamina);

    // --- Acts and difficulties ---
    void InitLevelBar();
    void SetUpNightmareMode(int gameModeIndex);  // -1 keeps the difficulty
    void SwitchLandmark(int index);              // by so many acts
    void SwitchLandmarkWithImmediatedly(int index, bool immediatedly);
    void UpdateLevelName();           // the backdrop shows the act now
    void LandmarkMoveFinishHandle();  // and has come to rest
    bool IsLandmarkChangeRequired();
    void TutorialChangeNightmareMode();

    // --- What a run has cleared ---
    void HoldForLevelClear(bool isHeld);  // the input, while the flow plays by itself
    void ShowGetNewHero(int ID);
    void GoOnWithNewHero();  // he was presented, or couldn't be
    void DisplayNextLandmarkAnim();
    void EndRedeemLevelHandle();
    void UpdateWinLevelDataCore();
    bool CheckGameClearMsg();
    void DisplayClearGameMsgPopUpView();

    // --- Tutorials ---
    void CheckTutorial();
    void StartTutorial(int index, float waitTime);  // ignored while one runs
    void EndTutorial();
    bool IsTeaching(Tutorial which) const { return isTutorialRunning && currTutorialPhase == which; }
    static void StoreTutorialPhase(int phase);  // in the save, where it never goes down

    // --- Only with the developers' switch ---
    void DebugUnlockAllButton();
    void DebugAddCoin();
    void DebugLvUpdate(const std::string&) {}
    void DebugUnlockNightmare();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnFocus(bool focused) override;
    void Describe(Fields& f) override;

    // `into` is a field of a screen of this scene, and so lives as long as the routine. It stays empty when the load fails.
    Routine LoadTemplate(std::string key, Ref<Object>* into);

private:
    enum class Queue { Held, Idle, Showing };

    Routine StartTasks();
    Routine ReferenceLoad();
    Routine LoadBackdrop();
    void ShowScene();
    void OpenSpecialLevels(bool areOpen);
    bool AreTemplatesLoaded() const;
    Routine LoadTemplatesAgain();
    void OfferResume();
    Routine TaskAfterLandmark();
    void BeginVisit();
    void TitleViewAvailable(bool mustCheckRating);

    void OpenNextPopUp();
    template <class T> void OpenQueued(const std::string& key, std::function<void(T&)> fill);
    void QueueStartUpPopUps();
    void ShowNoticeBadges(bool shown);

    static bool IsExpeditionViewOpen();
    void EnterTab(int index);
    void LeaveTab(int index, int next);
    void ShowOnlyPage(int index);
    void ShowBackdrop(int tab);
    Routine HideHeroViewLater();
    void TintTab(int index, bool selected);
    void CollapseSideButtons();
    Routine UpdateGiftCountIEnumerator();
    Routine OpenPageLink(std::string firstLink, std::string backUpLink);

    void CatchUpStamina();
    void SetStamina(int amount);
    void StopRegeneration();
    void ShowStamina(int maximum);
    void UpdatePlayButton();

    static void ShowWaitingClear();
    int GateDifficulty(int gameModeIndex);
    void ShowDifficultyButton(int index);  // -1: there is no choice yet
    void ShowActOfDifficulty();
    void MoveBackdrop(int act, bool immediatedly);
    Routine DisplayNextLevelAnim();

    void CheckSavedPhase();
    void CheckMilestones();
    void CheckBreakthrough();
    Routine TutorialIEnumerator(float waitTime);
    Routine ShowDifficultyNotice();
    void PulseDifficultyButton(int index, bool on);

    Queue popUpQueue = Queue::Held;
    std::deque<std::function<void()>> popUpActions;
    BackEntry quitBack, tabBack, sideButtonsBack;
    std::shared_ptr<UIHold> landmarkHold, levelClearHold, tutorialHold;
    Routine heroViewHide, giftCount, templateLoad;
    Ref<Object> cachedTutorialUIWorld;
    bool isTutorialRunning = false;
    bool hasTutorialFailed = false;  // to load: the queue doesn't try it again on this visit
    bool isPlayerIconPanelExpanded = true;
    bool isMoreButtonExpended = false;
    bool isLeaving = false;
    bool leftApp = false;
    double killAppTimer = 0;  // game time until which a second back press quits
    int shownStaminaSecond = -1;
};

}  // namespace game
