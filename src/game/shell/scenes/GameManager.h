#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

class PlayerSaveData;

// State of the current run, the way in and out of it, the connection, and the change of days.
// One for the whole application.
class GameManager : public Component {
public:
    enum class GameState {
        Menu,      // outside a run
        Playing,   // all that moves in a run moves in this state only
        GameOver,  // lost, the end is under way
        GameWin,
        GameLoad,  // loading, choosing, reviving or between two sub-levels
    };
    static inline Ref<GameManager> instance;

    GameState currGameState = GameState::Menu;
    bool hasInternet = false;
    Ref<Object> NoInternetPopup;  // the title scene puts its own here while it is loaded
    bool isDebugMode = false;
    bool isInited = false;  // the start-up chain has once come to its end: later starts are warm

    // --- The run ---
    static bool IsPlaying() { return instance->currGameState == GameState::Playing; }
    void StartGame();
    void GameOver(float delayTime);  // counts only while playing
    void WinGame();                  // counts only in GameLoad
    void BackToTitle(bool showAds);  // a stored run is offered there
    void BackToMainFromPause();      // the player gives the run up

    // --- Loading tips: "Tips_0" follows a defeat, the others are drawn ---
    static constexpr int DRAW_TIP = 999;
    int currTips = DRAW_TIP;
    int tipsCount = 2;  // one more than the highest number
    std::string GetLoadingMessage();

    // --- Connection ---
    void InternetDisconnected();
    void CheckIfInternetBack();
    bool IsAskingToConnect() const;  // by a box that can't be closed

    // --- Days, by the game's clock ---
    DateTime cachedDay;                         // time of the last check
    std::shared_ptr<PlayerSaveData> timedSave;  // whose days are counted; what is loaded after a log-in has yet to see its new day
    bool IsTimeInited() const;
    bool isClockBehind = false;   // the save has seen a later day: what seems to be over may yet begin
    bool isTimeReInited = false;  // armed: the next return to the game reads the clock anew
    void InitTimer();
    void SetUpChangeDayTimer();                                        // checks the day and waits for the next midnight
    void ChangeDayUpdate();                                            // the daily resets
    void CheckResourceExpire();                                        // takes back equipment and minions whose loan has ended
    static std::optional<DateTime> EndOfLoan(const std::string& day);  // "MM-dd-yyyy": as that day begins
    static bool HasLoanEnded(const std::string& day, const DateTime& now);
    void SetUpAfterTimeChanged(std::function<void()> cbAfter = {});

    void AskForReview();

    // --- Aids for testers ---
    void StartUploadDebugLogServer();
    void StopUploadDebugLogServer();
    void DebugSetUnlockAll();  // every hero and minion that players can have; only with the developer setting

    bool IsQuestionnaireOn() const { return temp; }
    void SetQuestionnaireOn(bool on);

    void OnCreate() override;
    void OnFocus(bool focused) override;
    void Describe(Fields& f) override;

private:
    Routine SetMenuDelay(float seconds);
    Routine BackToTitleTask();
    Routine ChangeDayIEnumerator();
    Routine UploadDailyMissionLog();
    Routine UploadDebugLogToServer();
    void CheckDay(const DateTime& now);
    void ResetDailyCounters();
    void RefreshExpeditions();
    void ExpireEquipment(const DateTime& today);
    void ExpireMinions(const DateTime& today);
    static void RefreshTitleTimers();
    void HideNoInternetPopup();
    void InternetIsBack();
    void UnlockHeroes();
    void UnlockMinions();

    Ref<Object> ownNoInternetPopup;  // the one that came with this object
    Routine menuDelay;               // until the run's end is shown
    Routine ChangeDayCoroutine;
    Routine UploadDebugLogToServerCoroutine;
    bool temp = false;
};

}  // namespace game
