/*
 * Turns the record of a run into JSON and back, under a single key of the preferences store. Save
 * writes the whole record at each call, and Load fills a default one from the stored text, both by
 * the fields that Describe lists. Forget drops the stored text together with the record that
 * QuestManager holds.
 */
#include "game/run/flow/RestartGameData.h"

#include "engine/text/Numbers.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"

namespace game {

bool SimpleVector3::operator==(const SimpleVector3& other) const {
    return Approximately(x, other.x) && Approximately(y, other.y) && Approximately(z, other.z);
}

void SimpleVector3::Describe(Fields& f) { FIELDS(x, y, z); }

void RestartGameData::SaveOtherParameters(const std::string& key, float value) {
    perLiveParameters[key] = value;
    Save();
}

float RestartGameData::LoadOtherParameters(const std::string& key, float defaultValue) const {
    return perLiveParameters.Get(key, defaultValue);
}

void RestartGameData::Save() const {
    NewPlayerPrefs::SetString(KEY, ToJson(*this));
    PlayerSaveDataManager::instance->WritePending();
}

std::optional<RestartGameData> RestartGameData::Load() {
    const std::optional<std::string> json = NewPlayerPrefs::GetString(KEY);
    if (!json) return std::nullopt;
    RestartGameData read;
    FromJson(*json, read);
    return read;
}

// Also the one that is played, or its last frames would store it again.
void RestartGameData::Forget() {
    if (QuestManager::instance) QuestManager::instance->restartData.reset();
    NewPlayerPrefs::DeleteKey(KEY);
}

void RestartGameData::Describe(Fields& f) {
    // The fields of RunProgress stand here too, as it has no Describe of its own. A field left out
    // of this list would come back with its default after a restart.
    FIELDS(sortedLevelNames, triggeredRooms, currLevelMustDropEnemyIndex, currInGameExp, currInGameLevel, minionReliveTime, inGameCoin,
           eatenLoots, gameCurrentTime, playerReliveCount, tagEnemyKillCounts, currLevelKillAmount, level, subLevel, selectedAbilityIndexes,
           treasureEnemySpawnedIndex, partyHPs, partySPs, heroCurrHP, heroCurrSP, perLiveParameters, RaidBossDamage, RaidBossEventKey,
           requiredStamina, selectedAbilityNames);
}

}  // namespace game
