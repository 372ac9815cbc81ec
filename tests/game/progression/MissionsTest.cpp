#include <set>

#include "game/Title.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/Tables.h"
#include "game/progression/missions/MissionCell.h"
#include "game/progression/missions/MissionManager.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

using Kind = Mission::MissionType;

Mission& Named(const std::string& key) { return *Tables::Find<Mission>(key); }
bool HasRow(const std::string& key) { return (" " + RowsOf("AchievementRows")).find(" " + key + " ") != std::string::npos; }
void Take(const std::string& key) { Play("press " + key + "/redeemButtonObject 1; run 0.1"); }

TEST(Missions, TheTableIsSound) {
    ToMidGameTitle();
    const Ref<Object> list = Object::Create("rows");
    std::set<std::pair<Kind, int>> dailyBits;
    for (const std::shared_ptr<Mission>& mission : MissionManager::instance->missions) {
        SCOPED_TRACE(mission->key);
        const Ref<MissionCell> row = Instantiate(MissionViewController::instance->missionCellTemplate, list)->GetComponent<MissionCell>();
        row->Init(mission);  // a text that is missing is a fault
        EXPECT_EQ(mission->isDailyMission, MissionManager::IsDailyKind(mission->missionType));
        if (mission->isDailyMission) {
            EXPECT_TRUE(dailyBits.emplace(mission->missionType, mission->subID).second);
        }
        if (mission->missionDescription.starts_with("Main_Landmark")) {
            const auto& act = MapLevelSetting::instance->levelInfos.at(std::stoi(mission->missionDescription.substr(13)));
            EXPECT_EQ(mission->requireAmount, act->levelBase + act->levelCount);
        }
        for (const auto& [kind, id] : mission->requiredMissionIndex)
            EXPECT_EQ(Tables::Get<MissionDatabase>()->missions.at(id)->stringKey, mission->stringKey);
    }
    EXPECT_EQ(MissionManager::instance->missionDictionary.size(), Mission::MISSION_TYPE_COUNT);
}

TEST(Missions, AchievementsComeOneAfterAnother) {
    ToMidGameTitle(R"({"m_redeemRecords": [0, 0, 0, 0, 36, 0, 0, 2, 3, 0, 0, 8]})");  // of an older version, with fewer kinds
    EXPECT_EQ(Save().m_redeemRecords.size(), Mission::MISSION_TYPE_COUNT);
    Play("expect MissionCountText 3; press MissionsButton; press AchievementTab 1; run 0.5");
    EXPECT_TRUE(RowsOf("AchievementRows").starts_with("HeroLevel5 Act5 "));
    EXPECT_FALSE(HasRow("HeroLevel10"));

    Play("mark");
    Take("HeroLevel5");
    Take("HeroLevel10");
    Play("gained iap_gem 55; save m_redeemRecords/5 10; expect MissionCountText 1");
    EXPECT_TRUE(HasRow("HeroLevel20"));
    EXPECT_TRUE(RowsOf("AchievementRows").ends_with("HeroLevel5 HeroLevel10 Heroes2 Minions3 "));
    Play("mark; press RedeemAllButton; until FailureMessageBox 1; kept iap_gem");
}

TEST(Missions, AGuestIsNoMinionOfOnesOwn) {
    Play(
        R"(prepare saves/MidGame.json; prepare {"p_minionLevels": {"1": 3, "4": 1, "47": 6}, "p_minionCards": {"1": 2, "4": 0, "47": 0}})");
    Play(R"(prepare {"p_usingMinion": [1, 4, 47], "p_timeLimitMinions": {"47": "-1|03-09-2026"}}; set clock 2026-03-04T12:00:00)");
    Play("call parts/ToTitle.txt; home");
    Mission& threeMinions = Named("Minions3");
    threeMinions.CheckStatus();
    EXPECT_FALSE(threeMinions.isClear);
    PartyManager::instance->AddMinionCards(47, 1);
    threeMinions.CheckStatus();
    EXPECT_TRUE(threeMinions.isClear) << "who is won meanwhile stays";
}

TEST(Missions, AllAreTakenAtOnceAndRowsThatFailedToLoadComeLater) {
    ExpectLog("MissionCell");
    Play("set clock 2026-03-04T12:00:00; prepare saves/MidGame.json; press StartButton 20; set load-fail MissionCell");
    Play("until TitleViewMenuManager 30; run 4; home; set load-fail MissionCell; press MissionsButton");
    Play("run 0.5; expect emptyMission/words \"The list is on its way…\"; until DailyRows/DailyLogin 5; press AchievementTab; run 0.5");
    Play("press RedeemAllButton; run 3; mark; press RedeemAllButton; until FailureMessageBox 1; kept iap_gem");
}

TEST(Missions, EachTagAndEachTrialIsRememberedByItself) {
    ToMidGameTitle(R"({"m_tagEnemyKillCounts": [0, 100, 0, 0, 0, 0, 2500], "m_trialModeClearHeroField": 18})");
    Play("press MissionsButton; press AchievementTab 1");
    for (const char* key : {"Plant100", "Plant500", "TrialTobin"}) MissionViewController::instance->Redeem(Named(key));
    EXPECT_TRUE(HasRow("Plant2500"));
    EXPECT_FALSE(HasRow("Spider500"));

    MissionManager::instance->Init();  // as after a new log-in
    for (const char* key : {"Plant100", "Plant500", "TrialTobin"}) EXPECT_TRUE(Named(key).isRedeemed) << key;
    for (const char* key : {"Spider100", "Plant2500", "TrialAlder"}) EXPECT_TRUE(Named(key).IsReady()) << key;
}

TEST(Missions, ADungeonHasItsMissionsWhileItIsOpen) {
    ToMidGameTitle(R"({"clearedDescendedDungeons": {"Descended_DragonCave": 21, "Descended_FireDungeon": 87}})");
    EXPECT_TRUE(Named("TheOvenEasy").isHidden);
    for (const char* key : {"TheOvenNormal", "TheOvenAll"}) EXPECT_TRUE(Named(key).IsReady()) << "it has closed, but this waits: " << key;
    EXPECT_FALSE(Named("MoonParadeEasy").isHidden) << "a later stage of the parade that goes on";
    MapLevelSetting::instance->descendedLevels.at("Event_Parade")->isAvailable = false;
    MissionManager::instance->CheckAll();
    EXPECT_TRUE(Named("MoonParadeEasy").isHidden);
    EXPECT_EQ(Named("HoardHollowAll").currValue, 3);
    Play("press MissionsButton; press EventTab 1; mark; press RedeemAllButton; gained iap_gem 400");
    Play("save clearedDescendedDungeons/Descended_DragonCave 63");

    Save().clearedDescendedDungeons["Descended_DragonCave"] |= 64;
    MissionManager::UpdateMissionStatus(Kind::DescendedDungeon, 0);
    Play("mark; press RedeemAllButton; gained iap_gem 180");
    EXPECT_EQ(Save().m_redeemedMissionID, (std::vector{Named("TheOvenAll").missionID, Named("HoardHollowAll").missionID}));
}

TEST(Missions, MidnightRenewsTheOpenScreen) {
    ToMidGameTitle();
    Named("DailyChest").endDate = "04/03/2026";
    Named("DailyHero").startDate = "05/03/2026";
    MissionManager::instance->CheckAll();
    for (int run = 0; run < 3; ++run) MissionManager::UpdateMissionStatus(Kind::PlayGame, 0);
    Play("press MissionsButton; mark; press RedeemAllButton 1; gained iap_gem 35; save m_redeemRecords/3 3");
    EXPECT_NE(RowsOf("DailyRows").find("DailyChest"), std::string::npos);
    EXPECT_EQ(RowsOf("DailyRows").find("DailyHero"), std::string::npos);

    ReturnAt("2026-03-05T00:00:01");
    EXPECT_TRUE(RowsOf("DailyRows").starts_with("DailyLogin DailyRun DailyRuns DailyHero "));
    Play("mark; press RedeemAllButton; gained iap_gem 10; press RedeemAllButton; gained iap_gem 10");
}

TEST(Missions, ATapAtOnceOnANewDayCountsForIt) {
    ToMidGameTitle(R"({"s_stamina": 24})");
    Play("app blur; set clock 2026-03-05T08:00:00; set delay 1; app focus; press PlayButton; run 5; save m_getInStageCount 1");
}

// As where a laptop was closed with the game in front.
TEST(Missions, ANewDayIsNoticedWithoutAReturnToTheGame) {
    ToMidGameTitle(R"({"s_stamina": 24})");
    Play("press PlayButton; run 5; save m_getInStageCount 1; set clock 2026-03-05T08:00:00; run 2; save m_getInStageCount 0");
}

// Catches one in a run, and plays on until its wheel is shown.
void Catch(const std::string& foe, const std::string& wheel) {
    ToMidGameTitle();
    Play("level 1; fight 8");
    const Ref<TreasureEnemy> magpie = Instantiate(Content::GetTemplate(foe))->GetComponent<TreasureEnemy>();
    EnemyGenerateManager::instance->NewEnemyInit(magpie, nullptr, /*treasureEnemyCheckAvailable=*/false);
    magpie->Death(/*isFall=*/false);
    Play("fight-until " + wheel + " 60");
}

TEST(Missions, AMagpieCounts) {
    Catch("RefEnemy_Pinch", "TreasureLuckyDrawWheel");
    EXPECT_TRUE(Named("DailyTreasure").IsReady());
    EXPECT_FALSE(Named("HarvestTreasure").IsReady());
}

TEST(Missions, AGoldenMagpieCountsForItsEvent) {
    Catch("RefEnemy_GoldenPinch", "EventTreasureLuckyDrawWheel");
    EXPECT_FALSE(Named("DailyTreasure").IsReady());
    for (const auto& [running, isReady] : {std::pair("Event_Harvest", true), {"Event_Harvest_2", true}, {"Event_Other", false}}) {
        IAPManager::instance->specialTreasureEnemyAvailableKeys = {running};
        MissionManager::instance->CheckAll();
        EXPECT_EQ(Named("HarvestTreasure").IsReady(), isReady) << running;
    }
}

TEST(Missions, ARewardMayBeACard) {
    ToMidGameTitle(R"({"normal_level": 120, "latestSeenLevel": 13, "m_redeemRecords": [0, 0, 0, 0, 112]})");
    Play("press MissionsButton; press AchievementTab 1; run 0.5; mark");
    Take("Act13");
    Play("press CloseCardButton 2; gained eq_equipments 1; save eq_equipments/1/dataTreeID 12");
}

TEST(Missions, TheBarCatchesUpWithExperience) {
    ToMidGameTitle();  // level 14, with 420 of 447; the next two take 528 and 615
    const TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    MissionViewController::instance->RedeemGetPlayerExp(27);
    Play("run 0.3; save pl_playerLevel 14; expect PlayerLevel 14");
    MissionViewController::instance->RedeemGetPlayerExp(528 + 123);
    Play("run 4; expect PlayerLevel 16; expect PlayerCurrExpText 123; expect PlayerRequireExpText 615");
    EXPECT_FLOAT_EQ(title.PlayerProgress.at(0)->fill, 0.2f);
}

}  // namespace
