#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/navigation/Agent.h"
#include "game/actions/marks/LauraMark.h"
#include "game/actions/summons/SummonController.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/hazards/MiniCarObject.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(EnemySpawnRoom);

static constexpr float DOOR_SECONDS = 0.5f;  // that a door takes to close

static void ReportMissingWave() { Log::Error("Null Wave in map: " + MapManager::instance->currMapName); }

// Or the leader could dash back to one, out of the closed room.
static void BringMarksToLeader() {
    const Ref<Hero> leader = PartyManager::instance->SpawnedHero;
    if (!leader || leader->ID != Room::HERO_WITH_MARKS || !leader->summonController) return;
    for (const Ref<LauraMark>& mark : leader->summonController->Marks()) mark->Reposition(leader->object->Position());
}

void EnemySpawnRoom::Init() {
    Room::Init();
    allClear = isTriggered;
    for (const Ref<Object>& wave : waves) {
        if (!wave) {
            ReportMissingWave();
            continue;
        }
        if (wave->GetComponentInChildren<TreasureEnemy>()) isTreasureEnemyTrigger = true;
        wave->SetActive(false);
    }
    if (allClear && !waves.empty() && waves.back() && waves.back()->GetComponentInChildren<Boss>()) MapManager::instance->mapData->Win();
}

void EnemySpawnRoom::TriggerRoom() {
    Room::TriggerRoom();
    ++LevelManager::instance->triggerRoomCount;
    if (!MapManager::instance->MoveTeleportPoint(object->Position())) {
        const Ref<Object> above = object->Parent() ? object->Parent()->Parent() : nullptr;
        Log::Error("Teleport Trans is not at nav mesh - Room: " + (above ? above : object)->name);
    }
    if (HasDoors()) ShutPartyIn();
    GenerateEnemies();
}

void EnemySpawnRoom::ShutPartyIn() {
    MoveDoors(/*closed=*/true);
    if (clearOtherEnemy) EnemyGenerateManager::instance->ForceRemoveEnemies();
    QuestManager::instance->currBlockingRoom = this;
    BringMarksToLeader();
    StartRoutine(BringFollowers());
}

// Those whom a door has shut out, and who gets out later: back from a fall, or by a leap.
Routine EnemySpawnRoom::BringFollowers() {
    constexpr double LOOK = 0.5;  // seconds
    co_await Seconds(DOOR_SECONDS + 0.1);
    while (QuestManager::instance->currBlockingRoom == this) {
        BringWhoIsOutside();
        co_await Seconds(LOOK);
    }
}

void EnemySpawnRoom::BringWhoIsOutside() {
    const Ref<HeroGroup> party = InputController::instance->players;
    const Ref<Character> leader = party->Leader();
    if (!leader || !leader->agent || !leader->agent->OnMesh()) return;
    const glm::vec3 place = leader->object->Position();
    for (const Ref<Character>& follower : party->Followers()) {
        if (!follower->followingPoint || !follower->agent || !follower->agent->OnMesh()) continue;
        if (follower->agent->PathTo(place).Complete()) continue;
        follower->followingPoint->SetPosition(place);
        follower->TeleportToPosition(place);
    }
}

void EnemySpawnRoom::MoveDoors(bool closed) {
    constexpr float CLOSED_SCALE = 5;
    for (const Ref<ClipPlayer>& door : BlockDoorAnims) door->Play(closed ? "BridgeDisable" : "BridgeEnable");
    for (const Ref<Object>& door : ScaleDoors) Tween::Scale(door, closed ? CLOSED_SCALE : 0, DOOR_SECONDS);
}

void EnemySpawnRoom::GenerateEnemies() {
    const auto index = static_cast<std::size_t>(currWave);
    if (index >= waves.size() || !waves[index]) return ReportMissingWave();
    waves[index]->SetActive(true);
    const auto nests = waves[index]->GetComponentsInChildren<EnemyFactory>(/*inactiveToo=*/false);
    if (const auto count = std::ranges::count(nests, true, [](const Ref<EnemyFactory>& nest) { return nest->isShowNotice; }))
        QuestManager::instance->ShowFlagRoomNotice(static_cast<int>(count));
    const std::vector<Ref<Enemy>> enemies = waves[index]->GetComponentsInChildren<Enemy>(/*inactiveToo=*/false);
    ignoreTracking = enemies.size() == 1 && enemies[0].As<TreasureEnemy>();
    for (const Ref<Enemy>& enemy : enemies)
        World::Try(enemy->object, [&] { EnemyGenerateManager::instance->NewEnemyInit(enemy, this, /*checkTreasure=*/true); });
    if (!ignoreTracking) FacebookLogEvent::NewbieEventTracking("StartWave", currWave);
}

void EnemySpawnRoom::CheckRoomClear() {
    if (!pendingCheck) pendingCheck = StartRoutine(ClearWhenEmpty());
}

// The last enemy may die while the leader is down or a choice is open: the check waits for that to end, so that the end of the room
// is stored with what it gave.
Routine EnemySpawnRoom::ClearWhenEmpty() {
    do co_await NextFrame();
    while (!GameManager::IsPlaying() || !RunState::LivingLeader());
    pendingCheck = {};  // the next wave may ask for a check as it comes
    const auto index = static_cast<std::size_t>(currWave);
    if (index < waves.size() && waves[index] && waves[index]->ChildCount() == 0) RoomClear();
}

void EnemySpawnRoom::LastBossFalls() {
    MapManager::instance->mapData->Win();
    StartRoutine(RecordVictory());
}

// Whoever leaves the game while he lies there needn't fight him again. His coins and his card are there a frame later.
Routine EnemySpawnRoom::RecordVictory() {
    co_await NextFrame();
    if (RunState::LivingLeader()) RecordAsCleared();
}

void EnemySpawnRoom::RoomClear() {
    if (allClear) return;  // a boss's end comes some seconds after that of its wave
    Room::RoomClear();
    if (!ignoreTracking) FacebookLogEvent::NewbieEventTracking("Clear", currWave);
    if (++currWave < static_cast<int>(waves.size())) return GenerateEnemies();

    RecordAsCleared();
    if (HasDoors()) {
        MoveDoors(/*closed=*/false);
        QuestManager::instance->currBlockingRoom = nullptr;
    }
    AllRoomClear();
    allClear = true;
    if (MiniCarObject::instance) MiniCarObject::instance->CarContinue(this);
}

std::vector<Ref<Enemy>> EnemySpawnRoom::ActiveEnemies() const {
    std::vector<Ref<Enemy>> enemies;
    for (const Ref<Object>& wave : waves)
        if (wave) std::ranges::copy(wave->GetComponentsInChildren<Enemy>(/*inactiveToo=*/false), std::back_inserter(enemies));
    return enemies;
}

void EnemySpawnRoom::AllEnemyDropLoot() {
    for (const Ref<Enemy>& enemy : ActiveEnemies()) {
        Log::Info("Skip level try drop loot");
        enemy->NormalEnemyDropItem(/*levelFixedDrop=*/false);
    }
}

void EnemySpawnRoom::Describe(Fields& f) {
    Room::Describe(f);
    FIELDS(BlockDoorAnims, ScaleDoors, waves, clearOtherEnemy);
}

}  // namespace game
