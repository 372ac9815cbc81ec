#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class Enemy;
class EnemyDatabase;
class EnemyGroup;

// All enemies of the run.
class EnemyGenerateManager : public Component {
public:
    static inline Ref<EnemyGenerateManager> instance;

    std::vector<Ref<EnemyGroup>> enemyGroups;
    std::shared_ptr<EnemyDatabase> enemyDatabase;
    std::vector<std::shared_ptr<AbilityScriptableObject>> enemyApplyAbilities;
    bool isEnemyPause = false;
    bool isCheckingEmptyEnemy = false;  // the room waits for its last enemy

    // Puts a placed enemy into play. `spawnedRoom`: the room or spawner that sent it.
    void NewEnemyInit(const Ref<Enemy>& enemy, const Ref<Component>& spawnedRoom, bool checkTreasure);
    void StopAllSnake();
    void RestartAllSnake();

    // More than this: fewer shakes and slower texts.
    static int GroupCount() { return instance ? static_cast<int>(instance->enemyGroups.size()) : 0; }

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
