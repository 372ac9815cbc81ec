/*
 * Plays a small scene from its data files to the end, to show that scenes, behaviour trees,
 * navigation, animation, triggers and routines work together. Each frame the guard ticks its tree,
 * whose tasks are bound by name to its methods, and passes the agent's speed to the animator. The
 * test moves the thief until the guard has caught it, then changes scenes to see what outlives the
 * old one.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"

using namespace engine;

namespace {

// Follows the thief around the wall and grabs it.
class Guard : public Component, public TaskSource {
public:
    Ref<BehaviourTree> tree;
    Ref<Agent> agent;
    Ref<Animator> animator;
    Ref<Object> thief;
    bool caught = false;

    void OnStart() override {
        tree = GetComponent<BehaviourTree>();
        agent = GetComponent<Agent>();
        animator = GetComponent<Animator>();
        thief = Object::FindAnywhere("thief");
    }
    void OnUpdate() override {
        if (caught) return;
        tree->Tick();
        animator->SetFloat("WalkSpeed", glm::length(agent->velocity));
    }
    void DescribeTasks(TreeTasks& t) override {
        t("ThiefIsNear", &Guard::ThiefIsNear);
        t("Grab", &Guard::Grab);
        t("Follow", &Guard::Follow);
    }
    void Describe(Fields& f) override {
        Component::Describe(f);
        CALLS(Catch);
    }
    bool ThiefIsNear() const { return glm::distance(object->Position(), thief->Position()) < 1; }
    void Grab() {
        TreeTask& task = BehaviourTree::Task();
        // The tree is ticked in every frame, so the trigger is set only while the task is
        // starting; otherwise it would be set again and again during the grab.
        if (task.starting) animator->SetTrigger("Grab");
        agent->stopped = true;
    }
    void Follow() {
        agent->SetDestination(thief->Position());
        // Succeeds at once instead of on arrival, so the destination can be set anew as the thief
        // moves.
        BehaviourTree::Task().Succeed();
    }
    // Listed under CALLS, so it is reached by its name. Once it has run, OnUpdate returns early
    // and the tree is ticked no more.
    void Catch() { caught = true; }
};
REGISTER(Guard);

class Alarm : public Component {
public:
    std::vector<std::string> heard;
    void OnTriggerEnter(Collider& other) override { heard.push_back(other.object->name); }
};
REGISTER(Alarm);

class Clock : public Component {
public:
    int seconds = 0;
    Routine Count() {
        while (true) {
            co_await Seconds(1);
            ++seconds;
        }
    }
};

TEST(SampleScene, ShowsTheWholeChain) {
    Content::SetFolder(Content::BuiltFolder() + "/../tests/engine/sample");
    Layers::Name(17, "Ground");
    Layers::Name(14, "Prop");
    Scene::Load("Yard");
    World::Run(0.04);
    Ref<Guard> guard = FindAny<Guard>();
    Ref<Alarm> alarm = FindAny<Alarm>();
    ASSERT_TRUE(guard);

    // Two equal clocks started together: one on an object that is kept, one on the guard, which
    // goes with its scene.
    Ref<Clock> kept = Object::Create("kept")->AddComponent<Clock>(), local = guard->object->AddComponent<Clock>();
    KeepAcrossScenes(kept->object);
    Routine keptCount = kept->StartRoutine(kept->Count()), localCount = local->StartRoutine(local->Count());

    Ref<Object> thief = Object::FindAnywhere("thief");
    bool ran = false;
    const bool caught = World::RunUntil(
        [&] {
            // The thief swings between x = -8 and x = -4, so the guard has to follow a moving
            // goal.
            thief->SetPosition({-6 + 2 * std::sin(static_cast<float>(Time::now) * 2), 0, 6});
            // Gathered frame by frame, because by the time of the catch the animator has to be in
            // Grab.
            ran = ran || guard->animator->IsIn("Run");
            return guard->caught;
        },
        20);
    EXPECT_TRUE(caught);
    EXPECT_TRUE(ran);
    EXPECT_TRUE(guard->animator->IsIn("Grab"));
    EXPECT_GT(glm::degrees(glm::angle(guard->object->FindDeep("arm")->LocalRotation())), 60);
    EXPECT_EQ(alarm->heard, std::vector<std::string>{"guard"});

    const int before = kept->seconds;
    EXPECT_EQ(local->seconds, before);
    Scene::Load("Street");
    Scene::Unload("Yard");
    World::Run(3);
    EXPECT_TRUE(Object::FindAnywhere("lamp"));
    EXPECT_FALSE(guard);
    EXPECT_TRUE(keptCount);
    EXPECT_FALSE(localCount);
    // Three seconds add exactly three ticks, whatever fraction of a second had passed before the
    // change of scenes.
    EXPECT_EQ(kept->seconds, before + 3);
}

}  // namespace
