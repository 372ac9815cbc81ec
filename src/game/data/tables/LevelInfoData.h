#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/run/levels/LevelArrangeData.h"

namespace game {

class BuffScriptableObject;
class EnemyScriptData;
class LevelDropRateScriptableObject;

// The difficulty that an entry of a level applies to. Game modes without one have no such entries.
enum class ApplyLevel { Normal, Nightmare, Hell, WorldEnd };

// Another map for one sub-level.
struct SubLevelReplace {
    ApplyLevel difficultyToApply = ApplyLevel::Normal;
    int subLevelIndex = 0;
    std::string Levelname;

    void Describe(Fields& f);
};

// What the enemies of one sub-level get.
struct SubLevelEnemyBuffs {
    ApplyLevel difficultyToApply = ApplyLevel::Normal;
    int subLevelIndex = 0;
    std::vector<std::shared_ptr<BuffScriptableObject>> subLevelEnemyBuffs;

    void Describe(Fields& f);
};

// One act of the world map, or one difficulty of a special dungeon.
class LevelInfoData : public Asset {
public:
    enum class SubLevelingCurve { PlusOne, Times103 };

    int levelno = 0;  // of the act on the world map
    std::string levelBGMKey;
    std::string marqueeTextKey;                         // term of the scrolling text
    int suggestedLevel = 0;                             // of the player
    ApplyLevel MainActMaxLevel = ApplyLevel::WorldEnd;  // highest difficulty that has this act
    std::vector<float> eliteEnemyRates;                 // chance by difficulty; entry 0 for every other mode
    int levelCount = 0;                                 // sub-levels
    int levelBase = 0;                                  // level number of the first one
    int levelExtra = 0;                                 // added for the enemies' level
    int ZoneCount = 1;                                  // for MapManager::ReArrangeLevel, which nothing calls
    std::vector<int> difficultyExtraLevels;             // from Nightmare on
    std::string bossRoomName;                           // this and the other room names are maps
    std::vector<SubLevelingCurve> subLevelingCurve;     // how enemies grow, by difficulty
    std::string abilityRoomName;
    int requiredStamina = 0;
    std::vector<std::string> levelArrangement;  // a map for each sub-level, or the one-digit number of a pool
    std::vector<LevelArrangeData> subLevelPool;
    std::vector<SubLevelReplace> subLevelReplace;
    std::vector<SubLevelEnemyBuffs> difficultyEnemyBuffs;
    bool isChallengeLevel = false;
    int challengeRewardGems = 0;
    OrderedMap<std::string, int> enemyCountDict;
    std::vector<std::shared_ptr<LevelDropRateScriptableObject>> dropRateDatas;
    std::vector<std::shared_ptr<EnemyScriptData>> enemiesInLevel;

    void Describe(Fields& f);
};

}  // namespace game
