// The first run's lesson.
#include "engine/drawing/Camera.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/maps/OnMap.h"
#include "game/run/rooms/TutorialManager.h"
#include "game/shell/device/SettingMenuManager.h"

using namespace game;

namespace {

class Lesson : public OnMap {
protected:
    void SetUp() override { Play("press StartButton 20"); }
    static auto WaitingFoes() {
        return std::ranges::count_if(FindAll<BehaviourTree>(/*inactiveToo=*/true), [](const auto& tree) { return !tree->Enabled(); });
    }
    static void ReachThePrompt() {
        Play("until Opening/story 20; run 2");
        GoTo(At("room3"), 1.1);
    }
};

TEST_F(Lesson, TheGameStandsStillUntilTheSkillIsTappedAndTheFoesUntilTheHeroWalks) {
    ReachThePrompt();
    EXPECT_FALSE(Object::FindAnywhere("Opening")) << "a step replaces the one before";
    EXPECT_GT(WaitingFoes(), 0);
    Play("press TutorialSkillButton");
    EXPECT_EQ(Time::scale, 0) << "a tap that was under way doesn't count";
    Play("run 0.5; press TutorialSkillButton; run 0.2");
    EXPECT_TRUE(Leader().skillSystem->isUsingSkill) << "even without a blow before";
    Play("stick 0 -1; run 1.5");
    EXPECT_FALSE(Leader().skillSystem->isUnlimitedSP);
    EXPECT_EQ(WaitingFoes(), 0);
}

TEST_F(Lesson, ASkillByTheSpaceKeyWillDo) {
    ReachThePrompt();
    Play("run 0.5; key Space; run 0.2");
    EXPECT_TRUE(Leader().skillSystem->isUsingSkill);
}

TEST_F(Lesson, NothingOfItShowsThroughTheStartScreen) {
    Play("set load-delay 0.3; until MapManager 20; run 0.1");
    const Ref<Canvas> display = Object::FindAnywhere("Run/Display")->GetComponent<Canvas>();
    EXPECT_FALSE(display->Enabled());
    EXPECT_EQ(Camera::Main()->object->Root()->name, "Backdrop");
    Play("until Opening/story 20");
    EXPECT_TRUE(display->Enabled());
    EXPECT_EQ(Camera::Main()->object->Root()->name, "BattleCamera");
}

TEST_F(Lesson, ItsMessagesGiveWayToThePauseMenu) {
    Play("until Opening/story 20; press PauseButton 1; run 0.5");
    const Ref<Group> view = TutorialManager::instance->tutorialContainer->GetComponent<Group>();
    EXPECT_EQ(view->alpha, 0);
    Play("press ResumeButton 1; run 0.5");
    EXPECT_EQ(view->alpha, 1);
}

TEST_F(Lesson, NoMessageLiesOverTheArrowThatShowsTheWay) {
    Play("until Opening/walk 20; run 3.5");
    EXPECT_FALSE(Object::FindAnywhere("wayCursor/arrow")) << "it would peek out from behind";
    Play("run 1; until wayCursor/arrow 0");
}

TEST_F(Lesson, EvenAHurtHeroWhoOnlyStandsThereBeatsTheBoss) {
    Play("until PauseButton 20; fight-until bossBar 100; stick 0 0");
    Leader().HP = 5;
    Play("until-gone bossBar 60; fight 100; until WinBanner 0");
}

TEST_F(Lesson, FreeSkillsEndWithTheRoom) {
    ReachThePrompt();
    Play("run 0.5; press TutorialSkillButton");
    for (const Ref<Enemy>& foe : FindAll<Enemy>()) foe->Death(/*isFall=*/false);
    World::Run(0.1);
    const Ref<SkillSystem> skills = Leader().skillSystem;
    EXPECT_FALSE(skills->isUnlimitedSP);
    Play("until SecondSkill/hold 5");
    skills->currSP = 0;  // for the whirl
    World::Run(1.5);
    EXPECT_EQ(skills->currSP, skills->maxSP) << "for the smash that it asks for";
}

TEST_F(Lesson, ASlowDeviceGetsTheLowQuality) {
    Time::pictureDelta = 1 / 50.f;
    Play("until Opening/story 20");
    SettingMenuManager::SetQuality(true);
    World::Run(1);
    EXPECT_FALSE(SettingMenuManager::isHighQuality);
}

TEST_F(Lesson, OneSlowPictureLeavesTheHighQuality) {
    SettingMenuManager::SetQuality(false);
    Play("until Opening 20");
    Time::pictureDelta = 0.1f;
    World::Run(0.1);
    Time::pictureDelta = 1 / 60.f;
    World::Run(1);
    EXPECT_TRUE(SettingMenuManager::isHighQuality);
}

}  // namespace
