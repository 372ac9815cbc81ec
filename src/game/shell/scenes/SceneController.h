#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Content.h"
#include "game/Prelude.h"

namespace game {

// Switches between the game's scenes, and keeps what the back key closes. One for the whole application.
class SceneController : public Component {
public:
    enum class eScene { TitleView, InGame, Loading, StartGame, MiniGame };
    static std::string GetSceneName(eScene scene);  // empty for any other value
    static inline Ref<SceneController> instance;

    // --- Scenes ---
    // Refused while a change runs; a refused change to the start scene is made up for as soon as that ends.
    void ChangeMainScene(eScene scene, bool showLoading);
    void HideLoadingScreen();  // the overlay and, once, the start screen below it
    void LoadGameLevelMap(std::string mapName);
    void Init();                        // begins to record which scenes are loaded
    void ShowPopUpScene(eScene scene);  // on top, without unloading anything
    void UnloadPopUpScene(eScene scene);
    void ClearLoadedData();
    void SetUpNewGameLevelScene(std::string sceneName) { loadedGameLevel = std::move(sceneName); }
    Routine UnloadLastGameLevel();
    bool IsChangingScene() const;

    std::vector<std::string> loadedSceneNames;  // unloaded at the next change
    std::vector<ContentHandle> releaseList;     // handed over by others, released at the next change
    bool tryLoadTitleView = false;              // the next visit to the title opens the news, if there are new ones
    bool firstSceneLoaded = false;              // the start screen has been unloaded
    int autoSelectHeroView = -1;                // hero that the hero tab opens on after a trial run; -1: none

    // --- Back key ---
    // What closes a view, newest first. Entries of owners that are gone are skipped.
    struct BackAction {
        int token = 0;
        Ref<Entity> owner;
        bool hasOwner = false;
        std::function<void()> close;
        bool isQueued = false;  // opened by the queue below, which waits for it
    };
    std::vector<BackAction> backActions;
    int backButtonDisable = 0;  // the back key works at 0 only: the number of BackKeyLocks that hold it

    // Answers a token, by which the view removes its own entry when it closes. A BackEntry does both.
    int AddBackAction(const Ref<Entity>& owner, std::function<void()> close);
    // Plays the button sound and takes out that entry, wherever it stands. Once: a second call does nothing.
    void BackActionStackRemove(int token);
    void BackActionStackRemove();  // the newest entry
    void RunNewestBackAction();    // of the view on top, as the back key does, without asking `backButtonDisable`
    void ClearBackActions();
    void ClearAllPopUpByBackAction();  // closes all but the oldest

    // --- Actions that open one pop-up after another, each when the one before has closed ---
    // The caller runs the first of its sequence itself.
    void AddQueueAction(std::vector<std::function<void()>> actions);
    std::vector<std::function<void()>> QueueActions;
    int queueActionIndex = 0;  // pop-ups opened since the queue began that are still open: at 0 the next action runs

    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnSceneLoaded(const std::string& name);
    void RememberRefused(const std::string& sceneName, bool showLoading);
    void RememberProgress();  // of the mode that was played, before the title scene is shown
    void SeeNextLandmark();
    void ReturnToDisplayedMode();
    void StartLoading(std::string sceneName, bool showLoadingScreen);
    Routine LoadSceneCoroutine(std::string sceneName, bool showLoadingScreen);
    Routine UnloadRecordedScenes();
    std::vector<std::shared_ptr<Operation>> StartUnloading();
    void ReleaseHandles();
    Routine LoadGameLevelCoroutine(std::string mapName);
    void LeaveLevelMap();

    BackAction TopmostBackAction() const;
    void TakeOut(std::vector<BackAction>::iterator entry);
    void SkipOrphans();
    void RunQueuedAction();

    std::string loadedGameLevel;                // a level that is a scene
    std::shared_ptr<Operation> asyncOperation;  // the latest load of a scene
    ContentHandle cachedLoadGameLevel;
    Routine loadSceneCoroutine;
    bool isStartingLoad = false;    // set before the routine starts, which may end within that call
    bool startSceneWanted = false;  // a refused change to the start scene
    bool startSceneOverlay = false;
    bool inited = false;
    int lastToken = 0;
    int sceneChanges = 0;  // so far; tells what was begun for an earlier scene
};

}  // namespace game
