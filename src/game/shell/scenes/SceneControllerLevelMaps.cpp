// How a run's maps follow each other.
#include "game/data/party/PartyManager.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

void SceneController::LoadGameLevelMap(std::string mapName) { StartRoutine(LoadGameLevelCoroutine(std::move(mapName))); }

// The old map stays until the new one is there: the party always has a ground.
Routine SceneController::LoadGameLevelCoroutine(std::string mapName) {
    Log::Info("Start Loading GameLevel");
    const auto isRunLeft = [this, changes = sceneChanges, maps = MapManager::instance] { return changes != sceneChanges || !maps; };
    ContentHandle loading = Content::Load(mapName);
    if (cachedLoadGameLevel.IsValid()) {
        Log::Info("cachedLoadGameLevel.IsValid() = true");
        co_await Seconds(0.3);
        if (!isRunLeft() && CameraController::instance) CameraController::instance->Fade();
        co_await Seconds(0.2);
    }
    while (!loading.IsDone()) co_await NextFrame();
    if (isRunLeft()) {
        loading.Release();
        co_return;
    }
    if (loading.Failed()) {
        Log::Error("The map " + mapName + " can't be loaded: " + loading.Error());
        HideLoadingScreen();
        if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("Msg_LoadingError", /*isSuccess=*/false);
        if (QuestManager::instance) QuestManager::instance->EndWithoutMap();
        co_return;
    }
    if (cachedLoadGameLevel.IsValid()) LeaveLevelMap();
    Instantiate(loading.GetObject(), MapManager::instance->object);
    cachedLoadGameLevel = loading;
    MapManager::instance->MapLoadFinishHandle();
}

void SceneController::LeaveLevelMap() {
    if (PartyManager::instance) PartyManager::instance->HidePlayers();
    if (MapManager::instance->mapData) MapManager::instance->mapData->ClearMap();
    cachedLoadGameLevel.Release();
}

}  // namespace game
