#include "Field.h"
#include "engine/drawing/Camera.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/combat/displays/HpBar.h"
#include "game/control/enemies/BasicAI.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/traps/Trap.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

struct PartyMovement : Field {
    // Where the stick must point for a direction on the ground.
    static void Steer(float x, float z) {
        const glm::vec3 turned = RotationOf({0, 15, 0}) * glm::normalize(glm::vec3(x, 0, z));
        Input::TellStick({turned.x, turned.z});
    }
    static void LetGo() { Input::TellStick({0, 0}); }
    // Whose place is in front of the hero, and the foe behind him.
    void ExpectAFollowerToFight() {
        Save().p_usingMinion[0] = 1;
        Join("Ref_Pip", 1, {0, 0, -1});
        World::Run(2);
        const Ref<Enemy> foe = Spawn("Thornling", {2, 0, -1.5f});
        foe->GetComponent<BasicAI>()->DestoryAI();
        EXPECT_TRUE(World::RunUntil([&] { return foe->HP < foe->Final(BuffType::MaxHP); }, 5));
    }
};

TEST_F(PartyMovement, TheHeroStartsAtOnceGoesStraightThroughItsMinionsAndStopsWithoutTurningBack) {
    for (int slot = 0; slot < 3; ++slot) JoinMinion(slot, {1.f + static_cast<float>(slot), 0, 0.27f * static_cast<float>(slot + 1)});
    World::Frame();
    Input::TellStick({1, 0});
    World::Run(0.04);
    EXPECT_GT(PlaceOf(hero).x, 0.01f);
    World::Run(0.96);
    EXPECT_GT(PlaceOf(hero).x, 4.4f);
    EXPECT_NEAR(PlaceOf(hero).z / PlaceOf(hero).x, std::tan(glm::radians(15.f)), 0.01f);

    const glm::vec3 before = PlaceOf(hero);
    LetGo();
    World::Run(0.5);
    EXPECT_LT(glm::distance(PlaceOf(hero), before), 0.3f);
    EXPECT_GT(hero->object->Forward().x, 0.9f);
}

TEST_F(PartyMovement, TheHeroSlidesAlongAThinWallAndNeverSetsOutToGoRoundIt) {
    Wall({0, 0, 1.5f}, {14, 0.2f});
    Steer(0, 1);
    World::Run(2);
    EXPECT_NEAR(PlaceOf(hero).x, 0, 0.3f);
    EXPECT_LT(PlaceOf(hero).z, 1.5f);
    Steer(1, 1);
    World::Run(1);
    EXPECT_GT(PlaceOf(hero).x, 3);
    World::Run(2);
    EXPECT_GT(PlaceOf(hero).z, 3) << "past its end";
}

TEST_F(PartyMovement, TheHeroIsCaughtByNoPostAndNoDoorFrameAndFollowersComeAfter) {
    Wall({0.1f, 0, 3}, {0.8f, 0.8f});
    Wall({-10.2f, 0, 8}, {19.6f, 0.6f});
    Wall({11, 0, 8}, {18, 0.6f});
    const std::vector<Ref<Character>> minions = {JoinMinion(0, {-3, 0, 0}), JoinMinion(1, {3, 0, 0}), JoinMinion(2, {0, 0, -2})};
    Steer(0, 1);
    World::Run(3.2);
    EXPECT_GT(PlaceOf(hero).z, 13);
    LetGo();
    World::Run(2);
    for (const Ref<Character>& minion : minions) {
        EXPECT_LT(Apart(minion, hero), 3.5f);
        EXPECT_GT(Apart(minion, hero), 0.7f);
    }
}

TEST_F(PartyMovement, FollowersComeThroughASandPitByThemselves) {
    const std::vector<Ref<Character>> minions = {JoinMinion(0, {1, 0, 0}), JoinMinion(1, {-1, 0, 0})};
    Instantiate(Content::GetTemplate("Trap_SandPit"), {0, 0, 4}, {1, 0, 0, 0})->GetComponent<Trap>()->Init();
    hero->agent->Warp({0, 0, -10});
    minions[0]->agent->Warp({1, 0, -10});
    minions[1]->agent->Warp({-1, 0, -11});
    World::Run(1);
    Steer(0, 1);
    ASSERT_TRUE(World::RunUntil([&] { return PlaceOf(hero).z > 14; }, 8));
    LetGo();
    World::Run(8);
    for (const Ref<Character>& minion : minions) EXPECT_LT(Apart(minion, hero), 4);
}

TEST_F(PartyMovement, FollowersAnswerAFarFoeForAHeroAtRestAndStayBesideOneWhoFights) {
    const Ref<Character> pip = Join("Ref_Pip", 1, {1, 0, 0});
    const Ref<Enemy> archer = Spawn("Thornling", {0, 0, 7});
    archer->GetComponent<BasicAI>()->DestoryAI();
    const auto fightFor = [&](double seconds) { World::RunUntil([&] { return hero->currTarget = archer, false; }, seconds); };
    fightFor(4);
    EXPECT_LT(Apart(pip, hero), 3);
    World::Run(1);
    fightFor(0.1);
    EXPECT_LT(Apart(pip, hero), 3) << "a short stop";
    World::Run(5);
    EXPECT_LT(Apart(pip, archer), 2.5f);
    EXPECT_LT(archer->HP, archer->Final(BuffType::MaxHP));
}

TEST_F(PartyMovement, AFollowerFightsBesideAHeroWhoStandsAtTheShore) {
    Wall({0, 0, 3.6f}, {10, 6}, "Barrier");
    ExpectAFollowerToFight();
}

TEST_F(PartyMovement, AFollowerFightsBesideAHeroWhoStandsAtAWall) {
    Wall({0, 0, 0.9f}, {10, 0.4f});
    ExpectAFollowerToFight();
}

TEST_F(PartyMovement, WhoWalksAheadOfAFastHeroStaysAhead) {
    hero->moveToDirMultiplier = 2.3f;
    const Ref<Character> minion = JoinMinion(0, {0, 0, 1.8f});
    Steer(0, 1);
    EXPECT_FALSE(World::RunUntil([&] { return PlaceOf(minion).z < PlaceOf(hero).z; }, 2));
}

TEST_F(PartyMovement, FollowersDontWaitInABog) {
    for (const glm::vec3 middle : {glm::vec3(0, 0, 1.8f), {0, 0, 2.4f}, {0.6f, 0, 1.4f}}) {
        const Ref<Object> bog = Instantiate(Content::GetTemplate("Trap_Bog"), middle, {1, 0, 0, 0});
        bog->GetComponent<Trap>()->Init();
        const Ref<Character> minion = JoinMinion(0, {0, 0, 1.8f});
        World::Run(4);
        const float hp = minion->HP;
        World::Run(6);
        EXPECT_EQ(minion->HP, hp) << middle.z;
        minion->Destroy();
        DestroyAtOnce(bog);
    }
}

TEST_F(PartyMovement, FollowersStandByTheirSlotsAndJumpOverWhatShutsThemOut) {
    const Ref<Character> third = JoinMinion(2, {0, 0, -6});
    EXPECT_LT(glm::distance(party->NewLocalPosition(third), glm::vec3(-1.559f, 0, -0.9f)), 0.01f);
    Wall({0, 0, -4}, {42, 1});
    World::Run(0.2);
    EXPECT_LT(glm::distance(PlaceOf(third), glm::vec3(-1.559f, 0, -0.9f)), 0.3f);
}

TEST_F(PartyMovement, NobodyIsSentBehindAClosedDoor) {
    Wall({0, 0, 1.5f}, {42, 0.4f});
    const Ref<Character> minion = JoinMinion(0, {1, 0, -1});  // whose place is in front of the hero
    for (const float steering : {0.f, 1.f}) {
        Input::TellStick({0, steering});
        for (int frame = 0; frame < 100; ++frame) {
            World::Frame();
            ASSERT_LT(PlaceOf(minion).z, 1.5f) << steering;
        }
    }
}

TEST_F(PartyMovement, TheLeadersEndIsTheRunsButAMinionsIsNot) {
    const Ref<Character> minion = JoinMinion(0, {1, 0, 0});
    const Ref<Object> point = minion->followingPoint;
    minion->Destroy();
    EXPECT_FALSE(point);
    EXPECT_EQ(GameManager::instance->currGameState, GameManager::GameState::Playing);
    hero->Destroy();
    EXPECT_EQ(GameManager::instance->currGameState, GameManager::GameState::GameOver);
}

TEST_F(PartyMovement, WhoMovesAfterTheRunsEndKeepsTheBar) {
    const Ref<QuestManager> run = Managers::Make<QuestManager>();
    run->HPBarPrefab = Content::GetTemplate("HPBar");
    run->mainCanvas = run->HPViewContainer = Object::Create("bars");
    run->mainCanvas->AddComponent<Canvas>();
    Object::Create("camera")->AddComponent<Camera>();
    const Ref<Character> minion = JoinMinion(0, {1, 0, 5});
    minion->InitHpBar();
    minion->HPBar->object->SetActive(true);
    GameManager::instance->currGameState = GameManager::GameState::GameOver;
    const auto barAt = [&] { return minion->HPBar->GetComponent<Rect>()->Position().x; };
    World::Frame();
    const float before = barAt();
    minion->object->SetPosition({2, 0, 5});
    World::Frame();
    EXPECT_GT(barAt(), before + 10);
}

}  // namespace
