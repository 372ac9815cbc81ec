#pragma once

#include "engine/content/Content.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "game/Managers.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/Tables.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

// What a map expects around it, without the scene of a run and its flow.
inline void MakeMapStage() {
    Instantiate(Content::GetTemplate("BattleCamera"));
    if (!AudioManager::instance) Instantiate(Content::GetTemplate("AudioManager"));
    if (!InputController::instance) Instantiate(Content::GetTemplate("InputController"));
    if (!PoolingManager::instance) Managers::Make<PoolingManager>()->hideContainer = Object::Create("hideContainer");
    PoolingManager::instance->OnCreate();
    Managers::Make<PartyManager>();
    Managers::Make<MapManager>();
    Managers::Make<EnemyGenerateManager>();
    Managers::Make<QuestManager>();
    const Ref<LevelManager> level = Managers::Make<LevelManager>();
    level->currLevelData = Tables::Find<LevelInfoData>("Meadow");
    level->currDropRateData = level->currLevelData->dropRateDatas.at(0);
}

// Level ground, 80 m across, with the spawn point in its middle. It is set up in the next frame.
inline Ref<MapData> PlaceEmptyMap() {
    const Ref<Object> map = Object::Create("EmptyMap", MapManager::instance->object), floor = Object::Create("floor", map);
    floor->layer = Layers::Named("Ground");
    floor->SetPosition({0, -0.5f, 0});
    floor->AddComponent<BoxCollider>()->SetSize({80, 1, 80});
    map->AddComponent<NavigationSurface>();
    const Ref<MapData> data = map->AddComponent<MapData>();
    data->spawnPoint = Object::Create("spawnPoint", map);
    return data;
}

}  // namespace game
