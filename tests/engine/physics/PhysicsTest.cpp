/*
 * Checks colliders, the queries of Physics, the messages about contacts, and bodies that fall.
 * Queries are asked directly and answer for the present state, without a step of the world.
 * Contacts are found when the world runs a frame, and each Ear writes what it hears into one
 * shared text, which Said returns and empties. The order of the messages is therefore part of what
 * is tested, and a test has to call Said before the part it wants to look at alone.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

using namespace engine;

namespace {

class Ear : public Component {
public:
    // Shared by all ears, so that the messages of several objects stand in the order they came.
    static inline std::string said;
    std::function<void()> onEnter;

    void OnTriggerEnter(Collider& other) override {
        Say("+", other);
        // Called after the message is written, so whatever it sets off is written behind it.
        if (onEnter) onEnter();
    }
    void OnTriggerStay(Collider& other) override { Say("=", other); }
    void OnTriggerExit(Collider& other) override { Say("-", other); }
    void OnCollisionEnter(Collider& other) override { Say("#", other); }
    void OnCollisionExit(Collider& other) override { Say("~", other); }

private:
    // First who hears, then a sign for the kind of message, then the object of the other collider:
    // "a+b " means that a heard b enter.
    void Say(const char* what, Collider& other) { said += object->name + what + other.object->name + " "; }
};

std::string Said() { return std::exchange(Ear::said, {}); }

// Places the object after the collider was added, so the collider has to follow its object.
template <class T> Ref<T> Make(const char* name, const glm::vec3& at, bool trigger = false) {
    Ref<T> collider = Object::Create(name)->AddComponent<T>();
    collider->object->SetPosition(at);
    collider->SetTrigger(trigger);
    return collider;
}

Ref<SphereCollider> Ball(const char* name, float x, bool trigger = false) { return Make<SphereCollider>(name, {x, 0, 0}, trigger); }

std::string Names(const std::vector<Ref<Collider>>& found) {
    std::string names;
    for (const Ref<Collider>& collider : found) names += collider->object->name;
    return names;
}

TEST(Physics, ShapesTouchExactlyAtDistanceZero) {
    struct Case {
        const char* what;
        glm::vec3 at, angles;
        std::function<void(const Ref<Object>&)> shape;
        float touches;  // the largest radius of a ball at the origin that doesn't reach it
    };
    // Returns a function that keeps the size, so that each case can build its own box later.
    const auto box = [](glm::vec3 size) {
        return [size](const Ref<Object>& object) { object->AddComponent<BoxCollider>()->SetSize(size); };
    };
    const auto capsule = [](const Ref<Object>& object) { object->AddComponent<CapsuleCollider>(); };  // radius 0.5, height 2
    // The distances follow from the shapes: a ball of radius 0.5 at 3 leaves 2.5, and a box with
    // sides of 2 leaves 3 - 1 = 2. Turned by 45 degrees it points an edge at the origin, which is
    // the root of 2 from its middle. The capsule at height 0.4 still has its straight part beside
    // the origin, so its side counts there and not its round end.
    const std::vector<Case> cases{
        {"ball", {3, 0, 0}, {}, [](const Ref<Object>& object) { object->AddComponent<SphereCollider>(); }, 2.5f},
        {"box, its side", {3, 0, 0}, {}, box({2, 2, 2}), 2},
        {"box, its turned edge", {3, 0, 0}, {0, 45, 0}, box({2, 2, 2}), 3 - std::sqrt(2.f)},
        {"box, its corner", {2, 2, 2}, {}, box({2, 2, 2}), std::sqrt(3.f)},
        {"capsule, its side", {3, 0.4f, 0}, {}, capsule, 2.5f},
        {"capsule, its tip", {0, 3, 0}, {}, capsule, 2},
        {"capsule, lying", {3, 0, 0}, {0, 0, 90}, capsule, 2},
    };
    for (const Case& test : cases) {
        Ref<Object> object = Object::Create("o");
        test.shape(object);
        object->SetPosition(test.at);
        object->SetEulerAngles(test.angles);
        // The same distance is tried a thousandth below and above, so a shape that is slightly too
        // large or too small fails.
        EXPECT_TRUE(Physics::OverlapSphere({0, 0, 0}, test.touches - 0.001f).empty()) << test.what;
        EXPECT_EQ(Physics::OverlapSphere({0, 0, 0}, test.touches + 0.001f).size(), 1u) << test.what;
        // A thin upright capsule and a thin box reach as far.
        EXPECT_EQ(Physics::OverlapCapsule({0, -0.001f, 0}, {0, 0.001f, 0}, test.touches + 0.001f).size(), 1u) << test.what;
        // The next case expects to find exactly one collider, so this one has to be gone from the
        // queries at once.
        Destroy(object);
    }
}

TEST(Physics, BoxesTouchBoxesAndCapsules) {
    Ref<BoxCollider> box = Make<BoxCollider>("a", {0, 0, 0});
    box->SetSize({4, 1, 1});
    // Turned like this the long side runs towards positive x and negative z. A point at 1.2 and
    // -1.2 is 1.7 from the middle and inside the half length of 2, while the same distance to the
    // other side is far outside the half width of 0.5.
    box->object->SetEulerAngles({0, 45, 0});
    // An upright box drawn around the turned one would reach about 1.77 along x and z and so touch
    // this one. The turned shape itself has to be tested.
    EXPECT_FALSE(Physics::OverlapBox({1.5f, 0, 1.5f}, glm::vec3(0.3f)).size());  // beside the diagonal
    EXPECT_TRUE(Physics::OverlapBox({1.2f, 0, -1.2f}, glm::vec3(0.3f)).size());
    // Both ends of this capsule are far above and below the box, so only its middle part touches.
    EXPECT_TRUE(Physics::OverlapCapsule({1.2f, -3, -1.2f}, {1.2f, 3, -1.2f}, 0.1f).size());
    EXPECT_FALSE(Physics::OverlapCapsule({1.2f, -3, 1.2f}, {1.2f, 3, 1.2f}, 0.1f).size());
}

TEST(Physics, QueriesSeeCollidersWhereTheyStandNow) {
    Time::scale = 0;
    Ref<Object> parent = Object::Create("parent");
    // b is created first, which is why the names come as "ba" below. Its object then gets a parent
    // that stands at the origin, so it stays at 5.
    Ref<SphereCollider> b = Ball("b", 5), a = Ball("a", 5, true);
    b->object->SetParent(parent);
    const auto at = [](float x) { return Names(Physics::OverlapSphere({x, 0, 0}, 0.1f)); };
    EXPECT_EQ(at(5), "ba");           // by creation, trigger volumes too
    parent->SetPosition({10, 0, 0});  // moved with its parent
    EXPECT_EQ(at(5), "a");
    EXPECT_EQ(at(15), "b");
    a->SetRadius(12);
    // From 5 a radius of 12 reaches 17. Scaled by 0.1 it is 1.2 and reaches only 6.2.
    EXPECT_EQ(at(15), "ba");
    a->object->SetLocalScale(0.1f);
    EXPECT_EQ(at(15), "b");
    b->SetEnabled(false);
    EXPECT_EQ(at(15), "");
    EXPECT_EQ(Names(Physics::Overlapping(b)), "");
    parent->SetPosition({0, 0, 0});
    EXPECT_EQ(Names(Physics::Overlapping(b)), "a");  // though it is switched off
    Destroy(a->object);
    EXPECT_EQ(at(5), "");  // at once
}

TEST(Physics, MasksAskForLayers) {
    Ball("a", 0)->object->layer = 3;
    Ball("b", 0)->object->layer = 31;
    EXPECT_EQ(Names(Physics::OverlapSphere({0, 0, 0}, 1, 1 << 3)), "a");
    // The highest layer is the sign bit of the mask, so the mask is negative here and must still
    // find its layer.
    EXPECT_EQ(Names(Physics::OverlapSphere({0, 0, 0}, 1, static_cast<int>(1u << 31))), "b");
    EXPECT_EQ(Names(Physics::OverlapSphere({0, 0, 0}, 1)), "ab");
}

TEST(Physics, RaysPassTriggerVolumesAndWhatTheyStartIn) {
    Ball("self", 0);
    Ball("volume", 2, true);
    Ref<BoxCollider> wall = Make<BoxCollider>("wall", {5, 0, 0});
    wall->object->SetEulerAngles({0, 90, 0});
    Make<CapsuleCollider>("post", {8, 0, 0});
    // The direction has length 3, yet the distance below is in metres: 4.5 to the near side of the
    // wall. The ball around the start and the trigger volume on the way are passed.
    const RayHit hit = Physics::Ray({0, 0, 0}, {3, 0, 0}, 20);
    EXPECT_EQ(hit.collider, wall);
    EXPECT_NEAR(hit.distance, 4.5f, 1e-4);
    EXPECT_NEAR(glm::distance(hit.point, glm::vec3(4.5f, 0, 0)), 0, 1e-4);
    EXPECT_NEAR(hit.normal.x, -1, 1e-4);
    const std::vector<RayHit> all = Physics::RayAll({20, 0, 0}, {-1, 0, 0}, 30);
    ASSERT_EQ(all.size(), 3u);
    // Sorted from near to far. The ball named self is found this time, since the ray starts
    // outside of it.
    EXPECT_EQ(all[0].collider->object->name + all[1].collider->object->name + all[2].collider->object->name, "postwallself");
    EXPECT_NEAR(all[0].distance, 11.5f, 1e-4);
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {1, 0, 0}, 4.4f));
    // A ray without a direction hits nothing.
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {0, 0, 0}, 10));
    EXPECT_NEAR(Physics::Ray({8, 9, 0}, {0, -1, 0}, 20).distance, 8, 1e-4);  // onto the tip
    EXPECT_TRUE(Physics::LineBlocked({0, 0, 0}, {6, 0, 0}));
}

struct Contacts : testing::Test {
    // Both have a radius of 0.5, so they touch once their middles are 1 apart or less.
    Ref<SphereCollider> a = Ball("a", 0, true), b = Ball("b", 3);
    Contacts() {
        a->object->AddComponent<Ear>();
        b->object->AddComponent<Ear>();
        b->object->AddComponent<Body>()->kinematic = true;
        // Lies exactly where a is, but neither of the two has a body, so no contact arises. Nor
        // does one with b, as a kinematic body and a collider without a body don't collide.
        Ball("fixed", 0);  // that nobody hears of
        World::Frame();
        EXPECT_EQ(Said(), "");
    }
    void Put(float x) { b->object->SetPosition({x, 0, 0}); }
};

TEST_F(Contacts, EachEnterHasOneExit) {
    Put(1.01f);
    World::Frame();
    EXPECT_EQ(Said(), "");
    Put(1);
    World::Frame();
    // Touching exactly counts as a contact, and both sides hear of it.
    EXPECT_EQ(Said(), "a+b b+a ");
    World::Frame();
    // While it lasts, each step tells both sides once.
    EXPECT_EQ(Said(), "a=b b=a ");
    Put(2);
    World::Frame();
    EXPECT_EQ(Said(), "a-b b-a ");
    World::Frame();
    EXPECT_EQ(Said(), "");
}

TEST_F(Contacts, SwitchingOffEndsThemAtOnce) {
    Put(0.5f);
    World::Frame();
    Said();
    b->object->SetActive(false);
    // Heard within SetActive, without waiting for a step.
    EXPECT_EQ(Said(), "a-b b-a ");
    b->object->SetActive(true);  // no step between
    World::Frame();
    // The contact ended when b was switched off, so this is a new enter, not a stay.
    EXPECT_EQ(Said(), "a+b b+a ");
    b->SetEnabled(false);
    EXPECT_EQ(Said(), "a-b b-a ");
    b->SetEnabled(true);
    World::Frame();
    // Throws away the new enter, so that only what Destroy causes is left.
    Said();
    Destroy(b->object);
    World::Frame();
    EXPECT_EQ(Said(), "a-b ");  // who is gone hears nothing more
    World::Frame();
    EXPECT_EQ(Said(), "");
}

TEST_F(Contacts, WhoHidesItselfWhenItHitsIsStillHeard) {
    a->GetComponent<Ear>()->onEnter = [this] { a->object->SetActive(false); };
    Put(0.5f);
    World::Frame();
    // a switches itself off while its own enter is being told. b still gets its enter, and only
    // then do both hear the exit, so the pairs stay complete.
    EXPECT_EQ(Said(), "a+b b+a a-b b-a ");
}

TEST_F(Contacts, ComeAndGoWithLayersRadiiAndPause) {
    Physics::SetLayersMeet(4, 5, false);
    a->object->layer = 4;
    b->object->layer = 5;
    Put(0.5f);
    World::Frame();
    EXPECT_EQ(Said(), "");
    b->object->layer = 6;
    World::Frame();
    EXPECT_EQ(Said(), "a+b b+a ");
    Physics::SetLayersMeet(4, 6, false);
    World::Frame();
    // Forbidding a pair of layers ends a contact that already exists, at the next step.
    EXPECT_EQ(Said(), "a-b b-a ");
    Physics::SetLayersMeet(4, 6, true);
    Time::scale = 0;
    World::Frame();
    EXPECT_EQ(Said(), "");  // no step, no contact
    Time::scale = 1;
    // Moved away before the next step, so the contact allowed again above never comes about.
    Put(3);
    World::Frame();
    EXPECT_EQ(Said(), "");
    // Nothing moves here: a radius of 3 + 0.5 is more than the distance of 3.
    a->SetRadius(3);
    World::Frame();
    EXPECT_EQ(Said(), "a+b b+a ");
}

TEST_F(Contacts, ReachTheBodyThatAColliderBelongsTo) {
    Ref<Object> unit = Object::Create("unit");
    unit->AddComponent<Ear>();
    unit->AddComponent<Body>()->kinematic = true;
    Ref<SphereCollider> weapon = Ball("weapon", 5, true), shield = Ball("shield", 5);
    weapon->object->SetParent(unit);
    shield->object->SetParent(unit);
    // Weapon and shield lie on each other and on one is a trigger, but they belong to the same
    // body.
    World::Frame();
    EXPECT_EQ(Said(), "");  // not of its own
    unit->SetPosition({-4.5f, 0, 0});
    shield->SetEnabled(false);
    World::Frame();
    // The weapon now is at 5 - 4.5 = 0.5 and touches both a and fixed. The unit hears it through
    // its body though it has no collider itself, while a is told of the collider that touched it,
    // the weapon.
    EXPECT_EQ(Said(), "a+weapon unit+a unit+fixed ");
}

TEST(Body, FliesFallsAndLands) {
    Ref<Body> bullet = Object::Create("bullet")->AddComponent<Body>();
    bullet->useGravity = false;
    bullet->velocity = {5, 0, 0};
    Ref<BoxCollider> ground = Make<BoxCollider>("ground", {0, -0.5f, 0});
    ground->SetSize({20, 1, 20});
    Ref<SphereCollider> coin = Make<SphereCollider>("coin", {1, 3, 0});
    coin->SetRadius(0.2f);
    coin->object->AddComponent<Ear>();
    Ref<Body> body = coin->object->AddComponent<Body>();
    World::Run(0.5);
    EXPECT_NEAR(bullet->object->Position().x, 2.5f, 1e-3);
    // Half of 9.81 times 0.5 squared. The tolerance leaves room for moving in steps instead of
    // smoothly.
    EXPECT_NEAR(coin->object->Position().y, 3 - 9.81f * 0.125f, 0.06);
    World::Run(2.5);
    // The top of the ground is at 0, so the coin rests at its radius.
    EXPECT_NEAR(coin->object->Position().y, 0.2f, 0.02);
    EXPECT_EQ(Said(), "coin#ground ");  // once, though it rests a little above or below
    body->kinematic = true;
    World::Frame();
    // Becoming kinematic takes the velocity away, so it is set again below after switching back.
    EXPECT_EQ(body->velocity, glm::vec3(0));
    body->kinematic = false;
    body->velocity = {0, 9, 0};
    World::Run(0.2);
    EXPECT_GT(coin->object->Position().y, 1);
    EXPECT_EQ(Said(), "coin~ground ");
}

TEST(Body, RestsOnTheSideThatAColliderIsTurnedTo) {
    Make<BoxCollider>("ground", {0, -0.5f, 0})->SetSize({20, 1, 20});
    Ref<Body> body = Object::Create("body")->AddComponent<Body>();
    // Without it the plank, 2 high and 0.4 wide, could tip over and rest at another height.
    body->freezeRotation = true;
    Ref<BoxCollider> plank = Object::Create("plank", body->object)->AddComponent<BoxCollider>();
    plank->SetSize({0.4f, 2, 0.4f});
    body->object->SetPosition({0, 1.5f, 0});
    World::Run(2);
    EXPECT_NEAR(body->object->Position().y, 1, 0.03);
    // Only the child is turned. The body has to take up the new shape although it has come to
    // rest, and fall from 1 to half the width of the plank, 0.2.
    plank->object->SetLocalEulerAngles({0, 0, 90});
    World::Run(2);
    EXPECT_NEAR(body->object->Position().y, 0.2f, 0.03);
}

TEST(Body, PassesThroughLayersThatItDoesNotMeet) {
    Ref<BoxCollider> ground = Make<BoxCollider>("ground", {0, -0.5f, 0});
    ground->object->layer = 7;
    Ref<SphereCollider> coin = Make<SphereCollider>("coin", {0, 1, 0});
    coin->object->layer = 8;
    coin->object->AddComponent<Body>();
    Physics::SetLayersMeet(7, 8, false);
    World::Run(1);
    // Falling freely for a second takes it from 1 to about -3.9, while the ground would have held
    // it above 0.
    EXPECT_LT(coin->object->Position().y, -2);
}

}  // namespace
