#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/records/Files.h"

using namespace engine;

namespace {

std::string said;
std::string Said() { return std::exchange(said, {}); }

class Speaker : public StateBehaviour {
public:
    std::string word;
    int entered = 0;
    void OnEnter(Animator& animator, const StateInfo& state) override {
        said += word + "+" + std::string(state.name) + " ";
        if (word == "once") Remove();
        if (word == "counts") animator.SetInteger("Count", ++entered);
    }
    void OnUpdate(Animator&, const StateInfo&) override { said += word + "= "; }
    void OnExit(Animator&, const StateInfo& state) override { said += word + "-" + std::string(state.name) + " "; }
    void Describe(Fields& f) override { FIELDS(word); }
};
REGISTER(Speaker);

class Hearer : public Component {
public:
    void Step(int foot) { said += "step" + std::to_string(foot) + " "; }
    void StartAnew() { GetComponent<Animator>()->Restart(); }
    void Describe(Fields& f) override { CALLS(Step, StartAnew); }
};

std::shared_ptr<AnimatorController> Controller(const char* json) {
    auto controller = std::make_shared<AnimatorController>();
    FromValue(Value::Parse(json, true), *controller);
    auto clips = std::make_shared<ClipSet>();
    FromValue(Value::Parse(R"({
        "Idle": {"loop": true, "parts": {"body": {"position": {"wave": [0, 0.1, 0], "period": 1}}}},
        "Swing": {"length": 0.2, "parts": {"arm": {"rotation": [[0, [0, 0, 0]], [0.1, [90, 0, 0], "Linear"], [0.2, [0, 0, 0], "Linear"]]}},
                  "events": [[0.1, "Step", 1]]},
        "Raised": {"parts": {"arm": {"rotation": [[0, [0, 0, 90]]], "scale": [[0, 2]]}}},
        "Reset": {"events": [[0.04, "StartAnew"]]}
    })"),
              *clips);
    controller->clips.push_back(clips);
    return controller;
}

struct AnimatorTest : testing::Test {
    Ref<Object> unit = Object::Create("unit"), body = Object::Create("body", unit), arm = Object::Create("arm", body);
    Ref<Animator> animator = unit->AddComponent<Animator>();

    AnimatorTest() {
        unit->AddComponent<Hearer>();
        arm->SetLocalPosition({1, 0, 0});
        Said();
    }
    float ArmTurn() const { return glm::degrees(glm::angle(arm->LocalRotation())); }
    std::string State() const { return std::string(animator->State().name); }
};

TEST_F(AnimatorTest, PassesBetweenStatesByItsParameters) {
    animator->SetController(Controller(R"({
        "parameters": {"Speed": 0, "Attack": "trigger", "Angry": false},
        "states": {
            "Idle": {"to": {"Run": "Speed > 0.1 and !Angry", "Swing": "Attack"}, "behaviours": {"Speaker": {"word": "a"}}},
            "Run": {"to": {"Idle": "Speed < 0.1"}, "behaviours": {"Speaker": [{"word": "b"}, {"word": "c"}]}},
            "Swing": {"to": {"Idle": "end"}}
        },
        "any": {"Swing": "Angry and Attack"}
    })"));
    World::Frame();
    EXPECT_EQ(Said(), "a+Idle ");
    animator->SetFloat("Speed", 1);
    EXPECT_EQ(State(), "Idle");  // calls wait for the animators' step
    World::Frame();
    EXPECT_EQ(Said(), "a-Idle b+Run c+Run ");
    animator->SetTrigger("Attack");
    World::Run(0.1);
    EXPECT_EQ(State(), "Run");
    EXPECT_TRUE(animator->GetBool("Attack"));  // stays set until it is used
    animator->SetFloat("Speed", 0);
    World::Run(0.04);
    EXPECT_EQ(State(), "Swing");
    EXPECT_FALSE(animator->GetBool("Attack"));
    World::Run(0.18);
    EXPECT_EQ(State(), "Swing");
    World::Run(0.04);
    EXPECT_EQ(State(), "Idle");
    EXPECT_TRUE(animator->Has("Angry"));
    EXPECT_FALSE(animator->Has("Nothing"));
    animator->SetBool("Nothing", true);  // harmless
    EXPECT_FALSE(animator->GetBool("Nothing"));
}

TEST_F(AnimatorTest, PlaysStatesByNameWithPacesAndEvents) {
    animator->SetController(Controller(R"({"parameters": {"Pace": 1}, "states": {"Idle": {}, "Swing": {"speedBy": "Pace"}}})"));
    World::Frame();
    animator->Play("Swing");
    animator->Play("Missing");
    World::Frame();
    EXPECT_EQ(State(), "Swing");
    World::Run(0.1);
    EXPECT_NEAR(animator->State().time, 0.5, 1e-3);
    EXPECT_NEAR(ArmTurn(), 90, 1);
    EXPECT_EQ(Said(), "step1 ");
    animator->SetFloat("Pace", 2);
    World::Run(0.1);
    EXPECT_NEAR(animator->State().time, 1.5, 1e-3);  // goes on past 1
    EXPECT_NEAR(animator->State().length, 0.1, 1e-3);
    EXPECT_NEAR(ArmTurn(), 0, 0.1);
    EXPECT_EQ(Said(), "");
    animator->Play("Swing");  // from its start again
    World::Frame();
    EXPECT_EQ(animator->State().time, 0);
    Time::scale = 0;
    World::Run(0.2);
    EXPECT_EQ(animator->State().time, 0);
    animator->realTime = true;
    World::Run(0.04);
    EXPECT_GT(animator->State().time, 0.1f);
}

TEST_F(AnimatorTest, AnEventMayRestartIt) {
    animator->SetController(Controller(R"({"states": {"Idle": {}, "Reset": {"to": {"Idle": "end"}}}, "any": {"Idle": {"after": 9}}})"));
    World::Frame();
    animator->Play("Reset");
    World::Run(0.06);
    EXPECT_EQ(State(), "Idle");
}

TEST_F(AnimatorTest, BlendsPosesAndLayers) {
    animator->SetController(Controller(R"({
        "parameters": {"Up": false},
        "states": {"Idle": {"to": {"Raised": {"if": "Up", "blend": 0.2}}}, "Raised": {}},
        "layers": [{"name": "Arms", "weight": 0, "states": {"Raised": {}}}]
    })"));
    World::Frame();
    animator->SetBool("Up", true);
    World::Run(0.12);
    EXPECT_TRUE(animator->IsBlending());
    EXPECT_NEAR(ArmTurn(), 45, 1);
    EXPECT_NEAR(arm->LocalScale().x, 1.5, 0.01);
    World::Run(0.2);
    EXPECT_NEAR(ArmTurn(), 90, 0.1);
    EXPECT_EQ(arm->LocalPosition(), glm::vec3(1, 0, 0));  // no clip moves it
    animator->SetBool("Up", false);
    animator->Play("Idle");
    animator->SetLayerWeight(1, 0.5f);
    World::Run(0.04);
    EXPECT_NEAR(ArmTurn(), 45, 0.1);
}

TEST_F(AnimatorTest, MakesStatesFromPatternsAndShowsOtherClipsWithoutLeavingThem) {
    animator->SetController(Controller(R"({
        "parameters": {"Angry": false},
        "patterns": {"Move": {"from": ["Idle"], "clip": "Swing", "to": {"Idle": "end"}, "behaviours": {"Speaker": {"word": "m"}}}},
        "states": {
            "Idle": {"shows": {"Raised": "Angry"}},
            "Slow": {"use": "Move", "lasts": 0.5, "behaviours": {"Speaker": null}}
        }
    })"));
    animator->SetBool("Angry", true);
    World::Run(0.2);
    EXPECT_EQ(State(), "Idle");
    EXPECT_NEAR(ArmTurn(), 90, 0.1);
    animator->SetTrigger("Slow");
    World::Run(0.48);
    EXPECT_EQ(State(), "Slow");
    World::Run(0.06);
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(Said(), "step1 ");
}

TEST_F(AnimatorTest, NullTakesAwayWhatAPatternBringsInAnotherAnimator) {
    Content::SetFolder(Files::DataFolder() + "/content");
    Files::Write(Content::Folder() + "/animators/Talker.json", R"({
        "patterns": {"Talk": {"behaviours": {"Speaker": {"word": "pattern"}}}},
        "states": {"Idle": {"use": "Talk", "behaviours": {"Speaker": {"word": "own"}}}}
    })");
    animator->SetController(Controller(R"({"use": "Talker", "states": {"Idle": {"behaviours": {"Speaker": null}}}})"));
    World::Frame();
    EXPECT_EQ(Said(), "");
}

TEST(Clip, SwitchesPartsAtTheirKeysAndNotBetween) {
    Clip clip;
    FromJson(R"({"parts": {"lamp": {"active": [[0, false], [1, true], [2, false]]}}})", clip);
    for (const auto& [seconds, isOn] : {std::pair(0.9f, 0), {1.f, 1}, {1.9f, 1}, {2.f, 0}})
        EXPECT_EQ(clip.parts[0].track.At(seconds).x, isOn);
}

TEST_F(AnimatorTest, EachHasItsOwnBehaviours) {
    const auto controller = Controller(
        R"({"parameters": {"Count": 0}, "states": {"Idle": {"behaviours": {"Speaker": [{"word": "once"}, {"word": "counts"}]}}, "Swing": {}}})");
    animator->SetController(controller);
    Ref<Animator> other = Object::Create("other")->AddComponent<Animator>();
    other->SetController(controller);
    World::Frame();
    EXPECT_EQ(Said(), "once+Idle counts+Idle once+Idle counts+Idle ");
    animator->Play("Swing");
    World::Frame();
    animator->Play("Idle");
    World::Frame();
    EXPECT_EQ(animator->GetInteger("Count"), 2);
    EXPECT_EQ(other->GetInteger("Count"), 1);
    EXPECT_EQ(Said(), "counts-Idle counts= counts+Idle counts= ");  // "once" has left
}

TEST_F(AnimatorTest, StartsAfreshWhenSwitchedOnUnlessTold) {
    animator->SetController(Controller(R"({"parameters": {"Speed": 0.5}, "states": {"Idle": {}, "Swing": {}}})"));
    for (const bool keeps : {false, true}) {
        animator->keepsState = keeps;
        animator->Play("Swing");
        animator->SetFloat("Speed", 3);
        World::Run(0.1);
        unit->SetActive(false);
        World::Frame();
        unit->SetActive(true);
        World::Frame();
        EXPECT_EQ(State(), keeps ? "Swing" : "Idle");
        EXPECT_EQ(animator->GetFloat("Speed"), keeps ? 3 : 0.5f);
    }
    animator->SetController(Controller(R"({"states": {"Raised": {}}})"));
    World::Frame();
    EXPECT_EQ(State(), "Raised");
    EXPECT_EQ(animator->GetFloat("Speed"), 0);
}

TEST(AnimatorController, TellsWhatIsWrong) {
    const std::pair<const char*, const char*> CASES[] = {
        {R"({"states": {"Idle": {"to": {"Run": "end"}}}})", "no state Run"},
        {R"({"states": {"Idle": {"to": {"Idle": "Speed > 1"}}}})", "no parameter Speed"},
        {R"({"states": {"Idle": {"behaviours": {"Nobody": {}}}}})", "no state behaviour Nobody"},
        {R"({})", "needs a state"},
        {R"({"states": {"Idle": {}}, "layers": [{"name": "Arms"}]})", "Arms needs a state"},
    };
    for (const auto& [json, message] : CASES) {
        AnimatorController controller;
        try {
            FromJson(json, controller);
            ADD_FAILURE() << json;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
        }
    }
}

TEST(ClipPlayer, PlaysForwardsBackwardsAndFreezes) {
    ExpectLog("has no clip Missing");
    Ref<Object> door = Object::Create("door");
    door->SetLocalPosition({1, 0, 0});
    door->AddComponent<Hearer>();
    Ref<ClipPlayer> player = door->AddComponent<ClipPlayer>();
    player->clips.push_back(std::make_shared<ClipSet>());
    FromValue(Value::Parse(R"({
        "Open": {"parts": {"self": {"position": [[0, [0, 0, 0]], [0.2, [0, 2, 0], "Linear"]]}}, "events": [[0, "Step", 0], [0.2, "Step", 2]]},
        "Turn": {"loop": true, "length": 0.1, "parts": {"self": {"rotation": {"spin": [0, 90, 0]}}}, "events": [[0.05, "Step", 5]]}
    })"),
              *player->clips[0]);
    Said();
    EXPECT_TRUE(player->Play("Open"));
    World::Run(0.1);
    EXPECT_NEAR(glm::distance(door->LocalPosition(), glm::vec3(1, 1, 0)), 0, 1e-4);
    EXPECT_TRUE(player->IsPlaying("Open"));
    World::Run(0.1);
    EXPECT_EQ(door->LocalPosition(), glm::vec3(1, 2, 0));
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(Said(), "step0 step2 ");
    player->PlayBackwards("Open");
    World::Run(0.3);
    EXPECT_EQ(door->LocalPosition(), glm::vec3(1, 0, 0));
    player->Freeze("Open", 0.05f);
    World::Run(0.1);
    EXPECT_NEAR(door->LocalPosition().y, 0.5f, 1e-4);
    Said();
    player->Play("Turn");
    World::Run(0.3);
    EXPECT_EQ(Said(), "step5 step5 step5 ");
    EXPECT_NEAR(door->LocalPosition().y, 0.5f, 1e-4);
    EXPECT_NEAR(door->LocalEulerAngles().y, 27, 0.01);  // a spin doesn't jump back with each loop
    EXPECT_FALSE(player->Play("Missing"));
    EXPECT_TRUE(player->IsPlaying("Turn"));
    EXPECT_EQ(player->Length("Open"), 0.2f);
}

}  // namespace
