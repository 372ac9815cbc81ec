#include <gtest/gtest.h>

#include "Units.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"

using namespace game;

namespace {

// Ground of 20 by 20 m, its upper side at height 0.
void MakeGround() {
    const Ref<Object> ground = Object::Create("ground");
    ground->layer = 17;
    ground->AddComponent<NavigationSurface>();
    const Ref<BoxCollider> box = ground->AddComponent<BoxCollider>();
    box->SetSize({20, 1, 20});
    box->SetCenter({0, -0.5f, 0});
}

template <class T = Character> Ref<Character> MakeWalker(const glm::vec3& place, Stats stats) {
    const Ref<Object> object = Object::Create("walker");
    object->SetPosition(place);
    object->AddComponent<Agent>();
    const Ref<Character> unit = object->AddComponent<T>();
    unit->Init();
    unit->repelFlyingMin = 0.02f;
    unit->InitProperty(BuffType::MaxHP, 100);
    for (const auto& [type, value] : stats) unit->InitProperty(type, value);
    return unit;
}

TEST(Push, MovesAUnitAndGivesItsAgentBack) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({0, 0, 0}, {{BuffType::RepelResist, 1}, {BuffType::RepelReduce, 0.4f}});
    Live(unit, 0.1);
    unit->AddExternalForce({0.3f, 0, 0});
    EXPECT_EQ(unit->externalForce.x, 0) << "weaker than what it shrugs off";
    unit->AddExternalForce({0.8f, 0, 0});
    EXPECT_FLOAT_EQ(unit->externalForce.x, 0.4f);
    EXPECT_FALSE(unit->agent->Enabled());
    Live(unit, 1);
    EXPECT_NEAR(unit->object->Position().x, 4, 0.3);
    EXPECT_TRUE(unit->agent->Enabled());

    unit->isEliteRepel = true;
    unit->AddExternalForce({1, 0, 0});
    EXPECT_NEAR(unit->externalForce.x, 0, 0.03) << "at full HP";
}

TEST(Push, EndsWhenTheUnitIsSwitchedOff) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({0, 0, 0}, {{BuffType::RepelResist, 1}});
    unit->AddExternalForce({0.5f, 0, 0});
    unit->object->SetActive(false);
    World::Frame();
    unit->object->SetActive(true);
    EXPECT_TRUE(unit->agent->Enabled());
    EXPECT_FALSE(unit->isRepeling);
}

TEST(Push, GoesOnWhenAStunEndsMeanwhile) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({0, 0, 0}, {{BuffType::RepelResist, 1}});
    Live(unit, 0.1);
    unit->ApplyStun(0.05f);
    unit->AddExternalForce({0.5f, 0, 0});
    Live(unit, 0.1);
    EXPECT_FALSE(unit->agent->Enabled());
    Live(unit, 1);
    EXPECT_NEAR(unit->object->Position().x, 5, 0.3);
    EXPECT_TRUE(unit->agent->Enabled());
}

TEST(Push, LeavesALuredUnitOnItsWay) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({0, 0, 0}, {{BuffType::RepelResist, 1}});
    Live(unit, 0.1);
    unit->agent->stopped = true;
    unit->ApplyStun(3, glm::vec3(0, 0, 5));
    unit->AddExternalForce({0.3f, 0, 0});
    Live(unit, 3);
    EXPECT_LT(glm::distance(unit->object->Position(), {0, 0, 5}), 0.3f);
}

TEST(Push, OverTheEdgeIsDeath) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({8, 0, 0}, {{BuffType::RepelResist, 1}});
    Live(unit, 0.1);
    unit->AddExternalForce({0.8f, 0, 0});
    Live(unit, 1);
    EXPECT_TRUE(unit->isDying);
    EXPECT_TRUE(unit->isFalling);
}

TEST(Push, ABrinkHoldsThePartyAndWhoFlies) {
    MakeGround();
    const Ref<Object> brink = Object::Create("brink");
    brink->layer = Layers::Named("Brink");
    brink->AddComponent<BoxCollider>()->SetSize({2, 7, 20});
    brink->SetPosition({11, 0, 0});
    const Ref<Character> hero = MakeWalker({8, 0, 0}, {{BuffType::RepelResist, 1}});
    const Ref<Character> foe = MakeWalker<Enemy>({8, 0, 5}, {{BuffType::RepelResist, 1}});
    const Ref<Character> flier = MakeWalker<Enemy>({8, 0, -5}, {{BuffType::RepelResist, 1}});
    flier->flying = true;
    for (const Ref<Character>& unit : {hero, foe, flier}) {
        Live(unit, 0.1);
        unit->AddExternalForce({0.8f, 0, 0});
        Live(unit, 1);
    }
    EXPECT_FALSE(hero->isDying);
    EXPECT_TRUE(foe->isFalling);
    EXPECT_FALSE(flier->isDying);
}

TEST(Push, IntoACornerWhereNobodyWalksEndsBesideIt) {
    MakeGround();
    const Ref<Object> ledge = Object::Create("ledge");
    ledge->layer = 17;
    ledge->AddComponent<BoxCollider>()->SetSize({4, 1, 20});
    ledge->SetPosition({12, -0.5f, 0});
    const Ref<Character> unit = MakeWalker({7.6f, 0, 0}, {{BuffType::RepelResist, 1}});
    unit->shouldCachedRepelPosition = false;  // as ordinary enemies have it
    Live(unit, 0.1);
    unit->AddExternalForce({0.35f, 0, 0});
    Live(unit, 1);
    EXPECT_FALSE(unit->isDying);
    EXPECT_TRUE(unit->agent->OnMesh());
    EXPECT_NEAR(unit->object->Position().x, 9.6, 0.2);
}

TEST(Push, EveryHoldOnTheAgentNeedsItsRelease) {
    MakeGround();
    const Ref<Character> unit = MakeWalker({0, 0, 0}, {});
    unit->TryToSetAgent(false, false);
    unit->TryToSetAgent(false, false);
    unit->TryToSetAgent(true, false);
    EXPECT_FALSE(unit->agent->Enabled());
    unit->TryToSetAgent(true, false);
    EXPECT_TRUE(unit->agent->Enabled());
    unit->TryToSetAgent(true, false);  // one too many
    unit->TryToSetAgent(false, false);
    EXPECT_FALSE(unit->agent->Enabled());
}

TEST(Passive, LightningStrikesTheNearestOnes) {
    const Ref<Hero> hero = MakeUnit<Hero>();
    const Ref<ActionManager> manager = Object::Create("actions", hero->object)->AddComponent<ActionManager>();
    manager->actions = {std::make_shared<ActionSituation>()};
    manager->actions.front()->action = manager->object->AddComponent<CharactorAction>();
    std::vector<Ref<Enemy>> enemies;
    for (float x : {3.f, 0.f, 1.f, 9.f, 2.f}) {
        enemies.push_back(MakeUnit<Enemy>());
        enemies.back()->object->layer = 12;
        enemies.back()->object->SetPosition({x, 0, 0});
        enemies.back()->object->AddComponent<SphereCollider>();
    }
    AdditionalPassiveSkill passive;
    passive.type = AdditionalPassiveSkill::Type::Lightning;
    passive.effectValue = 2;
    passive.secondEffectValue = 2.5f;  // halves go to the even number
    passive.Trigger(hero, enemies[1], manager->actions.front()->action);
    std::vector<bool> struck;
    for (const Ref<Enemy>& enemy : enemies) struck.push_back(enemy->HP < 100);
    EXPECT_EQ(struck, (std::vector{false, true, true, false, false}));
}

}  // namespace
