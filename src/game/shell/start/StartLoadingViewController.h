#pragma once

#include <functional>

#include "game/shell/screens/BackEntry.h"

namespace game {

// The start screen: brings the game from its first frame to the title, or into a run.
class StartLoadingViewController : public Component {
public:
    static inline Ref<StartLoadingViewController> instance;

    Ref<Text> VersionText;
    Ref<Text> UserIDText;
    Ref<Object> LoginView;  // template of the sign-in view
    Ref<Object> LoadingObj;
    Ref<Object> NoNetworkPopUp;
    Ref<Object> badNetworkObj;
    Ref<Object> DownloadPopUpPrefab;
    Ref<Object> VersionUpdatePrefab;
    Ref<Object> ClearDataPopUp;
    Ref<Object> UnreadablePopUp;
    Ref<Text> UnreadableText;
    Ref<Object> CanvasTrans;  // parent of the sign-in view
    Ref<Image> loadFill;
    Ref<Text> loadTxt;
    Ref<Object> loadLabel;

    void SetLoading(float percent);   // 0 or less hides the bar
    void SetLoadingObj(bool enable);  // showing it starts the 20 s after which the network counts as bad

    void ShowUnreadableSave(const std::string& playerID);  // the account's game can't be read: another try, or support
    void OfferNewTry();                                    // a request has failed: the chain stands until the player lets it begin anew
    void OfferRetry(const char* title, const char* message, const std::string& about = {});  // the same for another reason

    // --- The chain, in its order. Each step is called when the one before has its answer. ---
    void StartProgress();
    void AddressablesReadyCallback();
    void StartLoadingContinue();     // signed in, the save is final
    void RestartDataFinishHandle();  // the owned data is loaded; counts once

    // --- Controls ---
    void RetryNetwork();
    void KeepWaiting();
    void ShowClearDataPopUp();
    void HideClearDataPopUp();
    void ClearLoginData();
    void QuitGame();

    void OnCreate() override;
    void OnStart() override;
    void Describe(Fields& f) override;

private:
    std::function<void()> Step(void (StartLoadingViewController::*step)());
    bool TellOfFiles();  // false: the game can read and write all that it keeps
    void CheckContent();
    Routine BadNetwork();
    Routine StartLoadingContinueIEnumerator();
    void StartTesterLog();
    void WarmRestart();
    bool ShowDownloadPopUp();
    bool IsRunEndedAtZeroHP() const;

    int pass = 0;  // through the chain; the player can begin it anew
    bool GAInited = false;
    bool isLoadingManagers = false;  // set before the routine starts; its steps run once for each screen
    bool restartDataFinshHandleCalled = false;
    Routine loadCoroutine;
    Routine badNetworkCoroutine;
    BackEntry clearDataBack;
};

}  // namespace game
