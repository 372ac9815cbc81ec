/*
 * Checks a behaviour tree by the text its tasks leave behind. Set loads a script given as JSON,
 * Tick drives the tree by hand and puts a space after each tick, and Mind offers tasks that append
 * to said. So an expected text such as "w . " shows which tasks ran in which tick.
 */
#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/motion/BehaviourTree.h"

using namespace engine;

namespace {

class Mind : public Component, public TaskSource {
public:
    bool angry = false, near = false;
    std::string said;
    Ref<BehaviourTree> tree;

    void DescribeTasks(TreeTasks& t) override {
        t("angry", &Mind::angry);
        t("Near", &Mind::Near);
        t("Say", &Mind::Say);
        // The same name again with another parameter list: Say('b', 2) has two arguments, so it
        // gets here and leaves "b2".
        t("Say", &Mind::SayTwo);
        t("Walk", &Mind::Walk);
        t("Never", &Mind::Never);
        t("Restart", &Mind::Restart);
    }
    bool Near() const { return near; }
    void Say(const std::string& what) {
        said += what;
        BehaviourTree::Task().Succeed();
    }
    void SayTwo(const std::string& what, int number) { Say(what + std::to_string(number)); }
    void Walk(int steps) {
        TreeTask& task = BehaviourTree::Task();
        // The count lives in the running task and not in Mind, so the two Walks of a parallel
        // count apart. It has to be zeroed when the task starts, or a second run would go on from
        // the old count.
        int& gone = task.Storage<int>();
        if (task.starting) gone = 0;
        said += task.starting ? "w" : ".";
        if (++gone >= steps) task.Succeed();
    }
    void Never() { said += "n"; }
    void Restart() { tree->Reset(); }
};

struct BehaviourTreeTest : testing::Test {
    Ref<Mind> mind = Object::Create("unit")->AddComponent<Mind>();
    Ref<BehaviourTree> tree = mind->object->AddComponent<BehaviourTree>();

    void Set(const char* json) {
        auto script = std::make_shared<TreeScript>();
        FromJson(json, *script);
        mind->tree = tree;
        tree->SetScript(script);
        mind->said.clear();
    }
    std::string Tick(int times) {
        for (int i = 0; i < times; ++i) {
            tree->Tick();
            mind->said += " ";
        }
        return std::exchange(mind->said, {});
    }
};

TEST_F(BehaviourTreeTest, FollowsItsBranches) {
    ExpectLog("has no task Missing");
    struct Case {
        const char* json;
        int ticks;
        const char* said;
    };
    // In the second case tick 1 says a and starts Walk(3), tick 2 walks on, and tick 3 ends the
    // walk and goes straight on to b2. In the parallel of two walks, Say is not run again while
    // the others still walk.
    const Case CASES[] = {
        {R"json(["Say('a'"])json", 0, ""},
        {R"json(["Say('a')", "Walk(3)", "Say('b', 2)"])json", 4, "aw . .b2 aw "},  // a finished one starts again
        {R"json({"selector": [["angry", "Say('x')"], ["!Near", "Say('far')"]]})json", 1, "far "},
        {R"json({"selector": ["angry", "Near"]})json", 1, " "},
        {R"json({"parallel": ["Walk(3)", "Say('a')", "Walk(2)"]})json", 4, "waw .. . waw "},
        {R"json({"parallel": ["Never", "Fail"]})json", 2, "n n "},
        {R"json([{"repeat": "Say('r')", "times": 3}, "Say('e')"])json", 4, "r r re r "},
        {R"json({"repeat": ["Say('r')", "angry"]})json", 2, "r r "},
        {R"json([{"invert": ["Walk(2)", "Fail"]}, "Say('i')"])json", 2, "w .i "},
        {R"json(["Missing(1)", "Say('no')"])json", 1, " "},
        {R"json(["Say('a')", "Restart", "Say('no')"])json", 2, "a a "},
    };
    Log::quietest = Log::Kind::Assert;
    for (const Case& test : CASES) {
        // No ticks marks a script that has to be refused while it is loaded.
        if (test.ticks == 0) {
            EXPECT_THROW(Set(test.json), std::runtime_error);
            continue;
        }
        Set(test.json);
        EXPECT_EQ(Tick(test.ticks), test.said) << test.json;
    }
}

TEST_F(BehaviourTreeTest, IsTickedResetAndSwitchedByHand) {
    Set(R"json(["Walk(5)", "Say('b')"])json");
    World::Run(0.1);
    // The world has run for several frames, yet no task was called: only Tick moves this tree.
    EXPECT_EQ(Tick(0), "");
    EXPECT_EQ(Tick(2), "w . ");
    tree->SetEnabled(false);
    EXPECT_EQ(Tick(1), " ");
    tree->SetEnabled(true);
    EXPECT_EQ(Tick(1), ". ");  // goes on
    tree->Reset();
    EXPECT_EQ(Tick(1), "w ");
    tree->Succeed();
    EXPECT_EQ(tree->Status(), TreeTask::Status::Succeeded);
    EXPECT_EQ(Tick(1), "w ");
    mind->Say("outside");  // a task called by others
    EXPECT_EQ(tree->Status(), TreeTask::Status::Running);
}

TEST_F(BehaviourTreeTest, WaitsForGameTime) {
    Set(R"json(["Wait(0.1)", "Say('now')"])json");
    int frames = 0;
    for (; mind->said.empty() && frames < 100; ++frames) {
        tree->Tick();
        World::Frame();
    }
    // A frame lasts 0.02 seconds, so the ticks come at 0, 0.02 and so on, and the sixth, at 0.1,
    // is the first to get past the wait.
    EXPECT_EQ(frames, 6);
}

}  // namespace
