// The traps as their templates have them, in the yard that holds them all.
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Part.h"
#include "engine/physics/Collider.h"
#include "game/run/hazards/ContactTraps.h"
#include "game/run/hazards/MiniCarObject.h"
#include "game/run/maps/OnMap.h"
#include "game/run/rooms/Room.h"
#include "game/run/traps/Bombs.h"
#include "game/run/traps/TrapTrigger.h"

using namespace game;

namespace {

class Traps : public OnMap {
protected:
    void SetUp() override {
        OnMap::SetUp();
        Begin("TrapYard");
    }
    static void WalkNorth(double seconds) {
        Play("stick 0.259 0.966");
        World::Run(seconds);
        Play("stick 0 0");
    }
    static float Attack() { return Leader().Final(BuffType::Attack); }
};

TEST_F(Traps, DamageGrowsWithTheLevel) {
    const Ref<Trap> trap = Find<Trap>("Trap_Keg1");
    for (const auto& [level, factor] : {std::pair(1, 1.131675f), {10, 2.7375f}}) {
        Level().baseEnemyLevel = level;
        trap->Init();
        EXPECT_FLOAT_EQ(trap->damage, trap->attack * factor);
    }
}

TEST_F(Traps, APuffballIsKickedAmongTheFoesSparesThePartyAndGrowsAgain) {
    const Ref<PlantBomb> bomb = Find<PlantBomb>("Trap_Puffball1");
    GoTo(At("Trap_Puffball1", 0, -1.6f));
    EXPECT_TRUE(Find("PreviewCanvas")->Active());
    WalkNorth(0.4);
    World::Run(0.6);
    const glm::vec3 landing = bomb->modelTrans->Position();
    EXPECT_NEAR(landing.z - At("Trap_Puffball1").z, 4, 2);
    const Ref<Enemy> foe = Dummy(landing + glm::vec3(1.2f, 0, 0));
    GoTo(landing - glm::vec3(1.2f, 0, 0), 1);
    EXPECT_NEAR(Lost(*foe), 20 * Attack(), 0.01);
    EXPECT_EQ(Lost(Leader()), 0);
    EXPECT_FALSE(bomb->modelTrans->Active());
    World::Run(15.5);
    EXPECT_FALSE(bomb->isActived);
    EXPECT_EQ(bomb->modelTrans->Position(), At("Trap_Puffball1"));
}

TEST_F(Traps, ABombOutlivesTheHeroWhoLitIt) {
    const Ref<Enemy> foe = Dummy(At("Trap_Cactus1", -1.5f));
    const float attack = Attack();
    Find<CactusBomb>("Trap_Cactus1")->OnTrigger(&Leader());
    Leader().group = nullptr;  // leaving it would be a defeat, which stops the time
    Destroy(Leader().object);
    PartyManager::instance->SpawnedHero = nullptr;
    InputController::instance->players->characters.clear();
    World::Run(2);
    EXPECT_NEAR(Lost(*foe), 10 * attack, 0.01);
}

TEST_F(Traps, ACactusHurtsAllAndHurriesItsNeighbour) {
    const Ref<CactusBomb> second = Find<CactusBomb>("Trap_Cactus2");
    GoTo(At("Trap_Cactus1", -1), 1.8);
    EXPECT_NEAR(Lost(Leader()), Leader().Final(BuffType::MaxHP) / 6, 0.01);
    EXPECT_TRUE(second->isActived);
    EXPECT_EQ(second->calExploTime, 0.5f);
}

TEST_F(Traps, ALeverLightsAKegAndThatOneTheNext) {
    const Ref<Enemy> foe = Dummy(At("Trap_Keg1", 0, 1));
    GoTo(At("Trap_Lever1"), 0.04);
    GoTo(At("spawnPoint"), 3.5);  // leaving doesn't take it back
    EXPECT_NEAR(Lost(*foe), 2 * 3 * Find<Trap>("Trap_Keg1")->damage, 0.01);
}

TEST_F(Traps, AKegThatIsNotThereDoesNotBurst) {
    const Ref<Enemy> foe = Dummy(At("Trap_Keg1", 0, 1));
    Find("Trap_Keg1")->SetActive(false);
    GoTo(At("Trap_Lever1"), 3.5);
    EXPECT_EQ(Lost(*foe), 0);
}

TEST_F(Traps, ATreantThrowsAtWhoComesNear) {
    const Ref<Enemy> foe = Dummy(At("Trap_Treant1", 3.8f, 1));
    GoTo(At("Trap_Treant1", 3.8f), 2.5);
    const float damage = Find<Trap>("Trap_Treant1")->damage;
    EXPECT_NEAR(Lost(Leader()), damage, 0.01);
    EXPECT_NEAR(Lost(*foe), 3 * damage, 0.01);
}

TEST_F(Traps, ATriggerForgetsAHeroWhoLeavesBeforeItsDelay) {
    Find<TrapTrigger>("Trap_Cactus1")->delay = 0.5f;
    GoTo(At("Trap_Cactus1", -1), 0.3);
    GoTo(At("spawnPoint"), 1);
    EXPECT_FALSE(Find<Trap>("Trap_Cactus1")->isActived);
}

TEST_F(Traps, OneKindWaitsUntilTheHeroStandsStill) {
    const Ref<Object> place = Object::Create("place");
    place->SetPosition(At("spawnPoint", 0, 5));
    place->AddComponent<SphereCollider>()->SetTrigger(true);
    place->SetLocalScale(6);
    const Ref<Trap> keg = Find<Trap>("Trap_Keg1");
    place->AddComponent<TrapTriggerHit>()->traps = {keg};
    WalkNorth(1);
    EXPECT_FALSE(keg->isActived);
    World::Run(0.6);
    EXPECT_TRUE(keg->isActived);
}

TEST_F(Traps, ABogHurtsAndSlowsEverySecondOfPlay) {
    const float speed = Leader().Final(BuffType::MovingSpeed);
    GoTo(At("Trap_Bog1"), 1);
    for (int frame = 0; frame < 100; ++frame) {
        World::Frame();
        ASSERT_LT(Leader().Final(BuffType::MovingSpeed), speed) << frame;
    }
    const float lost = 3 * Find<Trap>("Trap_Bog1")->damage;
    EXPECT_NEAR(Lost(Leader()), lost, 0.01);
    GameManager::instance->currGameState = GameManager::GameState::GameLoad;
    Leader().immuneTimer = 0;
    World::Run(2);
    EXPECT_NEAR(Lost(Leader()), lost, 0.01);
}

TEST_F(Traps, AFoeOnThePlateBurnsWhoStandsBeforeTheJet) {
    GoTo(At("Trap_FireJet1", 4));
    Dummy(At("Trap_Plate1"));
    World::Run(0.9);
    EXPECT_EQ(Lost(Leader()), 0) << "it warns first";
    World::Run(3);
    EXPECT_NEAR(Lost(Leader()), Find<Trap>("Trap_FireJet1")->damage, 0.01);
    EXPECT_FALSE(Find<Trap>("Trap_FireJet1")->isActived);
}

TEST_F(Traps, APlateShowsItsStateWhileHeldOrUntilTheNextPress) {
    const Ref<StepTrapTrigger> plate = Find<StepTrapTrigger>("Trap_Plate1");
    plate->offMaterial = std::make_shared<Material>();
    plate->OnStart();
    const auto isOff = [&] { return plate->GetComponentInChildren<Part>()->SharedMaterial() == plate->offMaterial; };
    for (const auto method : {StepTrapTrigger::TrapHoldMethod::Hold, StepTrapTrigger::TrapHoldMethod::OnOff}) {
        plate->holdMethod = method;
        GoTo(At("Trap_Plate1"));
        EXPECT_TRUE(isOff());
        GoTo(At("spawnPoint"));
        EXPECT_EQ(isOff(), method == StepTrapTrigger::TrapHoldMethod::OnOff);
    }
}

TEST_F(Traps, SpikesWarnThenChipTheHeroAndEndAFoe) {
    const Ref<Trap> spikes = Find<Trap>("Trap_Spikes1");
    const auto awaitWarning = [&] {
        World::RunUntil([&] { return !spikes->isActived; }, 9);
        World::RunUntil([&] { return spikes->isActived; }, 9);
    };
    awaitWarning();
    GoTo(At("Trap_Spikes1"), 1.8);
    EXPECT_EQ(Lost(Leader()), 0);
    World::Run(0.4);
    EXPECT_NEAR(Lost(Leader()), Leader().selfBaseProperties.GetTypeValue(BuffType::MaxHP) / 5 + 1, 0.01);

    GoTo(At("spawnPoint"));
    awaitWarning();
    const Ref<Enemy> foe = Dummy(At("Trap_Spikes1"));
    World::Run(2.4);
    EXPECT_TRUE(foe->isDying);
}

TEST_F(Traps, AGrinderHurtsFoesMoreAndIsSwitchedByEachTrigger) {
    const Ref<DamageTrap> grinder = Find<DamageTrap>("Trap_Grinder1");
    grinder->OnTrigger();
    GoTo(At("Trap_Grinder1"));
    GoTo(At("spawnPoint"));
    EXPECT_EQ(Lost(Leader()), 0);
    grinder->OnTrigger();
    const Ref<Enemy> foe = Dummy(At("Trap_Grinder1", 0.6f));
    GoTo(At("Trap_Grinder1", -0.6f));
    EXPECT_NEAR(Lost(Leader()), grinder->damage, 0.01);
    EXPECT_NEAR(Lost(*foe), 1.5f * grinder->damage, 0.01);
}

TEST_F(Traps, IceSpikesHurtAHeroWhoWalksIntoThem) {
    Find<SpikeObstacle>("Trap_IceSpikes1")->damage = 7;
    GoTo(At("Trap_IceSpikes1", 0, -2));
    WalkNorth(0.4);
    EXPECT_NEAR(Lost(Leader()), 7, 0.01);
    EXPECT_LT(glm::distance(Find("Trap_IceSpikes1")->Child("points")->Position(), At("Trap_IceSpikes1")), 0.01f);
}

TEST_F(Traps, SandDrawsInButCanBeLeft) {
    const Ref<Enemy> foe = Dummy(At("Trap_SandPit1", -2));
    GoTo(At("Trap_SandPit1", 2), 1.5);
    for (const Ref<Object>& unit : {foe->object, Leader().object}) EXPECT_LT(glm::distance(unit->Position(), At("Trap_SandPit1")), 1.3f);
    WalkNorth(1.8);
    EXPECT_GT(glm::distance(Leader().object->Position(), At("Trap_SandPit1")), 3);
}

TEST_F(Traps, TheCartWaitsInARoomUntilThatIsCleared) {
    const Ref<MiniCarObject> cart = MiniCarObject::instance;
    const Ref<Object> place = Object::Create("room");
    place->SetPosition(At("Trap_MineCart1", 0, 6));
    place->AddComponent<BoxCollider>()->SetTrigger(true);
    const Ref<EnemySpawnRoom> room = place->AddComponent<EnemySpawnRoom>();
    cart->travelled = 0;
    World::Run(4);
    cart->CarContinue(nullptr);
    EXPECT_EQ(cart->speed, 0);
    EXPECT_NEAR(cart->object->Position().z, place->Position().z, 1.5);
    room->RoomClear();
    World::Run(4);
    EXPECT_EQ(cart->object->Position(), At("Trap_MineCart1", 0, 16));
}

}  // namespace
