#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/data/tables/LevelInfoData.h"

namespace game {

// What a sub-level may be drawn from.
struct SubLevel {
    std::vector<LevelArrangeData> subLevelPool;
    std::string abilityRoomName;
    std::string bossRoomName;

    void Describe(Fields& f);
};

// Draws the order of a level's maps. Within a zone the easier ones come first.
struct MapArrangement {
    // Without a difficulty no replacement applies. A zone with too few maps repeats them.
    static std::vector<std::string> ByTemplate(const LevelInfoData& level, std::optional<ApplyLevel> difficulty);
    static std::vector<std::string> ByZones(const LevelInfoData& level, int subLevels);
};

}  // namespace game
