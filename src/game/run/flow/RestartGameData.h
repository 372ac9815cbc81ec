#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

// A place that is kept in a record. Equal but for rounding.
struct SimpleVector3 {
    float x = 0, y = 0, z = 0;

    SimpleVector3() = default;
    SimpleVector3(float x, float y, float z) : x(x), y(y), z(z) {}
    SimpleVector3(const glm::vec3& place) : x(place.x), y(place.y), z(place.z) {}
    bool operator==(const SimpleVector3& other) const;
    void Describe(Fields& f);
};

// What a run has brought so far. Its record keeps it even of a lost one, for the end screen.
struct RunProgress {
    float currInGameExp = 0;  // within the level
    int currInGameLevel = 0;  // shown plus one
    std::int64_t inGameCoin = 0;
    std::vector<LootData> eatenLoots;
    std::vector<int> tagEnemyKillCounts;  // by EnemyScriptData::Tag
};

// A run in progress, kept as JSON in the preferences store, so that it can go on after a restart.
struct RestartGameData : RunProgress {
    static constexpr const char* KEY = "RestartData";

    std::vector<std::string> sortedLevelNames;  // maps by sub-level
    std::vector<SimpleVector3> triggeredRooms;  // cleared ones of this sub-level
    int currLevelMustDropEnemyIndex = 0;
    OrderedMap<int, std::pair<int, float>> minionReliveTime;  // by minion: deaths, and the game time of its revival
    float gameCurrentTime = 0;                                // of the process that wrote it
    int playerReliveCount = 0;
    int currLevelKillAmount = 0;
    int level = 0;
    int subLevel = 0;
    std::vector<int> selectedAbilityIndexes;
    std::vector<std::string> selectedAbilityNames;  // another version of the game may have them elsewhere in the pool
    int treasureEnemySpawnedIndex = 0;
    OrderedMap<int, float> partyHPs;  // by minion
    OrderedMap<int, float> partySPs;
    float heroCurrHP = 0;  // 0: the run is over
    float heroCurrSP = 0;
    OrderedMap<std::string, float> perLiveParameters;  // for one life of the party
    std::int64_t RaidBossDamage = 0;
    std::optional<std::string> RaidBossEventKey;
    int requiredStamina = 0;  // that it has cost, and its doubled reward costs again

    void SaveOtherParameters(const std::string& key, float value);  // writes the record at once
    float LoadOtherParameters(const std::string& key, float defaultValue) const;

    void Save() const;                             // to the disk, in one write with what has changed in the save
    static std::optional<RestartGameData> Load();  // none: no run is stored. Throws when it can't be read
    static void Forget();                          // on the disk with the next write, such as that of its rewards
    void Describe(Fields& f);
};

}  // namespace game
