#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Part.h"
#include "game/run/camera/CameraController.h"
#include "game/run/maps/OnMap.h"
#include "game/run/rooms/Room.h"

using namespace game;

namespace {

class BattleCamera : public OnMap {
protected:
    static CameraController& Eye() { return *CameraController::instance; }
};

TEST_F(BattleCamera, ShowsWhoCanShootTheHeroOnEveryScreen) {
    constexpr float SHOT = 6;  // metres
    Begin("Meadow_1");
    for (const int height : {810, 960, 1200}) {
        Screen::Resize(540, height);
        World::Run(0.1);
        for (float degrees = 0; degrees < 360; degrees += 15) {
            const glm::vec3 seen =
                Camera::Main()->WorldToScreen(Leader().object->Position() + RotationOf({0, degrees, 0}) * glm::vec3(0, 0, SHOT));
            EXPECT_TRUE(seen.x > 0 && seen.x < Screen::WIDTH && seen.y > 0 && seen.y < Screen::Height()) << height << ", " << degrees;
        }
    }
}

TEST_F(BattleCamera, AStrongerShakeWinsAndAllEndOnTheStand) {
    Begin("Meadow_1");
    Eye().Shake(0.3f, 0.5f);
    Eye().Shake(5, 0.2f);
    World::Run(0.4);
    EXPECT_FALSE(Eye().shaking);

    Eye().Shake(5, 0.5f);
    World::Run(0.1);
    Eye().LongShake(0.5f, 0.1f);
    Eye().Shake(5, 1);
    Eye().LongShake(5, 1);
    World::Run(0.14);
    EXPECT_NE(Eye().object->LocalPosition(), glm::vec3(0));
    World::Run(0.5);
    EXPECT_FALSE(Eye().shaking);
    EXPECT_EQ(Eye().object->LocalPosition(), glm::vec3(0));
    EXPECT_EQ(Eye().object->LocalEulerAngles(), glm::vec3(0));
}

TEST_F(BattleCamera, ZoomsOutAndExactlyBack) {
    Begin("Meadow_1");
    Eye().SetZoomOutEffect(/*isZoomOut=*/true, 0.2f);
    World::Run(1);
    EXPECT_NEAR(Eye().cameraStand->Position().y - Leader().object->Position().y, Eye().offset.y * 1.3f, 0.5f);
    Eye().SetZoomOutEffect(/*isZoomOut=*/false, 0.2f);
    World::Run(1);
    EXPECT_EQ(Eye().offsetFloat, 1);
}

TEST_F(BattleCamera, ATreeFadesWhileItHidesTheHero) {
    Begin("Meadow_4");
    Find<Room>("room2")->triggerLocked = true;
    const Ref<Part> crown = Find<Part>("Oak1");
    GoTo(At("Oak1", -0.5f, 2), 1.1);
    EXPECT_FLOAT_EQ(crown->SharedMaterial()->colour.a, 0.3f);
    GoTo(At("Oak1", 0, -3), 1.1);
    EXPECT_FLOAT_EQ(crown->SharedMaterial()->colour.a, 1);
}

}  // namespace
