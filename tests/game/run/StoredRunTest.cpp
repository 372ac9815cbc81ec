// A run that was closed or killed goes on where it was.
#include "ExpectLog.h"
#include "TestTemplate.h"
#include "engine/core/Trouble.h"
#include "engine/drawing/renderers/Particles.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/WholeRun.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"

using namespace game;

namespace {

using Loot = LootData::Type;

TEST_F(WholeRun, ResumesWithItsWoundsTakingsAndWaitingMinions) {
    constexpr int TOCK = 89;  // the minion with skill power
    Save().p_minionLevels[TOCK] = 0;
    Save().p_usingMinion[1] = TOCK;
    Begin();
    Play("stick 0 1; run 0.3; stick 0 0; run 2");
    const auto tock = [&] { return *std::ranges::find(InputController::instance->players->characters, TOCK, &Character::ID); };
    tock()->skillSystem->AddSP(40);
    InputController::instance->players->characters.at(1)->Death(/*isFall=*/false);
    Play("run 3");
    PartyManager::instance->SpawnedHero->HP = 33;
    Quest().AddInGameCoin(1500);
    Quest().AddDroppedLoot({Loot::Equipment, 3});
    for (const Loot gone : {Loot::Minion, Loot::Equipment}) Quest().AddDroppedLoot({gone, 9999});  // which this version lacks
    Quest().SaveRestartGameData(/*nextMap=*/false);
    const RestartGameData before = Stored();
    const float attack = PartyManager::instance->SpawnedHero->Final(BuffType::Attack);
    const float wait = before.minionReliveTime.at(1).second - before.gameCurrentTime;

    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    Play("run 0.2; expect CoinText 1.5k; expect DropCardCount 1; until MinionReliveIcon 0");
    EXPECT_EQ(PartyManager::instance->SpawnedHero->HP, 33);
    EXPECT_EQ(tock()->skillSystem->currSP, 40);
    EXPECT_EQ(PartyManager::instance->SpawnedHero->Final(BuffType::Attack), attack);
    EXPECT_EQ(Stored().heroCurrHP, 33);
    EXPECT_EQ(Level().selectedAbilityIndexes, before.selectedAbilityIndexes);
    EXPECT_EQ(MapManager::instance->sortedLevelNames, before.sortedLevelNames);
    World::Run(wait - 3);
    EXPECT_EQ(InputController::instance->players->characters.size(), 2u);
    Play("until-gone MinionReliveIcon 4");
    EXPECT_EQ(InputController::instance->players->characters.size(), 3u);
}

TEST_F(WholeRun, ResumesWithItsOwnCardsInAGameThatHasOthersToo) {
    Begin();
    for (const int index : {20, 21}) Level().ApplyAbility(index, /*apply=*/true);
    const std::vector<LevelManager::Ability> before = Level().selectedAbilities;
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Save().h_heroLevels[1] = 30;  // which adds some to the pool
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    EXPECT_EQ(Level().selectedAbilities, before);
}

TEST_F(WholeRun, ResumesWithItsTakingsWhereItsMapsAreGone) {
    Begin();
    Quest().AddInGameCoin(1500);
    Quest().SaveRestartGameData(/*nextMap=*/false);
    RestartGameData stored = Stored();
    stored.triggeredRooms.emplace_back(MapManager::instance->mapData->rooms.front()->object->Position());
    for (const std::size_t gone : {0, 3}) stored.sortedLevelNames.at(gone) = "Meadow_Old";
    stored.Save();
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    Play("expect CoinText 1.5k");
    EXPECT_TRUE(std::ranges::all_of(MapManager::instance->sortedLevelNames, &Content::Exists));
    EXPECT_TRUE(std::ranges::none_of(MapManager::instance->mapData->rooms, &Room::isTriggered)) << "they were another map's";
}

TEST_F(WholeRun, TheCardThatAMapOwesIsStoredWithItsKill) {
    Begin();
    MapManager::instance->currLevelMustDropEnemyIndex = 1;
    Play("fight-until EnemyGroup 30");
    const Ref<Enemy> enemy = Object::FindAnywhere("EnemyGroup")->GetComponentInChildren<Enemy>();
    enemy->Death(/*isFall=*/false);
    for (int frame = 0; frame < 250; ++frame) {
        ASSERT_EQ(Stored().currLevelKillAmount, std::ssize(Stored().eatenLoots)) << frame;
        World::Frame();
    }
    EXPECT_EQ(Stored().eatenLoots.size(), 1);
}

TEST_F(WholeRun, WhatFailsToLoadAsItDropsIsTakenAtOnce) {
    Begin();
    MapManager::instance->currLevelMustDropEnemyIndex = 1;
    Play("fight-until EnemyGroup 30; set load-fail Item_Loot; set load-fail Item_Coin");
    const Ref<Enemy> enemy = Object::FindAnywhere("EnemyGroup")->GetComponentInChildren<Enemy>();
    Enemy::DropCoin(Enemy::GivenCoins, enemy->object->Position(), 2, 35);
    enemy->Death(/*isFall=*/false);
    Play("run 0.1");
    EXPECT_EQ(Quest().eatenLoots.size(), 1);
    EXPECT_GE(Quest().inGameCoin, 70);
}

TEST_F(WholeRun, EachMapOwesItsOwnCardAlsoAfterAKill) {
    Begin();
    const auto goOn = [] { return World::RunUntil(&Goes, 20); };
    const auto isOwed = [&] {
        Level().RestartGame();
        return goOn() && !MapManager::instance->currLevelMustDropped;
    };
    for (int kill = 0; kill < 10; ++kill) Quest().CheckLevelFixedDrop();
    Quest().SkipButtonOnClick();
    ASSERT_TRUE(World::RunUntil([] { return Stored().subLevel == 1; }, 5) && goOn());
    EXPECT_TRUE(isOwed()) << "nobody has fallen on the second map";
    for (const int owedAt : {3, 2}) {
        MapManager::instance->currLevelMustDropEnemyIndex = owedAt;
        Quest().currLevelKillAmount = 1;
        Quest().CheckLevelFixedDrop();
        Quest().SaveRestartGameData(/*nextMap=*/false);
        EXPECT_EQ(isOwed(), owedAt == 3);
        EXPECT_EQ(MapManager::instance->currLevelMustDropEnemyIndex, owedAt);
    }
}

TEST_F(WholeRun, ABossRoomOwesNoCardAfterAKillEither) {
    Begin();
    MapManager::instance->sortedLevelNames[1] = Quest().restartData->sortedLevelNames[1] = Level().currLevelData->bossRoomName;
    Quest().SkipButtonOnClick();
    ASSERT_TRUE(World::RunUntil([] { return Stored().subLevel == 1; }, 5) && World::RunUntil(&Goes, 20));
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    for (int kill = 0; kill < 10; ++kill) EXPECT_FALSE(Quest().CheckLevelFixedDrop());
}

TEST_F(WholeRun, AnAngelIsThereOrNotAlsoAfterAKill) {
    Begin();
    const Ref<BonusRoom> original = TestTemplate("angel")->AddComponent<BonusRoom>();
    original->appearChanceRate = 0.5f;
    const auto appears = [&] {
        const Ref<Object> room = Instantiate(original->object);
        room->GetComponent<BonusRoom>()->Init();
        World::Frame();
        return static_cast<bool>(room);
    };
    int count = 0;
    for (Level().subLevel = 0; Level().subLevel < 16; ++Level().subLevel) {
        const bool first = appears();
        count += first ? 1 : 0;
        Quest().restartData = Stored();
        EXPECT_EQ(appears(), first);
    }
    EXPECT_TRUE(count > 0 && count < 16) << count;
}

TEST_F(WholeRun, TellsOnceThatItCantBeStored) {
    const auto isFull = [](Trouble::Place place, std::string_view) {
        return place == Trouble::Place::File ? Trouble::Kind::Failed : Trouble::Kind::None;
    };
    Trouble::decide = isFull;
    Enter();  // not on the title, which goes
    Play("until SelectAbilityView 20; until FailureMessageBox(Clone) 0; until-gone FailureMessageBox(Clone) 10");
    Trouble::decide = {};
    TakeCard();
    Trouble::decide = isFull;
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Play("until FailureMessageBox(Clone) 1; until-gone FailureMessageBox(Clone) 10");
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Play("run 1; until-gone FailureMessageBox(Clone) 0");
    Trouble::decide = {};
}

TEST_F(WholeRun, AFairysCardAndItsClearedRoomAreStoredInOneWrite) {
    Begin();
    const Ref<BonusRoom> fairy = TestTemplate("fairy")->AddComponent<BonusRoom>();
    Level().selectAbilityRoom = Instantiate(fairy->object)->GetComponent<BonusRoom>();
    Level().DisplayAbilitySelectView(/*fairy=*/true);
    std::set<std::pair<std::size_t, std::size_t>> written;
    Trouble::decide = [&](Trouble::Place place, std::string_view) {
        if (place == Trouble::Place::File) written.emplace(Stored().selectedAbilityIndexes.size(), Stored().triggeredRooms.size());
        return Trouble::Kind::None;
    };
    TakeCard();
    Trouble::decide = {};
    EXPECT_EQ(written, (std::set<std::pair<std::size_t, std::size_t>>{{2, 1}}));
}

TEST_F(WholeRun, AFairyWaitsForAFallenLeadersRevive) {
    Begin();
    const Ref<BonusRoom> original = TestTemplate("fairy")->AddComponent<BonusRoom>();
    original->m_particleSystem = original->object->AddComponent<Particles>();
    Instantiate(original->object)->GetComponent<BonusRoom>()->TriggerRoom();
    Defeat();
    Play("press ReliveGemButton 10; until SelectAbilityView 5");
}

TEST_F(WholeRun, AWheelComesBackAfterAKillUntilItIsSpun) {
    Save().tm_todayTreasureCount = 3;
    Begin();
    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
    Defeat();
    Play("press ReliveGemButton 10");
    const auto goOn = [] {
        Level().RestartGame();
        ASSERT_TRUE(World::RunUntil(&Goes, 20));
        Earn(0);
    };
    goOn();  // killed before it has opened
    Play("until MainWheel 5");
    goOn();
    Play("until MainWheel 5; run 1; press DrawButtonObj");
    EXPECT_EQ(SaveOnDisk()->tm_todayTreasureCount, 2);
    goOn();
    Play("run 3");
    EXPECT_FALSE(Object::FindAnywhere("MainWheel"));
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, OnTheLastMapAWheelAndALevelAreOwedAfterAKillToo) {
    Save().tm_todayTreasureCount = 3;
    Begin();
    Level().subLevel = Level().currLevelData->levelCount - 1;
    Quest().uncalculatedExp = 90;
    Quest().SaveRestartGameData(/*nextMap=*/true);
    Level().RestartGame();
    Play("until SelectAbilityView 20");
    TakeCard();
    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
    Level().RestartGame();
    Play("until MainWheel 20; run 1; press BackButtonObj; run 1");

    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");  // a minion ends the thief as the leader leaves
    Quest().SkipButtonOnClick();
    Play("until MainWheel 5; run 2; until-gone GameEndView(Clone) 0; press BackButtonObj; until GameEndView(Clone) 5");
}

TEST_F(WholeRun, AStoredRunThatFitsNoLevelGivesWayToANewOne) {
    for (const std::string wrong :
         {R"("level": 99)", R"("subLevel": -1)", R"("subLevel": 8)", R"("inGameCoin": "x")", R"("sortedLevelNames": ["Meadow_1"])",
          R"("sortedLevelNames": ["../a", "b", "c", "d", "e", "f", "g", "h"])"}) {
        NewPlayerPrefs::SetString("RestartData", R"({"heroCurrHP": 5, "triggeredRooms": [{"x": 1}], )" + wrong + "}");
        Enter();
        Play("until SelectAbilityView 20");
        EXPECT_FALSE(Quest().restartData || NewPlayerPrefs::HasKey("RestartData")) << wrong;
        GameManager::instance->BackToMainFromPause();
        Play("until TitleViewMenuManager 20; run 3");
    }
}

TEST(StoredDungeon, IsTakenUpInItsOwnModeAfterAFailedLoad) {
    ExpectLog("Keep_");
    Play(R"(prepare saves/MidGame.json; prepare {"s_stamina": 80}; call parts/ToTitle.txt; call parts/IntoCoinCellar.txt; fight 4)");
    QuestManager::instance->SkipButtonOnClick();
    Play("set load-fail Keep_; press ResumeRunButton 20; until PauseButton 20; run 1");
    EXPECT_EQ(PlayerSaveDataManager::instance->currGameMode, GameMode::DailyLevel);
    EXPECT_TRUE(QuestManager::instance->restartData);
}

}  // namespace
