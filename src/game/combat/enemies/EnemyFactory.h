#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

class Enemy;

struct KeepSpawningData {
    std::string enemyName;
    int spawnAmount = 1;

    void Describe(Fields& f);
};

// A nest: keeps its enemies alive around it, and takes them along when it is destroyed.
class EnemyFactory : public Component {
public:
    bool isGenable = true;
    std::vector<KeepSpawningData> spawningDatas;
    float respawnTime = 10;   // seconds
    int respawnMaxCount = 3;  // in one round
    float spawnRange = 0;     // metres; 0: by the number of its enemies
    int totalSpawnedCount = 0;
    std::deque<int> waitingForRespawnList;  // IDs
    std::vector<Ref<Enemy>> spawnedChildren;
    Ref<Image> RespawnProgressBar;
    bool isShowNotice = false;  // counts among the spawners that the room wants destroyed
    bool isDestroying = false;
    Ref<Enemy> selfEnemy;  // that it sits on
    Ref<Object> summonTargetPos;

    void InitEnemies();
    static void SpawnEnemy(const std::string& key, const Ref<Component>& by, const Ref<Object>& parent, float spawnRange);
    void SpawnedMinionDied(const Ref<Enemy>& enemy);
    void ActivateRespawnCoroutine();

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    Routine InitEnemyPerFrame();
    Routine RespawnIEnumerator();
    void SpawnWaitingOne();

    Routine respawnCoroutine;
    Tween respawnCountDownTweener;
};

}  // namespace game
