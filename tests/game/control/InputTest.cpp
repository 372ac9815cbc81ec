#include "Field.h"
#include "engine/views/input/Input.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Text.h"
#include "game/Play.h"
#include "game/control/input/ComboPanel.h"

using namespace game;

namespace {

struct Controls : Field {
    using Condition = ActionSituation::Condition;
    Ref<CountedAction> tap = AddAction(*hero, Condition::OnClick, "Tap", 30), hold = AddAction(*hero, Condition::OnHold, "Hold");
    Ref<SkillSystem> bar = hero->skillSystem;

    Controls() {
        SetAnimator(*hero, R"({"use": "Party", "states": {
            "Tap": {"use": "Skill", "behaviours": {"CastBehaviour": {"skillNo": 0, "Delay": 0.1}}}, "Hold": {"use": "Hold"}}})");
        hero->actionManager->DisplayRequireSP(30, /*canCastWithoutTarget=*/true);
        World::Frame();
        bar->AddSP(100);
    }
    // "+Space 0.1 -Space": keys go down and up, with seconds between.
    static void Keys(const std::string& steps) {
        std::istringstream words(steps);
        for (std::string word; words >> word;) {
            if (word[0] == '+' || word[0] == '-') Input::TellKey(word.substr(1), word[0] == '+');
            else if (word == "pause" || word == "resume") Time::scale = word == "pause" ? 0 : 1;
            else World::Run(std::stod(word));
        }
    }
    void Rest() {
        World::Run(1.5);
        bar->AddSP(100);
        tap->triggers = hold->triggers = 0;
    }
};

TEST_F(Controls, TellTapsFromHoldsAndSteps) {
    const struct {
        const char* commands;
        int taps, holds;
    } fingers[] = {
        {"pointer down 500 500; run 0.14; pointer up 500 500", 1, 0},
        {"pointer down 500 500; run 0.5; pointer up 500 500", 0, 1},
        {"pointer down 500 500; pointer move 530 500; run 0.06; pointer up 530 500", 0, 0},
        {"pointer down 500 500; pointer move 600 500; run 0.5; pointer up 600 500", 0, 0},
    };
    for (const auto& finger : fingers) {
        Play(finger.commands);
        World::Run(0.1);
        EXPECT_EQ(std::pair(tap->triggers, hold->triggers), std::pair(finger.taps, finger.holds)) << finger.commands;
        Rest();
        EXPECT_FALSE(bar->isUsingSkill);
    }
}

TEST_F(Controls, SpaceIsAFingerThatRestsAlsoBetweenSteps) {
    const struct {
        const char* keys;
        int taps, holds;
        bool walksOn;
    } cases[] = {
        {"+Space -Space", 1, 0, false},
        {"+Space 0.5 -Space", 0, 1, false},
        {"+D 0.02 -D", 0, 0, false},
        {"+D 0.3 +Space 0.1 -Space", 1, 0, true},
        {"+D 0.3 +Space 0.5", 0, 1, false},
        {"+Space 0.04 +D 0.06 -Space", 1, 0, true},
        {"+Space 0.4 +D", 0, 1, true},
        // What happens to keys in a pause leaves nothing held, and casts nothing.
        {"+D 0.3 pause 0.1 -D 0.1 resume", 0, 0, false},
        {"pause 0.1 +D 0.1 resume", 0, 0, true},
        {"+Space 0.06 pause 0.1 -Space 0.1 resume", 0, 0, false},
        {"pause 0.1 +Space 0.1 resume 0.5 -Space", 0, 0, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.keys);
        hero->agent->Warp({0, 0, 0});
        Keys(each.keys);
        World::Run(0.3);
        EXPECT_EQ(std::pair(tap->triggers, hold->triggers), std::pair(each.taps, each.holds));
        EXPECT_EQ(glm::length(hero->agent->velocity) > 1, each.walksOn);
        EXPECT_EQ(InputController::instance->isPlayerWalking, each.walksOn);
        Keys("-D -Space");
        Rest();
    }
}

TEST_F(Controls, OnlyTheFingerThatTookTheStickSteers) {
    Input::TellPointerDown(0, {300, 500});
    World::Frame();
    const auto walked = [&](const std::function<void()>& tell) {
        const float before = PlaceOf(hero).x;
        tell();
        World::Run(0.4);
        return PlaceOf(hero).x - before;
    };
    EXPECT_GT(walked([] { Input::TellPointerMove(0, {430, 500}); }), 1);
    EXPECT_GT(walked([] { Input::TellPointerDown(1, {800, 700}); }), 1);
    EXPECT_GT(walked([] { Input::TellPointerMove(0, {433, 500}); }), 1);
    EXPECT_GT(walked([] { Input::TellPointerUp(1, {800, 700}); }), 1);
    Input::TellPointerUp(0, {433, 500});
    EXPECT_EQ(std::pair(tap->triggers, hold->triggers), std::pair(0, 0));
}

TEST_F(Controls, AHoldEndsWithItsFingerEvenInAPauseAndOnlyAFirmPushWalksOutOfIt) {
    Keys("+Space 0.4 pause 0.1 -Space 0.1");
    EXPECT_TRUE(hero->charAnim->IsIn("Hold"));
    Keys("resume 0.1");
    EXPECT_TRUE(hero->charAnim->IsIn("Idle"));

    Play("pointer down 500 500; run 0.4; pointer move 565 500; run 0.3");
    EXPECT_TRUE(InputController::instance->holding);
    EXPECT_LT(glm::length(PlaceOf(hero)), 0.1f);
    Play("pointer move 595 500; run 0.3");
    EXPECT_GT(PlaceOf(hero).x, 0.8f);
    EXPECT_FALSE(bar->isUsingSkill);
}

TEST_F(Controls, ATapNeedsItsPointsItsTargetAndLeave) {
    const auto tapped = [&] {
        tap->triggers = 0;
        Keys("+Space -Space 1.2");
        return tap->triggers == 1;
    };
    InputController::instance->blockUsingSkill = true;
    EXPECT_FALSE(tapped());
    InputController::instance->blockUsingSkill = false;
    bar->canCastWithoutTarget = false;
    EXPECT_FALSE(tapped());
    bar->canCastWithoutTarget = true;
    bar->AddSP(-71);
    EXPECT_FALSE(tapped());
    bar->AddSP(1);
    EXPECT_TRUE(tapped());
    EXPECT_FLOAT_EQ(bar->currSP, 0);
}

TEST_F(Controls, PointsComeFromAttacksButNotDuringASkill) {
    bar->AddSP(-100);
    bar->AddSPByAtk(10, 1, /*fixedAmount=*/true);
    EXPECT_NEAR(bar->currSP, 64.79f, 0.01f);
    Keys("+Space -Space 0.3");
    bar->AddSPByAtk(1, 1, /*fixedAmount=*/true);
    EXPECT_NEAR(bar->currSP, 34.79f, 0.01f);
    EXPECT_FALSE(bar->ReduceSPByAnimation(40, 0, /*forceReduce=*/false, false));
    EXPECT_TRUE(hero->charAnim->GetBool("CancelSkill"));
    EXPECT_TRUE(bar->ReduceSPByAnimation(-500, 0, /*forceReduce=*/false, false));
    EXPECT_FLOAT_EQ(bar->currSP, bar->maxSP);
}

TEST_F(Controls, TheComboShowsFromItsEleventhHitUntilTheHeroIsHurt) {
    const Ref<ComboPanel> panel = ComboPanel::instance;
    const auto isShown = [&] {
        World::Run(0.3);
        return panel->object->Child(0)->GetComponent<Rect>()->Position().x < 100;
    };
    for (int round = 0; round < 2; ++round) {
        while (panel->combo < 10) panel->AddCombo();
        EXPECT_FALSE(isShown());
        for (const auto& [count, shown] : {std::pair(11, "1.2"), {99, "1.2"}, {100, "1.5"}, {200, "2.0"}, {500, "3.0"}}) {
            while (panel->combo < count) panel->AddCombo();
            EXPECT_EQ(panel->DamageShowText->text, std::string("Mana x") + shown);
        }
        EXPECT_TRUE(isShown());
        hero->immuneTimer = 0;
        hero->ITakeDamage(Side::Enemy, 10, DamageKind::Pure, 0, false, false);
        EXPECT_FALSE(isShown());
        EXPECT_EQ(ComboPanel::CurrBuffSPRate, 0);
    }
}

}  // namespace
