// The numbers of a level, and the abilities that it offers.
#include <set>

#include <gtest/gtest.h>

#include "game/MapStage.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/events/records/RankingEvent.h"
#include "game/run/levels/MapLevelSetting.h"

using namespace game;

namespace {

using Curve = LevelInfoData::SubLevelingCurve;
using Ability = LevelManager::Ability;

class LevelRules : public testing::Test {
protected:
    Managers managers;
    Ref<LevelManager> level;

    void SetUp() override {
        MakeMapStage();
        level = LevelManager::instance;
        Save().t_tutorialPhase = 1;
    }

    // A pool of abilities named by these letters.
    void Offer(const std::string& letters) {
        level->abilityPool.clear();
        for (const char letter : letters) level->abilityPool.emplace_back(std::make_shared<AbilityScriptableObject>())->name = letter;
    }
    Ability In(const std::string& name) const { return *std::ranges::find(level->abilityPool, name, &AbilityScriptableObject::name); }
    std::string Pool() const {
        std::string names;
        for (const Ability& ability : level->abilityPool) names += ability->name;
        return names;
    }
    // How often each is among three cards, in so many draws.
    std::map<std::string, int> Drawn(int draws) const {
        std::map<std::string, int> counts;
        for (int i = 0; i < draws; ++i) {
            const std::vector<int> cards = level->DrawAbilities(3, /*fairy=*/false);
            EXPECT_EQ(std::set(cards.begin(), cards.end()).size(), 3u);
            for (const int index : cards) ++counts[level->abilityPool.at(index)->name];
        }
        return counts;
    }
};

TEST_F(LevelRules, ScalesEnemiesByModeAndCurve) {
    const struct {
        GameMode mode;
        int base, subLevel;
        std::vector<int> extras;
        Curve curve;
        int number, enemyLevel;
    } cases[] = {
        {GameMode::NormalLevel, 50, 0, {}, Curve::PlusOne, 50, 59},  {GameMode::NormalLevel, 50, 0, {}, Curve::Times103, 50, 52},
        {GameMode::NormalLevel, 48, 2, {}, Curve::Times103, 50, 57}, {GameMode::NightmareLevel, 40, 2, {5, 7, 9}, Curve::PlusOne, 83, 100},
        {GameMode::HellLevel, 40, 2, {5}, Curve::PlusOne, 143, 175}, {GameMode::WorldEndLevel, 40, 0, {5, 7, -9}, Curve::PlusOne, 279, 350},
    };
    for (const auto& entry : cases) {
        const auto act = std::make_shared<LevelInfoData>(*Tables::Find<LevelInfoData>("Meadow"));
        act->levelBase = entry.base;
        act->difficultyExtraLevels = entry.extras;
        act->subLevelingCurve.assign(4, entry.curve);
        MapLevelSetting::instance->levelInfos[0] = act;
        PlayerSaveDataManager::instance->currGameMode = entry.mode;
        level->LoadLevel(0, entry.subLevel, /*isReload=*/true);
        EXPECT_EQ(level->calculatedLevel, entry.number);
        EXPECT_EQ(level->baseEnemyLevel, entry.enemyLevel) << entry.number;
        EXPECT_EQ(level->currDropRateData, act->dropRateDatas.at(static_cast<int>(*LevelManager::DifficultyTier())));
    }
}

TEST_F(LevelRules, ABonusFavoursFeaturedLootInThisRunOnly) {
    const auto shared = level->currDropRateData = std::make_shared<LevelDropRateScriptableObject>();
    shared->dropRate_Equipment = shared->dropRate_Minion = 2;
    shared->dropData_Minion = {{.dropRate = 10, .showPriority = 1}, {.dropRate = 45}, {.dropRate = 45}};
    shared->dropData_Equipment = {{.dropRate = 60, .showPriority = 1}, {.dropRate = 40, .showPriority = 1}};  // none gives way
    level->RecalculateCurrDropRateData(0.5f);
    const LevelDropRateScriptableObject& own = *level->currDropRateData;
    EXPECT_FLOAT_EQ(own.dropData_Minion[0].dropRate, 15);
    EXPECT_FLOAT_EQ(own.dropData_Minion[2].dropRate, 42.5f);
    EXPECT_FLOAT_EQ(own.dropData_Equipment[1].dropRate, 40);
    EXPECT_EQ(std::pair(own.dropRate_Equipment, own.dropRate_Minion), std::pair(3.f, 2.f));
    EXPECT_EQ(shared->dropData_Minion[0].dropRate, 10);
}

TEST_F(LevelRules, EachTreasureMonsterComesOnceAndNeverWithTheOther) {
    const auto comes = [this](int subLevel, float chance, bool isEvent) {
        level->subLevel = subLevel;
        return level->CheckTreasureMonsterAvailable(chance, isEvent);
    };
    EXPECT_FALSE(comes(3, 1, false)) << "none is left today";
    Save().tm_todayTreasureCount = Save().tm_todayEventTreasureCount = 1;
    EXPECT_FALSE(comes(3, -1, false));
    EXPECT_TRUE(comes(3, 1, false));
    EXPECT_FALSE(comes(3, 1, true));
    EXPECT_FALSE(comes(4, 1, false));
    EXPECT_TRUE(comes(5, -1, true)) << "it is sure in the last three of eight";
    EXPECT_EQ(level->treasureEnemySpawnedIndex, 604);
}

TEST_F(LevelRules, ThePoolFitsHeroModeAndParty) {
    using Type = AbilityScriptableObject::Type;
    Offer("abcdef");
    In("a")->requiredHeroLevel = 4;
    In("b")->excludeHeroID = {1};
    In("c")->type = Type::FullHeal;
    In("d")->name = "Gold Find";
    level->abilityDatabase = std::make_shared<RandomSkillDatabase>();
    level->abilityDatabase->abilitiesData = {{level->abilityPool}, {}};
    level->abilityDatabase->idleAlone = {In("f")};
    level->currDropRateData = std::make_shared<LevelDropRateScriptableObject>();  // without coins
    for (const auto& [mode, minion, pool] : {std::tuple(GameMode::NormalLevel, PlayerSaveData::EMPTY_MINION, "ce"),
                                             {GameMode::NormalLevel, 1, "cef"},
                                             {GameMode::RaidBoss, 1, "ef"},
                                             {GameMode::TrialMode, 1, "aGold Finde"}}) {
        PlayerSaveDataManager::instance->currGameMode = mode;
        Save().p_usingMinion[0] = minion;
        level->abilityPool.clear();
        level->InitAbilityPool(1);
        EXPECT_EQ(Pool(), pool);
    }
}

TEST_F(LevelRules, PicksShrinkThePoolAndAreReplayedFromTheirPlaces) {
    const auto offer = [this] {
        Offer("abcdef");
        In("a")->allowMultiple = true;
        In("b")->mutuallyExclusiveAbilities = {In("d")};
        In("a")->mutuallyExclusiveAbilities = {In("f")};
        In("a")->excludeSkillPercentage = 0.5f;
    };
    offer();
    for (const int index : {0, 1, 0, 2}) level->ApplyAbility(index, /*apply=*/false);
    EXPECT_EQ(Pool(), "acf");
    EXPECT_FLOAT_EQ(level->excludeAbilityRate.at(In("f")), 0.25f);

    RestartGameData& stored = QuestManager::instance->restartData.emplace();
    stored.selectedAbilityIndexes = std::exchange(level->selectedAbilityIndexes, {});
    for (const auto& picked : level->selectedAbilities) stored.selectedAbilityNames.push_back(picked->name);
    stored.selectedAbilityIndexes.insert(stored.selectedAbilityIndexes.begin() + 1, {-1, 99});
    stored.selectedAbilityNames.insert(stored.selectedAbilityNames.begin() + 1, {"gone", "gone"});
    offer();
    level->LoadRestartGameAbilities(/*apply=*/false);
    EXPECT_EQ(Pool(), "acf");
    EXPECT_EQ(level->selectedAbilityIndexes, (std::vector{0, 1, 0, 2}));
}

TEST_F(LevelRules, DrawsLeaveOutWhatDoesNotFitWhileTheyCan) {
    Offer("abcde");
    In("a")->isHideInFirstPick = true;
    level->excludeAbilityRate[In("b")] = 0.1f;
    const std::map<std::string, int> first = Drawn(200);
    EXPECT_FALSE(first.contains("a"));
    EXPECT_LT(first.at("b"), first.at("c") / 2);

    In("c")->isHideInFirstPick = In("d")->isHideInFirstPick = true;
    Drawn(5);  // too few fit, and still there are three cards

    level->selectedAbilities.push_back(In("e"));
    EXPECT_TRUE(Drawn(50).contains("a"));
    In("c")->name = "Full Heal";
    for (int i = 0; i < 20; ++i) EXPECT_EQ(level->DrawAbilities(3, /*fairy=*/true).at(1), 2);
}

TEST_F(LevelRules, NoTwoCardsOfADrawAreAlike) {
    Offer("aaaaaabc");
    for (int i = 0; i < 20; ++i) {
        std::set<std::string> names;
        for (const int card : level->DrawAbilities(3, /*fairy=*/false)) names.insert(level->abilityPool[card]->name);
        EXPECT_EQ(names.size(), 3u);
    }
    Offer("aaaa");
    EXPECT_EQ(level->DrawAbilities(3, /*fairy=*/false).size(), 3u) << "there are no others";
}

// --- The settings of all levels ---

TEST_F(LevelRules, ALevelNumberNamesItsActWithinTheDifficulty) {
    MapLevelSetting& levels = *MapLevelSetting::instance;
    levels.levelInfos.clear();
    for (const auto& [base, count] : {std::pair(0, 10), {10, 10}, {20, 15}}) {
        LevelInfoData& act = *levels.levelInfos.emplace_back(std::make_shared<LevelInfoData>());
        act.levelBase = base;
        act.levelCount = count;
    }
    EXPECT_EQ(levels.GetLevelFromInt(27), glm::ivec2(2, 7));
    EXPECT_EQ(levels.GetLevelFromInt(35), glm::ivec2(2, 15));
    EXPECT_TRUE(levels.IsLevelMaxLevel(10));
    EXPECT_FALSE(levels.IsLevelMaxLevel(0));
    levels.levelInfos[2]->MainActMaxLevel = ApplyLevel::Nightmare;
    levels.displayingModeIndex = 2;
    EXPECT_EQ(levels.GetLevelFromInt(27), glm::ivec2(1, 10));
}

TEST_F(LevelRules, AStoredRunOutlivesTheDayOfItsDungeon) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::DescendedLevel;
    NewPlayerPrefs::SetString("RestartData", R"({"level": 1})");
    MapLevelSetting& levels = *MapLevelSetting::instance;
    levels.selectedDungeonLevelKey = "Descended_DragonCave";
    levels.descendedLevels.clear();
    levels.CheckRestartData();
    EXPECT_TRUE(NewPlayerPrefs::HasKey("RestartData"));
    EXPECT_TRUE(levels.LevelData(GameMode::DescendedLevel, 1));
}

TEST_F(LevelRules, AStoredRaidLastsAsLongAsItsEventWhicheverIsKnownFirst) {
    const auto raid = std::make_shared<RaidBossEvent>();
    raid->EventKey = "Ox";
    raid->LevelInfoKey = "RaidBossEvent_LevelInfoData";
    PlayerSaveDataManager::instance->currGameMode = GameMode::RaidBoss;
    NewPlayerPrefs::SetString("RestartData", R"({"level": 1, "RaidBossEventKey": "Ox"})");
    MapLevelSetting& levels = *MapLevelSetting::instance;
    levels.InitRaidBossLevel(raid);
    World::Run(0.1);
    levels.CheckRestartData();
    EXPECT_TRUE(NewPlayerPrefs::HasKey("RestartData"));
    EXPECT_TRUE(levels.LevelData(GameMode::RaidBoss, levels.selectedLevelIndex));

    Destroy(QuestManager::instance->object);
    levels.raidBossLevels.clear();
    levels.CheckRestartData();
    EXPECT_FALSE(NewPlayerPrefs::HasKey("RestartData"));
}

}  // namespace
