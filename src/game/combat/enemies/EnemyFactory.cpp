#include "game/combat/enemies/EnemyFactory.h"

#include "engine/content/Content.h"
#include "engine/navigation/Navigation.h"
#include "engine/views/widgets/Image.h"
#include "game/combat/enemies/Enemy.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(EnemyFactory);

void KeepSpawningData::Describe(Fields& f) { FIELDS(enemyName, spawnAmount); }

void EnemyFactory::InitEnemies() {
    if (!isGenable) return;
    StartRoutine(InitEnemyPerFrame());
    selfEnemy = GetComponent<Enemy>();
}

Routine EnemyFactory::InitEnemyPerFrame() {
    const std::vector<KeepSpawningData> datas = spawningDatas;
    for (const KeepSpawningData& data : datas) {
        totalSpawnedCount += data.spawnAmount;
        if (spawnRange <= 0) spawnRange = static_cast<float>(totalSpawnedCount) * 0.3f + 2;
        for (int i = 0; i < data.spawnAmount; ++i) {
            SpawnEnemy("RefEnemy_" + data.enemyName, this, nullptr, spawnRange);
            co_await NextFrame();
        }
    }
}

namespace {

// Within reach: not behind a door that is closed.
glm::vec3 SpawnPlace(const glm::vec3& centre, float range) {
    for (int i = 0; i < 20; ++i) {
        const glm::vec3 tried = centre + glm::vec3(Random::Range(-range, range), 0, Random::Range(-range, range));
        const std::optional<glm::vec3> ground = Navigation::NearestPoint(tried, 0.5f);
        if (ground && Navigation::FindPath(centre, *ground).Complete()) return *ground;
    }
    return centre;
}

}  // namespace

void EnemyFactory::SpawnEnemy(const std::string& key, const Ref<Component>& by, const Ref<Object>& parent, float spawnRange) {
    const Ref<EnemyFactory> factory = by.As<EnemyFactory>();
    const Ref<Object> centre = factory && factory->summonTargetPos ? factory->summonTargetPos : by->object;
    const glm::vec3 place = SpawnPlace(centre->Position(), spawnRange);
    // With its spawner as owner, one that arrives too late is released.
    Content::Instantiate(key, parent, by, [key, by, factory, place](const ContentHandle& loaded) {
        const Ref<Object> arrived = loaded.GetObject();
        const Ref<Enemy> enemy = arrived ? arrived->GetComponent<Enemy>() : nullptr;
        if (!enemy) {
            Log::Warning("Addressable key " + key + " not found in enemy factory!");
            return;
        }
        arrived->SetPosition(place);
        enemy->willDropItemWhenDeath = false;
        if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->NewEnemyInit(enemy, by, /*treasureEnemyCheckAvailable=*/false);
        if (factory) factory->spawnedChildren.push_back(enemy);
    });
}

// --- They come back ---

void EnemyFactory::SpawnedMinionDied(const Ref<Enemy>& enemy) {
    if (isDestroying) return;
    waitingForRespawnList.push_back(enemy->ID);
    std::erase(spawnedChildren, enemy);
    if (isGenable) ActivateRespawnCoroutine();
}

void EnemyFactory::ActivateRespawnCoroutine() {
    if (!respawnCoroutine) respawnCoroutine = StartRoutine(RespawnIEnumerator());
}

Routine EnemyFactory::RespawnIEnumerator() {
    do {
        if (RespawnProgressBar) {
            RespawnProgressBar->fill = 0;
            respawnCountDownTweener = Tween::Fill(RespawnProgressBar, 1, respawnTime).Ease(Ease::Linear);
        }
        co_await Seconds(respawnTime);
        if (GameManager::instance->currGameState != GameManager::GameState::Playing) co_return;
        const int count = std::min(respawnMaxCount, static_cast<int>(waitingForRespawnList.size()));
        for (int i = 0; i < count; ++i) {
            SpawnWaitingOne();
            co_await NextFrame();
        }
    } while (!waitingForRespawnList.empty());
}

void EnemyFactory::SpawnWaitingOne() {
    const int id = waitingForRespawnList.front();
    waitingForRespawnList.pop_front();
    if (!EnemyGenerateManager::instance || !EnemyGenerateManager::instance->enemyDatabase) return;
    const std::shared_ptr<EnemyScriptData> row = EnemyGenerateManager::instance->enemyDatabase->datas[id];
    if (row) SpawnEnemy("RefEnemy_" + row->Name, this, nullptr, spawnRange);
}

void EnemyFactory::OnDestroy() {
    isDestroying = true;
    if (isShowNotice && QuestManager::instance) QuestManager::instance->HideFlagRoomNotice();
    for (const Ref<Enemy>& child : std::vector(spawnedChildren))
        if (child && !child->isDying) child->Death(/*isFall=*/false);
}

void EnemyFactory::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(isGenable, spawningDatas, respawnTime, respawnMaxCount, spawnRange, RespawnProgressBar, isShowNotice, summonTargetPos);
}

}  // namespace game
