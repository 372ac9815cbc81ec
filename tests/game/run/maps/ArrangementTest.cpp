#include <gtest/gtest.h>

#include "game/run/maps/MapArrangement.h"
#include "game/run/maps/MapData.h"

using namespace game;

namespace {

using Names = std::vector<std::string>;

LevelInfoData TwoZones() {
    LevelInfoData level;
    level.levelArrangement = {"1", "1", "Rest", "2", "Boss"};
    level.subLevelPool = {{"M", 1, 3, true}, {"X", 1, 1}, {"Y", 1, 2}, {"Z", 2, 0, true}};
    level.subLevelReplace = {{ApplyLevel::Hell, 2, "Trap"}, {ApplyLevel::Hell, 9, "Beyond"}, {ApplyLevel::Hell, -1, "Before"}};
    return level;
}

TEST(Arrangement, FillsZonesEasierMapsFirstAndKeepsTheLastInReserve) {
    for (int round = 0; round < 20; ++round)
        EXPECT_EQ(MapArrangement::ByTemplate(TwoZones(), ApplyLevel::Normal), (Names{"X", "M", "Rest", "Z", "Boss"}));
    EXPECT_EQ(MapArrangement::ByTemplate(TwoZones(), ApplyLevel::Hell), (Names{"X", "M", "Trap", "Z", "Boss"}));
    EXPECT_EQ(MapArrangement::ByTemplate(TwoZones(), std::nullopt)[2], "Rest");
}

TEST(Arrangement, AZoneWithTooManyOrTooFewMapsIsStillFilled) {
    LevelInfoData level = TwoZones();
    level.subLevelPool.push_back({"Easy", 2, -1, true});
    level.levelArrangement = {"1", "1", "1", "1", "2"};
    EXPECT_EQ(MapArrangement::ByTemplate(level, ApplyLevel::Normal), (Names{"X", "Y", "M", "X", "Easy"}));
}

TEST(Arrangement, ByZonesPutsTheRestInTheMiddleAndTheBossLast) {
    LevelInfoData level;
    level.ZoneCount = 2;
    level.abilityRoomName = "Rest";
    level.bossRoomName = "Boss";
    level.subLevelPool = {{"B", 0, 2, true}, {"A", 0, 1}, {"Spare", 0, 0}, {"D", 1, 2, true}, {"C", 1, 1, true}, {"Spare", 1, 0, true}};
    EXPECT_EQ(MapArrangement::ByZones(level, 6), (Names{"A", "B", "Rest", "C", "D", "Boss"}));
    EXPECT_EQ(MapArrangement::ByZones(level, 1), Names{"Boss"});
}

TEST(Arrangement, ACoinIsWorthMoreAtHigherLevelsAndLessAmongManyEnemies) {
    EXPECT_EQ(MapData::CoinValue(10, 1, 20), 79);
    EXPECT_EQ(MapData::CoinValue(1, 1, 10), 38);
}

}  // namespace
