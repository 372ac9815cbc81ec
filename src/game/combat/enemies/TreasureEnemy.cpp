#include "game/combat/enemies/TreasureEnemy.h"

#include "game/cloud/database/FacebookLogEvent.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/shop/purchases/IAPManager.h"

namespace game {

REGISTER(TreasureEnemy);
REGISTER(TutorialBoss);

bool TreasureEnemy::CheckAvailable() {
    const bool isOffered = !isEventSpecial || (!IAPManager::instance->specialTreasureEnemyAvailableKeys.empty());
    if (isOffered && LevelManager::instance->CheckTreasureMonsterAvailable(appearProbability, isEventSpecial)) return true;
    engine::Destroy(object);
    return false;
}

void TreasureEnemy::Death(bool isFall) {
    if (isDying) return;
    Enemy::Death(isFall);
    if (isForceRemoved) return;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    if ((isEventSpecial ? save.tm_todayEventTreasureCount : save.tm_todayTreasureCount) <= 0) return;
    if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->isCheckingEmptyEnemy = true;
    if (QuestManager::instance) OweWheel(isEventSpecial ? EVENT_LUCKY_DRAW_WHEEL_KEY : DEFAULT_LUCKY_DRAW_WHEEL_KEY);
}

void TreasureEnemy::OweWheel(const std::string& key) {
    constexpr float NOT_COUNTED = 0;  // among the day's wheels; that comes as it opens
    QuestManager& run = *QuestManager::instance;
    run.killedTreasureMonsterKey = key;
    if (!run.restartData) return;
    run.restartData->treasureEnemySpawnedIndex = LevelManager::instance->treasureEnemySpawnedIndex;
    if (RunState::LivingLeader()) run.restartData->SaveOtherParameters(key, NOT_COUNTED);  // else a revive stores it
}

void TreasureEnemy::Describe(Fields& f) {
    Enemy::Describe(f);
    FIELDS(appearProbability, isEventSpecial, luckyDrawWhenCommitSuicide);
}

void TutorialBoss::OnDestroy() { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {"07_Boss Killed"}); }

}  // namespace game
