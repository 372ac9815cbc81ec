// How a run's maps follow each other.
#include "game/data/PartyManager.h"
#include "game/run/CameraController.h"
#include "game/run/MapData.h"
#include "game/run/MapManager.h"
#include "game/shell/SceneController.h"

namespace game {

void SceneController::LoadGameLevelMap(std::string mapName) { StartRoutine(LoadGameLevelCoroutine(std::move(mapName))); }

Routine SceneController::LoadGameLevelCoroutine(std::string mapName) {
    Log::Info("Start Loading GameLevel");
    ContentHandle loading = Content::Load(mapName);
    if (cachedLoadGameLevel.IsValid()) co_await LeaveLevelMap();
    while (!loading.IsDone()) co_await NextFrame();
    if (loading.Failed()) {
        Log::Error("The map " + mapName + " can't be loaded: " + loading.Error());
        co_return;
    }
    Instantiate(loading.GetObject(), MapManager::instance->object);
    cachedLoadGameLevel = loading;
    MapManager::instance->MapLoadFinishHandle();
}

Routine SceneController::LeaveLevelMap() {
    Log::Info("cachedLoadGameLevel.IsValid() = true");
    co_await Seconds(0.3);
    if (CameraController::instance) CameraController::instance->Fade();
    co_await Seconds(0.2);
    if (PartyManager::instance) PartyManager::instance->HidePlayers();
    if (MapManager::instance->mapData) MapManager::instance->mapData->ClearMap();
    cachedLoadGameLevel.Release();
}

} // namespace game
