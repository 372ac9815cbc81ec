/*
 * Checks tweens by running the world for a set time and then looking at the moved value, at the
 * handle, which is true while the tween lives, and at the letters its callbacks added to said.
 * Frames are 0.02 seconds long, so the expected values can be worked out by hand where the easing
 * is linear. The later tests put tweens together in sequences, restart them, and let a callback
 * throw.
 */
#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/motion/MotionValue.h"
#include "engine/motion/Tween.h"

using namespace engine;

namespace {

class Lamp : public Component {
public:
    float glow = 0;
    glm::vec4 color{1, 0.5f, 0, 1};
    int coins = 0;
};
// Nothing uses this variable by name. Defining it is what lets Tween::Fade find the color of a
// Lamp.
const MotionValue color("color", &Lamp::color);

struct TweenTest : testing::Test {
    Ref<Object> object = Object::Create("o");
    std::string said;
    // The callback keeps the fixture and the bare pointer, so what has to outlive the tween, as a
    // string literal does.
    std::function<void()> Say(const char* what) {
        return [this, what] { said += what; };
    }
    float X() const { return object->Position().x; }
};

TEST_F(TweenTest, TakesAsLongAsARoutineWaits) {
    Tween tween = Tween::Move(object, {10, 0, 0}, 0.1f).Ease(Ease::Linear).Then(Say("end"));
    World::Run(0.06);
    // 0.06 of 0.1 seconds is 0.6 of the way to 10. One more frame makes 0.08 and the tween still
    // lives, the next makes 0.1 and ends it exactly on its target.
    EXPECT_NEAR(X(), 6, 1e-4);
    World::Frame();
    EXPECT_TRUE(tween);
    World::Frame();
    EXPECT_EQ(X(), 10);
    EXPECT_FALSE(tween);
    EXPECT_EQ(said, "end");
}

TEST_F(TweenTest, StandsStillWithTheGameUnlessOnRealTime) {
    Tween::Move(object, {10, 0, 0}, 0.1f);
    Ref<Object> other = Object::Create("other");
    Tween::Move(other, {10, 0, 0}, 0.1f).RealTime();
    Time::scale = 0;
    World::Run(1);
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(other->Position().x, 10);
    Time::scale = 2;
    // At double speed 0.08 seconds count as 0.16, more than the 0.1 that the tween still has to
    // go.
    World::Run(0.08);
    EXPECT_EQ(X(), 10);
}

TEST_F(TweenTest, GoesOnWhileSwitchedOffAndEndsSilentlyWithItsTarget) {
    Tween::Move(object, {10, 0, 0}, 0.1f).Then(Say("moved"));
    object->SetActive(false);
    World::Run(0.2);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(said, "moved");

    Tween tween = Tween::Move(object, {0, 0, 0}, 0.1f).Then(Say("never"));
    World::Frame();
    Destroy(object);
    // The handle turns false at once, without a frame between, and the end callback is not called.
    EXPECT_FALSE(tween);
    World::Run(0.2);
    EXPECT_EQ(said, "moved");

    Ref<Object> icon = Object::Create("icon"), panel = Object::Create("panel");
    // The icon itself lives on. The tween ends because of the panel, which it doesn't move.
    Tween::Move(icon, {1, 0, 0}, 0.1f).EndWith(panel).Then(Say("never"));
    Destroy(panel);
    World::Run(0.2);
    EXPECT_EQ(said, "moved");
}

TEST_F(TweenTest, WithoutTimeEndsAtOnce) {
    // The second tween is started from within the end callback of the first, and a negative time
    // counts like none. One frame has to be enough for both.
    Tween::Move(object, {1, 0, 0}, 0).Then([this] { Tween::Move(object, {2, 0, 0}, -1).Then(Say("both")); });
    World::Frame();
    EXPECT_EQ(X(), 2);
    EXPECT_EQ(said, "both");
    Tween::Value<float>(nullptr, 0, 1, 0, [](float) {}).Loop(-1);  // must not hang
    World::Frame();
}

TEST_F(TweenTest, MovesAnyValue) {
    Ref<Lamp> lamp = object->AddComponent<Lamp>();
    Tween::Value(lamp, &Lamp::glow, 1, 0.1f).Ease(Ease::Linear);
    Tween::Value(lamp, &Lamp::coins, 7, 0.1f).Ease(Ease::Linear);
    Tween::Fade(object, 0, 0.1f);
    World::Run(0.06);
    EXPECT_NEAR(lamp->glow, 0.6f, 1e-5);
    // 0.6 of 7 is 4.2, and a whole number gets 4.
    EXPECT_EQ(lamp->coins, 4);
    World::Run(0.1);
    EXPECT_EQ(lamp->coins, 7);
    // Fade changes only the alpha and leaves the other three as they were.
    EXPECT_EQ(lamp->color, glm::vec4(1, 0.5f, 0, 0));
}

TEST_F(TweenTest, TurnsTheShortestWayAndSpinsByBareAngles) {
    object->SetLocalEulerAngles({0, 350, 0});
    Tween::TurnLocal(object, {0, 10, 0}, 0.2f).Ease(Ease::Linear);
    World::Run(0.1);
    // From 350 to 10 the short way is 20 degrees up through 360, so half the time ends at 0. The
    // remainder makes 359.9 count as -0.1, which is as near as 0.1.
    EXPECT_NEAR(std::remainder(object->LocalEulerAngles().y, 360.f), 0, 0.1);
    World::Run(0.2);
    EXPECT_NEAR(object->LocalEulerAngles().y, 10, 0.1);

    object->SetLocalEulerAngles({0, 0, 0});
    float turned = 0, last = 0;
    // Two full turns end at the angle where they began, so the way is summed up frame by frame.
    // That works as long as a single frame turns by less than 180 degrees; here it is about 14 on
    // average.
    for (const Tween spin = Tween::SpinLocal(object, {0, 0, -720}, 1); spin;) {
        World::Frame();
        turned += std::remainder(object->LocalEulerAngles().z - last, 360.f);
        last = object->LocalEulerAngles().z;
    }
    EXPECT_NEAR(turned, -720, 1);
}

TEST_F(TweenTest, ShakesAndPunchesEndWhereTheyBegan) {
    object->SetLocalPosition({1, 2, 3});
    object->SetLocalScale(2);
    Tween shake = Tween::ShakePosition(object, 0.5f, 1);
    Tween punch = Tween::PunchScale(object, glm::vec3(0.2f), 0.4f);
    for (int time = 0; time < 2; ++time) {
        float far = 0, largest = 0;
        // Only the shake is waited for. The punch has to be over by then too, as the scale is
        // compared exactly below.
        while (shake) {
            World::Frame();
            far = std::max(far, glm::distance(object->Position(), glm::vec3(1, 2, 3)));
            largest = std::max(largest, object->LocalScale().x);
        }
        EXPECT_GT(far, 0.3);
        EXPECT_LT(far, 1.8);
        EXPECT_GT(largest, 2.1);
        EXPECT_EQ(object->LocalPosition(), glm::vec3(1, 2, 3));
        EXPECT_EQ(object->LocalScale(), glm::vec3(2));
        shake.Restart();  // kept for reuse
        punch.Restart();
    }
}

TEST_F(TweenTest, LoopsThereAndBack) {
    // The count is that of single passes: there, back and there again. So 0.08 seconds give 0.8,
    // 0.16 give 0.4 on the way back, and the end is at 1.
    Tween::Move(object, {1, 0, 0}, 0.1f).Loop(3, true).Ease(Ease::Linear);
    World::Run(0.08);
    EXPECT_NEAR(X(), 0.8, 1e-4);
    World::Run(0.08);
    EXPECT_NEAR(X(), 0.4, 1e-4);
    World::Run(0.2);
    EXPECT_EQ(X(), 1);
}

TEST_F(TweenTest, IsFinishedByItsHandleAndKilledWithAllOnItsTarget) {
    Ref<Lamp> lamp = object->AddComponent<Lamp>();
    Tween glow = Tween::Value(lamp, &Lamp::glow, 1, 0.1f).Then(Say("glows"));
    // Sets the end value and calls the callback right here, without a frame.
    glow.Finish();
    EXPECT_FALSE(glow);
    EXPECT_EQ(lamp->glow, 1);
    EXPECT_EQ(said, "glows");
    Tween::Move(object, {5, 0, 0}, 0.1f).Then(Say("never"));
    Tween::Value(lamp, &Lamp::glow, 0, 0.1f).Then(Say("never"));
    // Unlike Finish, this leaves the values where they are and calls nothing back.
    Tween::KillAll(object);  // its components count
    World::Run(0.2);
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(lamp->glow, 1);
    EXPECT_EQ(said, "glows");
}

TEST_F(TweenTest, SequencesKeepTheirOrder) {
    // On the time line a is at 0, e at 0.02, c at 0.06 and b at 0.1. The interval lasts until 0.2,
    // where d is called and the second move starts, and f follows at 0.3. Join starts together
    // with the tween appended before it, and CallAt counts from the start of the sequence wherever
    // it stands in the chain.
    Tween sequence = Sequence(object)
                         .Call(Say("a"))
                         .Append(Tween::Move(object, {1, 0, 0}, 0.1f).Then(Say("b")))
                         .Join(Tween::Scale(object, 2, 0.06f).Then(Say("c")))
                         .Interval(0.1f)
                         .Call(Say("d"))
                         .Append(Tween::Move(object, {2, 0, 0}, 0.1f))
                         .CallAt(0.02f, Say("e"))
                         .Then(Say("f"));
    World::Run(0.14);
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(said, "aecb");
    World::Run(0.2);
    EXPECT_EQ(said, "aecbdf");
    EXPECT_EQ(X(), 2);

    said.clear();
    sequence.Restart();
    // Already back at the start before a frame has run.
    EXPECT_EQ(X(), 0);
    World::Run(0.4);
    EXPECT_EQ(said, "aecbdf");
    EXPECT_EQ(X(), 2);
}

TEST_F(TweenTest, SequencesLoopFromTheirStart) {
    Sequence(object)
        .Append(Tween::MoveLocal(object, {1, 0, 0}, 0.1f).Ease(Ease::Linear))
        .Append(Tween::MoveLocal(object, {3, 0, 0}, 0.1f).Ease(Ease::Linear))
        .Call(Say("x"))
        .Loop(2);
    World::Run(0.26);
    EXPECT_EQ(said, "x");
    // A round takes 0.2 seconds, so 0.26 is 0.06 into the second one. It starts from 0 again and
    // not from the 3 where the first ended, which gives 0.6.
    EXPECT_NEAR(X(), 0.6, 1e-3);
    World::Run(0.2);
    EXPECT_EQ(said, "xx");
    EXPECT_EQ(X(), 3);
}

TEST_F(TweenTest, AThrowingCallbackEndsOnlyItself) {
    ExpectLog("o: broken");
    // Both callbacks belong to the same tween and are called in the order they were added; the
    // second is still called after the first has thrown.
    Tween::Move(object, {1, 0, 0}, 0.04f).Then([] { throw std::runtime_error("broken"); }).Then(Say("after"));
    Tween::Scale(object, 2, 0.1f).Then(Say(" others"));
    Log::quietest = Log::Kind::Error;
    World::Run(0.2);
    EXPECT_EQ(said, "after others");
}

}  // namespace
