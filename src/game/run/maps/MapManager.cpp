// What others need of the map until it is built whole: where the party stands, and the map's name.
#include "game/run/maps/MapManager.h"

#include "game/combat/units/Hero.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(MapManager);
REGISTER(MapData);

void MapManager::OnCreate() {
    instance = this;
    teleportTrans = Object::Create("TeleportTransform", object);
}

void MapManager::InitMap(int subLevel) {
    currMapName = sortedLevelNames.at(static_cast<std::size_t>(subLevel));
    SceneController::instance->LoadGameLevelMap(currMapName);
}

void MapManager::MapLoadFinishHandle() {
    if (AudioManager::instance) AudioManager::instance->StartLevelMusic();
    if (LevelManager::instance && LevelManager::instance->subLevel > 0) PartyManager::instance->MovePlayersToNext();
}

void MapManager::MoveHeroToTeleportPoint(bool moveParty, bool useTeleport) {
    const Ref<Object> goal = useTeleport ? teleportTrans : mapData->spawnPoint;
    const Ref<HeroGroup> party = InputController::instance->players;
    const glm::vec3 place = goal->Position();
    party->object->SetPosition(place);
    const auto move = [&](const Ref<Character>& unit) {
        if (unit->followingPoint) unit->followingPoint->SetPosition(place);
        unit->TeleportToPosition(place);
    };
    move(PartyManager::instance->SpawnedHero);
    for (const Ref<Character>& member : std::vector(party->characters))
        if (moveParty && member && member != PartyManager::instance->SpawnedHero) move(member);
}

std::string MapManager::CurrMapName() {
    const std::string name = instance ? instance->currMapName : std::string();
    const std::string level = std::to_string(LevelManager::instance ? LevelManager::instance->level : 0);
    switch (PlayerSaveDataManager::instance->currGameMode) {
        case GameMode::NightmareLevel: return name + " (Nightmare)";
        case GameMode::HellLevel: return name + " (Hell)";
        case GameMode::WorldEndLevel: return name + " (WorldEnd)";
        case GameMode::DailyLevel: return name + " (Daily-" + level + ")";
        case GameMode::DescendedLevel: return name + " (Descended-" + level + ")";
        case GameMode::BuiltLevel: return name + " (Built-" + level + ")";
        default: return name;
    }
}

void MapManager::Describe(Fields& f) { Component::Describe(f); }

void MapData::OnCreate() {
    if (MapManager::instance) MapManager::instance->mapData = this;
}

void MapData::AddExtraLight(const Ref<Object>& hero) {
    if (extraLight) Instantiate(extraLight, hero)->SetLocalPosition(glm::vec3(0));
}

void MapData::ClearMap() {
    if (MapManager::instance && MapManager::instance->mapData == Ref(this)) MapManager::instance->mapData = nullptr;
    Destroy(object);
}

void MapData::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(spawnPoint, extraLight, buffsToPlayers, abilitiesToEnemies);
}

}  // namespace game
