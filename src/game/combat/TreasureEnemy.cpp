#include "game/combat/TreasureEnemy.h"

#include "game/cloud/FacebookLogEvent.h"
#include "game/control/EnemyGenerateManager.h"
#include "game/data/PlayerSaveData.h"
#include "game/data/PlayerSaveDataManager.h"
#include "game/run/LevelManager.h"
#include "game/run/QuestManager.h"
#include "game/shop/IAPManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<TreasureEnemy>("TreasureEnemy");
static const ComponentType& tutorialType = ComponentType::Register<TutorialBoss>("TutorialBoss");

bool TreasureEnemy::CheckAvailable() {
    const bool isOffered = !isEventSpecial || (IAPManager::instance && !IAPManager::instance->specialTreasureEnemyAvailableKeys.empty());
    if (isOffered && LevelManager::instance && LevelManager::instance->CheckTreasureMonsterAvailable(appearProbability, isEventSpecial)) return true;
    engine::Destroy(object);
    return false;
}

void TreasureEnemy::Death(bool isFall) {
    if (isDying) return;
    Enemy::Death(isFall);
    if (isForceRemoved || !PlayerSaveDataManager::data) return;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    if ((isEventSpecial ? save.tm_todayEventTreasureCount : save.tm_todayTreasureCount) <= 0) return;
    if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->isCheckingEmptyEnemy = true;
    if (QuestManager::instance)
        QuestManager::instance->killedTreasureMonsterKey = isEventSpecial ? EVENT_LUCKY_DRAW_WHEEL_KEY : DEFAULT_LUCKY_DRAW_WHEEL_KEY;
}

void TreasureEnemy::Describe(Fields& f) {
    Enemy::Describe(f);
    f("appearProbability", appearProbability);
    f("isEventSpecial", isEventSpecial);
    f("luckyDrawWhenCommitSuicide", luckyDrawWhenCommitSuicide);
}

void TutorialBoss::OnDestroy() { FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::Tutorial, {"07_Boss Killed"}); }

} // namespace game
