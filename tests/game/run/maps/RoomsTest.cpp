// Rooms, and what a map does as it comes and goes.
#include "engine/motion/ClipPlayer.h"
#include "engine/navigation/Navigation.h"
#include "engine/views/Views.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/hud/InGameMessage.h"
#include "game/run/maps/OnMap.h"
#include "game/run/rooms/Room.h"
#include "game/run/traps/Trap.h"

using namespace game;

namespace {

class Rooms : public OnMap {
protected:
    static bool IsShut() { return !Navigation::FindPath(Leader().object->Position(), At("spawnPoint")).Complete(); }
    static void KillWave(double seconds = 0.1) {
        for (const Ref<Enemy>& enemy : FindAll<Enemy>()) enemy->Death(/*isFall=*/false);
        World::Run(seconds);
    }
    static void SetState(GameManager::GameState state) { GameManager::instance->currGameState = state; }
};

TEST_F(Rooms, HoldThePartyUntilTheLastWaveAndThenOpenTheExit) {
    Begin("Mire_1");
    EXPECT_FLOAT_EQ(Quest().InGameExpPerKill, 170.f / 14);
    EXPECT_GE(MapManager::instance->currLevelMustDropEnemyIndex, 1);
    EXPECT_TRUE(FindAll<Enemy>().empty());
    const Ref<EnemySpawnRoom> room = Find<EnemySpawnRoom>("room2");
    GoTo(At("room2"));
    for (int wave = 0; wave < 2; ++wave) {
        EXPECT_TRUE(IsShut());
        EXPECT_EQ(room->waves.at(wave)->GetComponentsInChildren<Enemy>(/*inactiveToo=*/false).size(), 5u);
        EXPECT_FALSE(Find("opened")->Active());
        KillWave();
    }
    EXPECT_FALSE(IsShut());
    EXPECT_TRUE(Find("opened")->Active());
    EXPECT_FALSE(Quest().currBlockingRoom);
    EXPECT_EQ(Stored().triggeredRooms.size(), 1u);
    EXPECT_TRUE(Stored().currInGameExp > 0 && Stored().inGameCoin > 0) << "with what it gave";
    room->RoomClear();  // as a boss does, some seconds after its wave is empty
    EXPECT_EQ(Quest().restartData->triggeredRooms.size(), 1u);
}

TEST_F(Rooms, WakeForTheLeaderAloneAndOnlyInPlay) {
    Begin("Meadow_1", /*withMinion=*/true);
    GoTo(At("spawnPoint", 0, 1.5f), 1);
    const Ref<Room> room = Find<Room>("room1");
    InputController::instance->players->characters.at(1)->TeleportToPosition(At("room1"));
    World::Run(0.1);
    SetState(GameManager::GameState::GameLoad);
    GoTo(At("room1"));
    GoTo(At("spawnPoint"));
    SetState(GameManager::GameState::Playing);
    World::Run(0.1);
    EXPECT_FALSE(room->isTriggered);

    SetState(GameManager::GameState::GameLoad);
    GoTo(At("room1"));
    EXPECT_FALSE(room->isTriggered);
    SetState(GameManager::GameState::Playing);
    World::Run(0.04);
    EXPECT_TRUE(room->isTriggered);
}

TEST_F(Rooms, AreClearedWhenPlayGoesOnIfTheLastEnemyFellMeanwhile) {
    Begin("Meadow_1");
    GoTo(At("room1"));
    SetState(GameManager::GameState::GameLoad);
    KillWave(1);
    EXPECT_TRUE(IsShut());
    SetState(GameManager::GameState::Playing);
    World::Run(0.1);
    EXPECT_FALSE(IsShut());
}

TEST_F(Rooms, ShutNoMinionOut) {
    Begin("Meadow_1", /*withMinion=*/true);
    GoTo(At("spawnPoint", 0, 1.5f), 1);
    const Ref<Character> minion = InputController::instance->players->characters.at(1);
    GoTo(At("room1", 0, -3), 1.5);
    ASSERT_TRUE(IsShut());
    EXPECT_TRUE(Navigation::FindPath(minion->object->Position(), At("room1")).Complete());
}

TEST_F(Rooms, StayClearedInAResumedRunAndTheFairyComesOnce) {
    Begin("Meadow_1");
    Quest().restartData->triggeredRooms = {At("room2")};
    for (const Ref<Room>& room : MapManager::instance->mapData->rooms) room->Init();
    GoTo(At("room2"));
    EXPECT_TRUE(Find<EnemySpawnRoom>("room2")->allClear);
    EXPECT_TRUE(Find("opened")->Active());
    EXPECT_TRUE(FindAll<Enemy>().empty());

    MapManager::instance->sortedLevelNames[1] = "Meadow_Rest";
    GoTo(At("exit"), 2);
    const Ref<BonusRoom> fairy = Find<BonusRoom>("FairySpring1");
    GoTo(At("FairySpring1"));
    TakeCard();
    EXPECT_FALSE(fairy);
    EXPECT_FALSE(InputController::instance->blockUsingSkill);
    EXPECT_EQ(Stored().triggeredRooms, std::vector<SimpleVector3>{At("FairySpring1")});
}

TEST_F(Rooms, AFallenLastBossLeavesNothingThatHurtsAndIsStoredAtOnce) {
    Begin("Mire_Boss");
    GoTo(At("room2"), 2);
    const glm::vec3 bog = At("Trap_Bog1");
    GoTo(bog, 1.5);
    const float health = Leader().HP;
    EXPECT_GT(Lost(Leader()), 0);
    Quest().lastBoss->Death(/*isFall=*/false);
    World::Run(0.1);
    EXPECT_TRUE(FindAll<Trap>().empty());
    EXPECT_EQ(Stored().triggeredRooms, std::vector<SimpleVector3>{At("room2")});
    EXPECT_EQ(Stored().eatenLoots.size(), 1);
    Leader().ITakeDamage(Side::Enemy, 50, DamageKind::Pure, 0, /*showText=*/true, /*ignoreImmune=*/true);
    EXPECT_EQ(Leader().HP, health);

    Level().RestartGame();
    Play("until PauseButton 20; run 1");
    GoTo(bog, 3);
    EXPECT_EQ(Leader().HP, health);
    EXPECT_TRUE(Find("opened")->Active());
}

TEST_F(Rooms, ABossWhoFellWithTheLeaderIsStoredWithWhatHeGaveAfterARevive) {
    Begin("Mire_Boss");
    GoTo(At("room2"), 2);
    Defeat();
    Quest().lastBoss->Death(/*isFall=*/false);
    Play("run 8; press ReliveGemButton 1");
    EXPECT_TRUE(Stored().triggeredRooms.empty());
    ASSERT_TRUE(World::RunUntil([] { return !Stored().triggeredRooms.empty(); }, 5));
    EXPECT_GT(Stored().inGameCoin, 0);
}

TEST_F(Rooms, WhatAMapGivesEndsWithIt) {
    const Ref<MapData> original = Content::GetTemplate("Meadow_1")->GetComponent<MapData>();
    const auto gift = original->buffsToPlayers.emplace_back(std::make_shared<BuffScriptableObject>());
    gift->buff = std::make_shared<Buff>(std::initializer_list<BuffProperty>{{BuffType::Attack, 1}});
    gift->buff->buffName = "OfTheMap";
    original->abilitiesToEnemies = {Tables::Find<AbilityScriptableObject>("GoldFind")};
    Begin("Meadow_1");
    const float attack = Leader().Final(BuffType::Attack);
    EXPECT_EQ(EnemyGenerateManager::instance->enemyApplyAbilities.size(), 1u);
    MapManager::instance->sortedLevelNames[1] = "Meadow_2";
    Find("opened")->SetActive(true);
    GoTo(At("exit"), 2);
    EXPECT_EQ(MapManager::instance->currMapName, "Meadow_2");
    EXPECT_FLOAT_EQ(Leader().Final(BuffType::Attack), attack / 2);
    EXPECT_TRUE(EnemyGenerateManager::instance->enemyApplyAbilities.empty());
}

TEST_F(Rooms, AMapOnHellTellsItsRuleToWhoSetsOut) {
    Begin("Peak_HellA");
    Play("until-gone MessageText 0; stick 0 1; until MessageText 1");
    Play("expect MessageText \"Thin air: skills come slowly, you hit harder.\"");
}

TEST_F(Rooms, ANoticeAsksForTheNestsUntilTheLastOneFalls) {
    Begin("Fen_6");
    GoTo(At("room2"), 0.5);
    const auto isSeen = [] { return Quest().flagRoomNotice->object->Active() && Quest().flagRoomNotice->Position().x == 0; };
    for (const char* nest : {"Nest1", "Nest2"}) {
        EXPECT_TRUE(isSeen());
        Find<Enemy>(nest)->Death(/*isFall=*/false);
        World::Run(3);
    }
    EXPECT_FALSE(isSeen());
}

TEST_F(Rooms, TheLastParadesBossWasOnlyADouble) {
    Begin("MoonParade_Boss");
    GoTo(At("room2"), 5);
    for (const char* name : {"Granny Gloom", "The Real Granny Gloom"}) {
        EXPECT_FALSE(Find("opened")->Active());
        Play(std::string("expect bossNameText \"") + name + "\"");
        KillWave(12);
    }
    EXPECT_TRUE(Find("opened")->Active());
}

TEST_F(Rooms, AFriendRemarksOnTheWayToTheNextFight) {
    Begin("Meadow_1", /*withMinion=*/true);
    const Ref<Object> remark = Find("Remark_Meadow_11");
    GoTo(At("room1"), 2);
    EXPECT_FALSE(remark->Active()) << "while they fight";
    KillWave();
    remark->Child("hero")->SetActive(false);
    remark->Child("friend")->SetActive(true);
    InputController::instance->players->characters.at(1)->TeleportToPosition(remark->Child("friend")->Position());
    Play("until MessageText 1");
    EXPECT_EQ(Quest().igm->MessageText->text, "I tried the hay. Too many legs in it.");
    EXPECT_EQ(Quest().igm->LockedTarget, InputController::instance->players->characters.at(1)->object);

    PlayerSaveDataManager::instance->currGameMode = GameMode::DailyLevel;
    const Ref<Object> again = Instantiate(Content::GetTemplate("Remark_Meadow_1"));
    World::Frame();
    EXPECT_FALSE(again->Child("hero") || again->Child("friend")) << "the same joke every week";
}

TEST_F(Rooms, AThiefWhoIsFoundDeniesIt) {
    Begin("Mire_6");
    GoTo(At("room3"));
    Play("until MessageText 3; expect MessageText \"Spoon? What spoon?\"");
}

TEST_F(Rooms, TheLampsOfADarkMapBurnAgainAfterAReviveAndAKill) {
    Begin("Door_6");
    const auto isLit = [] { return static_cast<bool>(Leader().object->FindDeep("NightLamp(Clone)")); };
    EXPECT_TRUE(isLit());
    Defeat();
    Play("press ReliveGemButton 10; run 3");
    EXPECT_TRUE(isLit());
    Level().RestartGame();
    Play("until PauseButton 20; run 1");
    EXPECT_TRUE(isLit());
}

TEST_F(Rooms, AnArrowLeadsIntoTheNextRoomAndToTheBridgeNotIntoTheRiver) {
    Begin("Wood_2");
    const Ref<Object> arrow = Object::FindAnywhere("wayCursor")->Child("arrow");
    const auto degrees = [&] { return std::abs(std::remainder(arrow->LocalEulerAngles().z, 360.f)); };  // from straight up
    const glm::vec3 behindTheGate(3.2f, 0, 8);
    GoTo(behindTheGate, 5);
    ASSERT_TRUE(arrow->Active());
    EXPECT_LT(degrees(), 90);
    Leader().agent->SetEnabled(false);
    Leader().isJumping = true;
    Leader().object->SetPosition(behindTheGate + glm::vec3(0, 4, 0));  // as in a leap, where no way begins
    World::Frame();
    EXPECT_TRUE(arrow->Active());
    Leader().agent->SetEnabled(true);
    Leader().isJumping = false;

    Quest().restartData->triggeredRooms = {At("room1"), At("room2")};
    for (const Ref<Room>& room : MapManager::instance->mapData->rooms) room->Init();
    GoTo(At("room2"), 5);
    ASSERT_TRUE(arrow->Active());
    EXPECT_GT(degrees(), 30) << "into the water";
}

}  // namespace
