/*
 * Describes a level's data by field name, together with the two records that apply to single
 * sub-levels, and turns the names of difficulties and levelling curves into enum values. The
 * records hold a difficulty and a sub-level index next to what they bring: a level name or enemy
 * buffs.
 */
#include "game/data/LevelInfoData.h"

#include "game/combat/EnumNames.h"
#include "game/data/BuffScriptableObject.h"
#include "game/data/EnemyScriptData.h"
#include "game/data/LevelDropRateScriptableObject.h"

namespace game {

bool EnumFromText(std::string_view text, ApplyLevel& value) {
    // The order has to follow ApplyLevel, as "Hell" is tied to its enumerator only by standing at
    // index 2.
    constexpr std::array<std::string_view, 4> NAMES{"Normal", "Nightmare", "Hell", "WorldEnd"};
    return FindName(NAMES, text, value);
}
bool EnumFromText(std::string_view text, LevelInfoData::SubLevelingCurve& value) {
    constexpr std::array<std::string_view, 2> NAMES{"PlusOne", "Times103"};
    return FindName(NAMES, text, value);
}

// Shares its two selecting fields with SubLevelEnemyBuffs, so a change to how a sub-level is
// addressed concerns both.
void SubLevelReplace::Describe(Fields& f) {
    f("difficultyToApply", difficultyToApply);
    f("subLevelIndex", subLevelIndex);
    f("Levelname", Levelname);
}

void SubLevelEnemyBuffs::Describe(Fields& f) {
    f("difficultyToApply", difficultyToApply);
    f("subLevelIndex", subLevelIndex);
    f("subLevelEnemyBuffs", subLevelEnemyBuffs);
}

// A new member has to be added here as well, or code that goes through Fields won't see it.
void LevelInfoData::Describe(Fields& f) {
    f("levelno", levelno);
    f("levelBGMKey", levelBGMKey);
    f("marqueeTextKey", marqueeTextKey);
    f("suggestedLevel", suggestedLevel);
    f("MainActMaxLevel", MainActMaxLevel);
    f("eliteEnemyRates", eliteEnemyRates);
    f("levelCount", levelCount);
    f("levelBase", levelBase);
    f("levelExtra", levelExtra);
    f("ZoneCount", ZoneCount);
    f("difficultyExtraLevels", difficultyExtraLevels);
    f("bossRoomName", bossRoomName);
    f("subLevelingCurve", subLevelingCurve);
    f("abilityRoomName", abilityRoomName);
    f("requiredStamina", requiredStamina);
    f("levelArrangement", levelArrangement);
    f("subLevelPool", subLevelPool);
    f("subLevelReplace", subLevelReplace);
    f("difficultyEnemyBuffs", difficultyEnemyBuffs);
    f("isChallengeLevel", isChallengeLevel);
    f("challengeRewardGems", challengeRewardGems);
    f("enemyCountDict", enemyCountDict);
    f("dropRateDatas", dropRateDatas);
    f("enemiesInLevel", enemiesInLevel);
}

} // namespace game
