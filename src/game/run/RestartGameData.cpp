#include "game/run/RestartGameData.h"

#include "engine/text/Numbers.h"
#include "game/data/NewPlayerPrefs.h"

namespace game {

bool SimpleVector3::operator==(const SimpleVector3& other) const {
    return Approximately(x, other.x) && Approximately(y, other.y) && Approximately(z, other.z);
}

void SimpleVector3::Describe(Fields& f) {
    f("x", x);
    f("y", y);
    f("z", z);
}

void RestartGameData::SaveOtherParameters(const std::string& key, float value) {
    perLiveParameters[key] = value;
    Save();
}

float RestartGameData::LoadOtherParameters(const std::string& key, float defaultValue) const {
    return perLiveParameters.Get(key, defaultValue);
}

void RestartGameData::Save() const { NewPlayerPrefs::SetString(KEY, ToJson(*this), true); }

std::optional<RestartGameData> RestartGameData::Load() {
    const std::optional<std::string> json = NewPlayerPrefs::GetString(KEY);
    if (!json) return std::nullopt;
    RestartGameData read;
    FromJson(*json, read);
    return read;
}

void RestartGameData::Describe(Fields& f) {
    f("sortedLevelNames", sortedLevelNames);
    f("triggeredRooms", triggeredRooms);
    f("currLevelMustDropEnemyIndex", currLevelMustDropEnemyIndex);
    f("currInGameExp", currInGameExp);
    f("currInGameLevel", currInGameLevel);
    f("minionReliveTime", minionReliveTime);
    f("inGameCoin", inGameCoin);
    f("eatenLoots", eatenLoots);
    f("gameCurrentTime", gameCurrentTime);
    f("playerReliveCount", playerReliveCount);
    f("tagEnemyKillCounts", tagEnemyKillCounts);
    f("currLevelKillAmount", currLevelKillAmount);
    f("level", level);
    f("subLevel", subLevel);
    f("selectedAbilityIndexes", selectedAbilityIndexes);
    f("treasureEnemySpawnedIndex", treasureEnemySpawnedIndex);
    f("partyHPs", partyHPs);
    f("partySPs", partySPs);
    f("heroCurrHP", heroCurrHP);
    f("heroCurrSP", heroCurrSP);
    f("perLiveParameters", perLiveParameters);
    f("RaidBossDamage", RaidBossDamage);
    f("RaidBossEventKey", RaidBossEventKey);
}

} // namespace game
