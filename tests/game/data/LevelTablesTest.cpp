// The rows of levels name maps, music, loot and texts by keys that are looked up only when somebody gets there.
#include <gtest/gtest.h>

#include <set>

#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "game/Managers.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/data/tables/Tables.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapArrangement.h"

using namespace game;

namespace {

template <class T> std::vector<std::shared_ptr<T>> RowsOf(const std::string& table) {
    std::vector<std::shared_ptr<T>> rows;
    for (const auto& [key, row] : Content::Table(table)->Fields()) rows.push_back(Tables::Find<T>(key));
    return rows;
}

TEST(LevelTables, EveryLevelHasAMapForEachSubLevel) {
    for (const auto& level : RowsOf<LevelInfoData>("levels")) {
        SCOPED_TRACE(level->key);
        std::map<std::string, int> mapsOfZone;
        for (const LevelArrangeData& map : level->subLevelPool) {
            EXPECT_TRUE(Content::Exists(map.name)) << map.name;
            ++mapsOfZone[std::to_string(map.zoneNumber)];
        }
        for (const std::string& map : level->levelArrangement) EXPECT_TRUE(Content::Exists(map) || --mapsOfZone[map] >= 0) << map;
        EXPECT_TRUE(level->marqueeTextKey.empty() || Translations::Has(level->marqueeTextKey));
    }
}

TEST(LevelTables, ActsFollowEachOtherAndEndInANamedBoss) {
    Managers managers;
    int number = 0, levelBase = 0;
    for (const auto& act : MapLevelSetting::instance->levelInfos) {
        SCOPED_TRACE(act->key);
        EXPECT_EQ(act->levelno, number);
        EXPECT_EQ(act->levelBase, levelBase);
        EXPECT_EQ(act->levelArrangement.back(), act->bossRoomName);
        EXPECT_TRUE(Translations::Has("Main_Landmark" + std::to_string(number) + "_DES"));
        EXPECT_TRUE(Translations::Has("BossName_" + std::to_string(act->enemiesInLevel.back()->ID)));
        levelBase += act->levelCount;
        ++number;
    }
    EXPECT_EQ(number, 13);  // the difficulties open by the numbers of acts
}

TEST(LevelTables, AnActLeadsAnotherWayInMostRunsAndThroughNoMapTwice) {
    Managers managers;
    for (const auto& act : MapLevelSetting::instance->levelInfos) {
        for (const ApplyLevel difficulty : {ApplyLevel::Normal, ApplyLevel::Nightmare, ApplyLevel::Hell, ApplyLevel::WorldEnd}) {
            SCOPED_TRACE(act->key + " on " + NameOf(difficulty));
            std::set<std::vector<std::string>> ways;
            for (std::uint64_t seed = 1; seed <= 20; ++seed) {
                Random::Seed(seed);
                std::vector<std::string> way = MapArrangement::ByTemplate(*act, difficulty);
                for (const std::string& map : way) {
                    EXPECT_TRUE(Content::Exists(map)) << map;
                    EXPECT_TRUE(difficulty != ApplyLevel::Normal || map.starts_with(act->key)) << map << " is another act's";
                }
                ways.insert(way);
                std::erase(way, act->abilityRoomName);
                EXPECT_EQ(std::set(way.begin(), way.end()).size(), way.size());
            }
            EXPECT_GE(ways.size(), 5u);
        }
    }
}

TEST(LevelTables, DungeonsAreFoundByTheirOwnKey) {
    for (const auto& dungeon : RowsOf<SpecialLevelInfoData>("dungeons")) {
        EXPECT_EQ(dungeon->LevelKey, dungeon->key);
        EXPECT_FALSE(dungeon->datas.empty()) << dungeon->key;
        EXPECT_TRUE(Translations::Has(dungeon->key + "_Title")) << dungeon->key;
    }
}

// Of coins and experience it gives three times as much. Cards get rarer with each that has dropped, so theirs are rates for the first one.
TEST(LevelTables, ADailyDungeonGivesMoreOfOneThing) {
    using Loot = LevelDropRateScriptableObject;
    const struct {
        std::string dungeon, landscape;
        float Loot::* share;
        float times;
    } cases[] = {{"CoinCellar", "Keep", &Loot::coinAmountMultiplier, 3},
                 {"MushroomHollow", "Mire", &Loot::dropRate_Minion, 3},
                 {"OldQuarry", "Cave", &Loot::dropRate_EnhancementStone, 7},
                 {"LostProperty", "Meadow", &Loot::dropRate_Equipment, 3},
                 {"SquiresYard", "Meadow", &Loot::expAmountMultiplier, 3}};
    const std::pair<const char*, const char*> difficulties[] = {
        {"_Easy", ""}, {"_Normal", "_Nightmare"}, {"_Hard", "_Hell"}, {"_Master", "_WorldEnd"}};
    for (const auto& [dungeon, landscape, share, times] : cases)
        for (const auto& [difficulty, ofActs] : difficulties) {
            const auto usual = Tables::Find<Loot>("Loot_" + landscape + ofActs);
            const auto given = Tables::Find<Loot>("Loot_" + dungeon + difficulty);
            EXPECT_FLOAT_EQ((*given).*share, times * (*usual).*share) << dungeon << difficulty;
        }
}

}  // namespace
