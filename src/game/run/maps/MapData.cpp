/*
 * Sets up a map when it starts and undoes its effects on shared managers when it is cleared. Init
 * registers the map, places the teleport point, wakes its rooms, spreads coins and experience over
 * its enemies, hands out buffs and points the camera at the spawn point. What ApplyBuffs adds to
 * the party and to the list of enemy abilities outlives this object, so ClearMap has to take it
 * back before the next map adds its own.
 */
#include "game/run/maps/MapData.h"

#include "game/actions/displays/ParticleObject.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/run/traps/Trap.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MapData);

// What the leader had prepared on the map before.
static void RemoveRemoteBombs(const Ref<Object>& spawnPoint) {
    const Ref<Hero> leader = PartyManager::instance->SpawnedHero;
    if (!leader || leader->ID != Room::HERO_WITH_MARKS) return;
    if (const auto bombs = leader->summonController.As<SummonControllerWithRemoteBomb>()) bombs->onDeathRemoveAll(spawnPoint);
}

void MapData::Init() {
    MapManager::instance->mapData = this;
    // A failure is only logged: the teleport point then stands exactly at the spawn point, and
    // setup goes on.
    if (!MapManager::instance->MoveTeleportPoint(spawnPoint->Position()))
        Log::Error("Teleport Trans is not at nav mesh - Spawn Point: " + object->name);
    SceneController::instance->SetUpNewGameLevelScene(object->GetScene()->name);

    rooms = object->GetComponentsInChildren<Room>(/*inactiveToo=*/false);
    // A bonus room may destroy its own object in here, so `rooms` can name some that are gone.
    for (const Ref<Room>& room : rooms) room->Init();
    // A map with "Ability" in its name leaves the coin and experience values of the map before
    // untouched.
    if (object->name.find("Ability") == std::string::npos) ShareOutRewards();
    ApplyBuffs();

    CameraController::instance->target = spawnPoint;
    Log::Info("CameraController set position to spawn point");
    CameraController::instance->ResetPosition();
    RemoveRemoteBombs(spawnPoint);
}

// The ^ is an exclusive or, not a power. Level 10 gives 10 ^ 3102 = 3092, halved to 1546 by the
// level divisor 2; with multiplier 1 and 20 enemies that is 77.3 + 2, cut to 79. `enemies` must
// not be 0.
std::int64_t MapData::CoinValue(int level, float multiplier, int enemies) {
    const auto worth = static_cast<float>(level ^ (300 * level + 102));
    return static_cast<std::int64_t>(multiplier * worth / (static_cast<float>(level) / 10 + 1) / static_cast<float>(enemies) + 2);
}

// A map is worth the same, however many enemies it has.
void MapData::ShareOutRewards() const {
    const auto enemies = static_cast<int>(object->GetComponentsInChildren<Enemy>().size());
    // Avoids dividing by zero; the previous values stay in place.
    if (enemies == 0) return;
    const LevelManager& level = *LevelManager::instance;
    QuestManager::instance->valuePerCoin = CoinValue(level.calculatedLevel, level.currDropRateData->coinAmountMultiplier, enemies);
    // With 4 enemies each kill brings a quarter of a level.
    QuestManager::instance->InGameExpPerKill = QuestManager::IN_GAME_EXP_PER_LEVEL / static_cast<float>(enemies);
}

void MapData::ApplyBuffs() const {
    for (const auto& ability : abilitiesToEnemies)
        if (ability) EnemyGenerateManager::instance->enemyApplyAbilities.push_back(ability);
    BuffParty();
}

void MapData::BuffParty() const {
    for (const auto& script : buffsToPlayers) {
        if (!script) continue;
        // The buff belongs to a shared script, so it is initialised again before each handing out.
        script->buff->Init();
        InputController::instance->players->AddGroupBuff(script->buff, /*time=*/0, nullptr, /*skipRecalculate=*/false);
    }
}

void MapData::RemoveBuffs() const {
    for (const auto& script : buffsToPlayers)
        if (script) InputController::instance->players->RemoveGroupBuff(script->buff->buffName, /*clearAll=*/false);
    // Erases every equal entry, also one that was added from elsewhere.
    for (const auto& ability : abilitiesToEnemies) std::erase(EnemyGenerateManager::instance->enemyApplyAbilities, ability);
}

void MapData::ClearMap() {
    // Items lie below the map's object, so they are hidden through the pool before that object is
    // destroyed. Effects are searched for everywhere, as they need not be children of the map.
    for (const Ref<MapItem>& item : object->GetComponentsInChildren<MapItem>()) PoolingManager::instance->HideGameObject(item->object);
    for (const Ref<ParticleObject>& effect : FindAll<ParticleObject>()) {
        effect->StopTimer();
        PoolingManager::instance->HideGameObject(effect->object);
    }
    RemoveBuffs();
    // From here until the next Init, MoveHeroToTeleportPoint works only with `useTeleport`,
    // because it would read the spawn point through this reference.
    MapManager::instance->mapData = nullptr;
    Destroy(object);
}

void MapData::Win() {
    isWon = true;
    for (const Ref<Trap>& trap : FindAll<Trap>()) {
        ShowEffect(ReferenceAssets::EnemyDeathEffectKey, trap->object->Position());
        Destroy(trap->object);
    }
    // The owner is asked for only when the action is readable. Shots of the party fly on.
    for (const Ref<Projectile>& shot : FindAll<Projectile>())
        if (shot->characterAction.IsReadable() && shot->Owner()->IsEnemy()) shot->Hide();
}

void MapData::AddExtraLight(const Ref<Object>& hero) {
    // Each call adds another light as a child of the hero, so call it once per hero and map.
    if (extraLight) Instantiate(extraLight, hero)->SetLocalPosition(glm::vec3(0));
}

void MapData::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(spawnPoint, extraLight, buffsToPlayers, abilitiesToEnemies, levelDifficulty, isMapMustAppear, addStage);
}

}  // namespace game
