#include "game/shell/scenes/SceneController.h"

#include "engine/text/Numbers.h"
#include "engine/views/input/Input.h"
#include "game/SingleInstance.h"
#include "game/cloud/screens/LoadingScreenController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Holds.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(SceneController);

void SceneController::OnCreate() { BecomeOnlyInstance(*this); }

void SceneController::OnUpdate() {
    if (startSceneWanted && !IsChangingScene()) {
        startSceneWanted = false;
        ChangeMainScene(eScene::StartGame, startSceneOverlay);
    }
    if (backButtonDisable == 0 && Input::Back()) RunNewestBackAction();
}

std::string SceneController::GetSceneName(eScene scene) {
    switch (scene) {
        case eScene::TitleView: return "TitleView_PlayerIconVersion";
        case eScene::InGame: return "InGameScene";
        case eScene::Loading: return "LoadingScreen";
        case eScene::StartGame: return "StartLoadingScene";
        case eScene::MiniGame: return "SpiderMiniGame";
    }
    return {};
}

// --- Which scenes are loaded ---

void SceneController::Init() {
    if (std::exchange(inited, true)) return;
    Scene::OnLoaded(object, [this](const std::string& name) { OnSceneLoaded(name); });
}

void SceneController::OnSceneLoaded(const std::string& name) {
    if (name == GetSceneName(eScene::Loading) || name == GetSceneName(eScene::StartGame)) return;
    if (Scene* scene = Scene::Loaded(name)) Scene::SetActive(*scene);  // what is made from now on goes with it
    const bool isKnown = std::find(loadedSceneNames.begin(), loadedSceneNames.end(), name) != loadedSceneNames.end();
    if (isKnown && name == GetSceneName(eScene::TitleView)) return;
    loadedSceneNames.push_back(name);
    Log::Info("loadedSceneNames Add: " + name);
}

// --- Changing the main scene ---

bool SceneController::IsChangingScene() const { return isStartingLoad || loadSceneCoroutine || (asyncOperation && !asyncOperation->done); }

void SceneController::ChangeMainScene(eScene scene, bool showLoading) {
    if (isStartingLoad || loadSceneCoroutine) {
        RememberRefused(GetSceneName(scene), showLoading);
        return;
    }
    Log::Info("ChangeMainScene: " + GetSceneName(scene));
    ++sceneChanges;
    TimeHold::EndAll();
    ClearBackActions();
    QueueActions.clear();
    if (PartyManager::instance) PartyManager::instance->ClearCachedPrefabs();
    autoSelectHeroView = -1;
    if (scene == eScene::TitleView && showLoading) World::Try(object, [this] { RememberProgress(); });
    if (scene == eScene::StartGame && Scene::Loaded(GetSceneName(scene))) {  // logged out before the start was over
        loadedSceneNames.push_back(GetSceneName(scene));
        firstSceneLoaded = true;
    }
    StartLoading(GetSceneName(scene), showLoading);
}

// The save may be empty already when the player is sent back to the start: that change must not get lost.
void SceneController::RememberRefused(const std::string& sceneName, bool showLoading) {
    if (sceneName != GetSceneName(eScene::StartGame)) return;
    startSceneWanted = true;
    startSceneOverlay = showLoading;
}

void SceneController::RememberProgress() {
    if (NewPlayerPrefs::HasKey(RestartGameData::KEY)) return;  // the run isn't over: the title offers it again, in its own mode
    MapLevelSetting& levels = *MapLevelSetting::instance;
    switch (RunState::Mode()) {
        case GameMode::NormalLevel:
        case GameMode::NightmareLevel:
        case GameMode::HellLevel:
        case GameMode::WorldEndLevel: SeeNextLandmark(); break;
        case GameMode::DailyLevel:
        case GameMode::DescendedLevel:
        case GameMode::BuiltLevel: ReturnToDisplayedMode(); break;
        case GameMode::TrialMode:  // tried once, his page opens once
            autoSelectHeroView = levels.selectedLevelIndex;
            PlayerSaveDataManager::instance->currGameMode = levels.GetDisplayingGameMode();
            break;
        case GameMode::RaidBoss: break;
    }
}

// After a run of the act that was seen last, the next one is seen, too.
void SceneController::SeeNextLandmark() {
    const MapLevelSetting& levels = *MapLevelSetting::instance;
    if (Save().latestSeenLevel > levels.landmarkIndex || levels.landmarkIndex >= LastOpenAct(levels.displayingModeIndex)) return;
    Save().latestSeenLevel = levels.landmarkIndex + 1;
    SaveChanged(Save().latestSeenLevel);
}

void SceneController::ReturnToDisplayedMode() {
    MapLevelSetting& levels = *MapLevelSetting::instance;
    const GameMode mode = levels.GetDisplayingGameMode();
    PlayerSaveDataManager::instance->currGameMode = mode;
    if (const MainDifficulty* displayed = MainDifficulty::Displayed())
        levels.landmarkIndex = levels.GetLevelFromInt(displayed->Reached()).x;
    NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(mode));
    NewPlayerPrefs::Flush();
}

void SceneController::StartLoading(std::string sceneName, bool showLoadingScreen) {
    isStartingLoad = true;
    loadSceneCoroutine = StartRoutine(LoadSceneCoroutine(std::move(sceneName), showLoadingScreen));
    isStartingLoad = false;
}

Routine SceneController::LoadSceneCoroutine(std::string sceneName, bool showLoadingScreen) {
    if (asyncOperation && !asyncOperation->done) {
        RememberRefused(sceneName, showLoadingScreen);
        co_return;
    }
    if (showLoadingScreen) {
        if (!Scene::Loaded(GetSceneName(eScene::Loading))) asyncOperation = Scene::Load(GetSceneName(eScene::Loading));
        while (asyncOperation && !asyncOperation->done) co_await NextFrame();
        ReleaseHandles();
        co_await UnloadRecordedScenes();
    }
    const std::shared_ptr<Operation> freeing = Scene::FreeUnused();
    while (!freeing->done) co_await NextFrame();
    asyncOperation = Scene::Load(sceneName);
}

void SceneController::ReleaseHandles() {
    for (ContentHandle& handle : std::exchange(releaseList, {})) handle.Release();
    cachedLoadGameLevel.Release();
}

std::vector<std::shared_ptr<Operation>> SceneController::StartUnloading() {
    std::vector<std::shared_ptr<Operation>> operations;
    for (const std::string& name : std::exchange(loadedSceneNames, {})) {
        Log::Info("UnloadSceneAsync: " + name);
        try {
            operations.push_back(Scene::Unload(name));
        } catch (const std::exception&) {
            Log::Info("Scene is unloaded already: " + name);
        }
    }
    return operations;
}

Routine SceneController::UnloadRecordedScenes() {
    const std::vector<std::shared_ptr<Operation>> operations = StartUnloading();
    for (const std::shared_ptr<Operation>& operation : operations)
        while (!operation->done) co_await NextFrame();
}

void SceneController::HideLoadingScreen() {
    if (TitleViewMenuManager::instance) BundleContent::OfferOwedDraws();
    if (LoadingScreenController::instance) LoadingScreenController::instance->UnloadLoadingScreen();
    if (!StartLoadingViewController::instance || firstSceneLoaded) return;
    firstSceneLoaded = true;
    if (Scene::Loaded(GetSceneName(eScene::StartGame))) Scene::Unload(GetSceneName(eScene::StartGame));
}

// --- Scenes on top of others ---

void SceneController::ShowPopUpScene(eScene scene) {
    if (!isStartingLoad && !loadSceneCoroutine) StartLoading(GetSceneName(scene), /*showLoadingScreen=*/false);
}

void SceneController::UnloadPopUpScene(eScene scene) {
    std::erase(loadedSceneNames, GetSceneName(scene));
    if (Scene::Loaded(GetSceneName(scene))) Scene::Unload(GetSceneName(scene));
}

void SceneController::ClearLoadedData() {
    StartUnloading();
    ReleaseHandles();
}

Routine SceneController::UnloadLastGameLevel() {
    const std::shared_ptr<Operation> unloading = Scene::Unload(std::exchange(loadedGameLevel, {}));
    while (!unloading->done) {
        Log::Info("UnloadSceneAsync.progress: " + ToText(unloading->progress));
        co_await NextFrame();
    }
    if (PartyManager::instance) PartyManager::instance->HidePlayers();
}

}  // namespace game
