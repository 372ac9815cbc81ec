#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"
#include "game/run/levels/GameMode.h"

namespace game {

class LevelInfoData;

// A special dungeon with its difficulties.
class SpecialLevelInfoData : public Asset {
public:
    std::string LevelKey;
    int PlayCountPerDay = 0;     // 0: no limit
    int RefreshCountPerDay = 0;  // how often the used plays can be bought back
    GameMode LevelMode = GameMode::NormalLevel;
    std::string BannerImageKey;
    std::vector<int> DefaultLockedDifficulties;
    std::vector<std::shared_ptr<LevelInfoData>> datas;  // by difficulty

    int GetPlayCountPerDay() const;  // with what the player's passes add
    void Describe(Fields& f);
};

// A dungeon that the live settings open for a time.
class DescendedLevel {
public:
    DateTime StartDate;
    DateTime EndDate;
    std::string LevelInfoKey;  // of its SpecialLevelInfoData
    std::string ClearedKey;    // under which the save remembers what was cleared; empty: LevelInfoKey
    std::string CellKey;
    int WinGameTitleIndex = 0;
    std::shared_ptr<SpecialLevelInfoData> SpecialLevelInfo;  // this, isAvailable and parentBossLoopKey are filled while running
    bool isAvailable = false;
    int DescendedLevelIndex = 0;
    std::string parentBossLoopKey;

    virtual ~DescendedLevel() = default;
    // A boss loop when the record has "bossLoopLevels".
    static std::shared_ptr<DescendedLevel> MakeFor(const Value& written);
    virtual void Describe(Fields& f);
};

// Dungeons that open one after another.
class BossLoopLevel : public DescendedLevel {
public:
    std::vector<std::shared_ptr<DescendedLevel>> bossLoopLevels;

    void Describe(Fields& f) override;
};

}  // namespace game
