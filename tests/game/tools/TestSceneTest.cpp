#include <gtest/gtest.h>

#include "engine/records/Preferences.h"
#include "engine/views/input/Finger.h"
#include "game/combat/enemies/Enemy.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/shell/scenes/GameManager.h"
#include "game/tools/bench/TestSceneMain.h"

using namespace game;

namespace {

void LoadScene(const char* name) {
    const auto loading = Scene::Load(name);
    ASSERT_TRUE(World::RunUntil([&] { return loading->done; }, 2));
    World::Frame();
}

TEST(TestScene, ThePartyWinsItsFightAndItsLeadersDeathEndsNothing) {
    LoadScene("TestScene");
    const Ref<TestSceneMain> bench = TestSceneMain::instance;
    const Ref<Object> foe = Object::FindAnywhere("Thornling");
    EXPECT_EQ(InputController::instance->players->characters.size(), bench->minions.size() + 1);
    EXPECT_EQ(bench->dummies.at(1)->HP, bench->dummyHP);
    Finger::Key("D");
    EXPECT_TRUE(World::RunUntil([&] { return !foe; }, 20));

    ASSERT_FALSE(bench->tester->isDying);
    bench->tester->Death(false);
    World::Run(3);
    EXPECT_EQ(GameManager::instance->currGameState, GameManager::GameState::Playing);
}

TEST(TestScene, ItsKeysWorkOnlyForDevelopers) {
    Preferences::SetInt("DebugKeys", 1);
    LoadScene("TestScene");
    Finger::Key("Space");
    EXPECT_EQ(Time::scale, 0);
    Finger::Key("Space");
    EXPECT_EQ(Time::scale, 1);
    Finger::Key("D");
    EXPECT_TRUE(TestSceneMain::instance->tester->isDying);
    Preferences::SetInt("DebugKeys", 0);
}

TEST(HeroViewer, ShowsOneHeroAtATime) {
    LoadScene("HeroViewer");
    ASSERT_EQ(FindAll<Character>().size(), 1u);
    const Ref<Character> first = FindAny<Character>();
    Finger::Press("Tobin");
    ASSERT_EQ(FindAll<Character>().size(), 1u);
    EXPECT_NE(FindAny<Character>(), first);
}

}  // namespace
