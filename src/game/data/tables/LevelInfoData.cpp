#include "game/data/tables/LevelInfoData.h"

#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"

namespace game {

void SubLevelReplace::Describe(Fields& f) { FIELDS(difficultyToApply, subLevelIndex, Levelname); }

void SubLevelEnemyBuffs::Describe(Fields& f) { FIELDS(difficultyToApply, subLevelIndex, subLevelEnemyBuffs); }

void LevelInfoData::Describe(Fields& f) {
    FIELDS(levelno, levelBGMKey, marqueeTextKey, suggestedLevel, MainActMaxLevel, eliteEnemyRates, levelCount, levelBase, levelExtra,
           ZoneCount, difficultyExtraLevels, bossRoomName, subLevelingCurve, abilityRoomName, requiredStamina, levelArrangement,
           subLevelPool, subLevelReplace, difficultyEnemyBuffs, isChallengeLevel, challengeRewardGems, enemyCountDict, dropRateDatas,
           enemiesInLevel);
}

}  // namespace game
