#include "game/control/enemies/EnemyGenerateManager.h"

#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/run/maps/Room.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(EnemyGenerateManager);

void EnemyGenerateManager::OnCreate() {
    instance = this;
    if (!enemyDatabase) enemyDatabase = Tables::Get<EnemyDatabase>();
}

void EnemyGenerateManager::OnUpdate() {
    if (!GameManager::instance || GameManager::instance->currGameState != GameManager::GameState::Playing) return;
    for (const Ref<EnemyGroup>& enemies : std::vector(enemyGroups))
        if (enemies) enemies->BasicUpdate();
}

void EnemyGenerateManager::NewEnemyInit(const Ref<Enemy>& enemy, const Ref<Component>& spawnedRoom, bool checkTreasure) {
    enemy->Init();
    const Ref<TreasureEnemy> treasure = enemy.As<TreasureEnemy>();
    if (treasure && checkTreasure && !treasure->CheckAvailable()) {
        if (const Ref<Room> room = spawnedRoom.As<Room>()) room->CheckRoomClear();
        return;
    }
    const Ref<EnemyGroup> itsGroup = Object::Create("EnemyGroup")->AddComponent<EnemyGroup>();
    itsGroup->spawnedRoom = spawnedRoom;
    itsGroup->AddNewMember(enemy);
    enemyGroups.push_back(itsGroup);
    if (spawnedRoom.As<EnemyFactory>()) enemy->isSummoned = true;
    if (const Ref<EnemyFactory> factory = enemy->GetComponent<EnemyFactory>()) factory->InitEnemies();
    if (enemy->actionManager) enemy->actionManager->InitActionData(0);
    for (const auto& ability : enemyApplyAbilities) ability->ApplyAbility(false, enemy, false);
}

void EnemyGenerateManager::StopAllSnake() {
    for (const Ref<EnemyGroup>& enemies : enemyGroups)
        for (const Ref<Character>& enemy : enemies->characters) {
            if (enemy->agent) enemy->agent->speed = 0;
            enemy->immuneTimer += 10;
        }
}

void EnemyGenerateManager::RestartAllSnake() {
    for (const Ref<EnemyGroup>& enemies : enemyGroups)
        for (const Ref<Character>& enemy : enemies->characters) {
            enemy->ReCalculateBuff(BuffType::MovingSpeed);
            if (const Ref<EnemyFactory> factory = enemy->GetComponent<EnemyFactory>()) factory->ActivateRespawnCoroutine();
        }
}

void EnemyGenerateManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(enemyApplyAbilities);
}

}  // namespace game
