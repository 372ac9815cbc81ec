/*
 * Checks path finding and the agents that walk by it on one small map built from box colliders.
 * The fixture names the layers, places ground and wall below one object and puts the surface on
 * that object. The tests then ask Navigation directly for points and paths, or let an Agent walk
 * while the world runs and look at where it stands. Several of them change the map or the agent on
 * the way and expect the rest to follow without a new order.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"

using namespace engine;

namespace {

// 20 by 20 metres with a wall across the middle that leaves a gap at the far right.
struct NavigationTest : testing::Test {
    Ref<Object> map = Object::Create("map");
    Ref<NavigationSurface> surface;

    NavigationTest() {
        Layers::Name(17, "Ground");
        Layers::Name(14, "Prop");
        // The top of the ground lies at height 0. The wall reaches from x -10 to 6, so the gap is
        // the 4 metres from 6 to 10.
        Box({0, -0.5f, 0}, {20, 1, 20}, 17);
        Box({-2, 1, 0}, {16, 2, 1}, 14);
        surface = map->AddComponent<NavigationSurface>();
        // The layers are given by name, so they have to be named before the surface looks for
        // them.
        surface->ground = {"Ground"};
        surface->walls = {"Prop"};
    }
    // Boxes become children of the map, which carries the surface.
    Ref<Object> Box(const glm::vec3& at, const glm::vec3& size, int layer) {
        Ref<Object> box = Object::Create("box", map);
        box->SetPosition(at);
        box->layer = layer;
        box->AddComponent<BoxCollider>()->SetSize(size);
        return box;
    }
    Ref<Agent> Walker(const glm::vec3& at) {
        Ref<Object> object = Object::Create("agent");
        object->SetPosition(at);
        return object->AddComponent<Agent>();
    }
};

TEST_F(NavigationTest, FindsTheNearestPlaceWithinARadius) {
    const auto near = Navigation::NearestPoint({3, 0.3f, 5}, 0.5f);
    ASSERT_TRUE(near);
    EXPECT_NEAR(glm::distance(*near, glm::vec3(3, 0, 5)), 0, 0.02);
    // The ground is 3 metres below, farther than the radius of 2.
    EXPECT_FALSE(Navigation::NearestPoint({3, 3, 5}, 2));
    // The ground ends at x 10, about 20 metres away: within 50 but not within 10.
    EXPECT_TRUE(Navigation::NearestPoint({30, 0, 5}, 50));
    EXPECT_FALSE(Navigation::NearestPoint({30, 0, 5}, 10));
    EXPECT_FALSE(Navigation::NearestPoint({-2, 0, 0}, 0.5f));  // inside the wall
    EXPECT_FALSE(Navigation::NearestPoint({-2, 2, 0}, 0.5f));  // and on top of it
}

TEST_F(NavigationTest, PathsAreCompletePartialOrInvalid) {
    const NavPath round = Navigation::FindPath({-8, 0, -5}, {-8, 0, 5});
    EXPECT_EQ(round.status, NavPath::Status::Complete);
    // Around the bare end of the wall it is about 14.7 + 1 + 14.7 = 30.4 metres, while the
    // straight line through it would be 10.
    EXPECT_GT(round.Length(), 28);
    EXPECT_LT(round.Length(), 33);
    EXPECT_NEAR(glm::distance(round.corners.back(), glm::vec3(-8, 0, 5)), 0, 0.05);

    // The island begins at x 17, 7 metres beyond the edge of the ground. The path therefore ends
    // near that edge, at the place closest to the target.
    Ref<Object> island = Box({20, -0.5f, 0}, {6, 1, 6}, 17);
    // The island was added after the map was set up, and the surface has to take it in before the
    // paths are asked for.
    surface->Rebuild();
    const NavPath partial = Navigation::FindPath({-8, 0, -5}, {20, 0, 0});
    EXPECT_EQ(partial.status, NavPath::Status::Partial);
    EXPECT_NEAR(partial.corners.back().x, 9.5f, 0.5f);
    // 20 metres above the island there is no ground to aim at, so there isn't even a partial path.
    EXPECT_EQ(Navigation::FindPath({-8, 0, -5}, {20, 20, 0}).status, NavPath::Status::Invalid);
}

TEST_F(NavigationTest, AgentsReachATargetThatKeepsMovingBehindAWall) {
    Ref<Agent> agent = Walker({-8, 0, -5});
    glm::vec3 target(-8, 0, 5);
    // The target swings between x -8 and -4 and is set anew at each check. Planning again so often
    // must not keep the agent from getting ahead.
    const bool met = World::RunUntil(
        [&] {
            target.x = -6 + 2 * std::sin(static_cast<float>(Time::now) * 3);
            EXPECT_TRUE(agent->SetDestination(target));
            return glm::distance(agent->object->Position(), target) < 0.5f;
        },
        14);
    EXPECT_TRUE(met) << agent->object->Position().x << " " << agent->object->Position().z;
    EXPECT_NEAR(agent->object->Position().y, 0, 0.05);
}

TEST_F(NavigationTest, ASwitchedObstacleClosesTheWayAndOpensItAgain) {
    Ref<Object> door = Object::Create("door");
    door->SetPosition({8, 0.5f, 0});
    // Switched off before it gets its obstacle, so that the first path still finds the gap open.
    door->SetActive(false);
    // Reaches from x 5.75 to 10.25 and so covers the whole gap.
    door->AddComponent<NavigationObstacle>()->size = {4.5f, 1, 0.5f};
    Ref<Agent> agent = Walker({-8, 0, -5});
    agent->SetDestination({-8, 0, 5});
    EXPECT_TRUE(agent->Path().Complete());
    door->SetActive(true);
    // Closed at once, before a frame has run.
    EXPECT_FALSE(Navigation::FindPath({-8, 0, -5}, {-8, 0, 5}).Complete());
    World::Run(8);
    EXPECT_LT(agent->object->Position().z, 0);
    // The agent has planned again by itself, as its destination was set only once, before the door
    // closed. It keeps that destination and goes on when the door opens.
    EXPECT_EQ(agent->Path().status, NavPath::Status::Partial);
    door->SetActive(false);
    World::Run(12);
    EXPECT_NEAR(glm::distance(agent->object->Position(), glm::vec3(-8, 0, 5)), 0, 0.1);
    EXPECT_TRUE(agent->Arrived());
}

TEST_F(NavigationTest, AgentsObeyTheirSettings) {
    Ref<Agent> agent = Walker({0, 0, -8});
    agent->baseOffset = 0.5f;
    agent->speed = 2;
    agent->stoppingDistance = 1;
    EXPECT_TRUE(agent->SetDestination({6, 0, -8}));
    World::Run(1);
    EXPECT_NEAR(glm::length(agent->velocity), 2, 0.01);
    EXPECT_NEAR(agent->object->Position().x, 2, 0.15);
    EXPECT_NEAR(agent->object->Position().y, 0.5f, 0.05);
    // Walking along x is a turn of 90 degrees, as an agent without any turn looks along z.
    EXPECT_NEAR(agent->object->EulerAngles().y, 90, 1);
    agent->stopped = true;
    World::Run(0.5);
    EXPECT_EQ(agent->velocity, glm::vec3(0));
    // Being stopped only pauses the walk: the destination stays, and the agent goes on to it below
    // without being sent again.
    EXPECT_TRUE(agent->HasDestination());
    agent->stopped = false;
    World::Run(4);
    // Stops 1 metre before the 6 it was sent to, as stoppingDistance asks.
    EXPECT_NEAR(agent->object->Position().x, 5, 0.1);
    EXPECT_TRUE(agent->Arrived());

    agent->Stop();
    agent->turns = false;
    agent->acceleration = 5;
    agent->velocity = {-3, 0, 0};  // slides on from there
    World::Run(1);
    // Slowing down from 3 by 5 each second takes 3 * 3 / (2 * 5) = 0.9 metres.
    EXPECT_NEAR(agent->object->Position().x, 5 - 0.9f, 0.1);
    // It slid the other way but kept its direction, as turns is off.
    EXPECT_NEAR(agent->object->EulerAngles().y, 90, 1);
}

TEST_F(NavigationTest, AgentsWarpAndAreHeldOff) {
    Ref<Agent> agent = Walker({0, 0, -8});
    EXPECT_TRUE(agent->OnMesh());
    EXPECT_TRUE(agent->Warp({4, 0.5f, 6}));
    EXPECT_NEAR(glm::distance(agent->object->Position(), glm::vec3(4, 0, 6)), 0, 0.02);
    EXPECT_FALSE(agent->Warp({4, 30, 6}));
    agent->SetEnabled(false);
    EXPECT_FALSE(agent->OnMesh());
    agent->object->SetPosition({5, 0.8f, 6});
    World::Run(0.1);
    // A disabled agent doesn't pull its object down to the ground; the first frame after it is
    // enabled does.
    EXPECT_EQ(agent->object->Position().y, 0.8f);
    agent->SetEnabled(true);
    World::Frame();
    EXPECT_NEAR(agent->object->Position().y, 0, 0.02);
    agent->SetEnabled(false);
    agent->object->SetPosition({40, 0, 6});
    agent->SetEnabled(true);
    EXPECT_FALSE(agent->OnMesh());
    EXPECT_FALSE(agent->SetDestination({0, 0, 6}));
    World::Frame();
    // Without ground near it the agent leaves its object where it is.
    EXPECT_EQ(agent->object->Position().x, 40);
    agent->object->SetPosition({4, 0, 6});  // put back by hand
    // It finds the ground again on this call, without a frame or a Warp between.
    EXPECT_TRUE(agent->SetDestination({0, 0, 6}));
}

TEST_F(NavigationTest, AgentsPassEachOther) {
    Ref<Agent> a = Walker({-5, 0, -5}), b = Walker({5, 0, -5});
    a->SetDestination({5, 0, -5});
    b->SetDestination({-5, 0, -5});
    // More than the 10 metres they start apart, so the first check replaces it.
    float nearest = 100;
    World::RunUntil(
        [&] {
            nearest = std::min(nearest, glm::distance(a->object->Position(), b->object->Position()));
            return a->Arrived() && b->Arrived();
        },
        5);
    // They walk towards each other on the same line, so without giving way they would meet in the
    // middle.
    EXPECT_GT(nearest, 0.8f);
    EXPECT_NEAR(a->object->Position().x, 5, 0.1);
    EXPECT_NEAR(b->object->Position().x, -5, 0.1);
}

}  // namespace
