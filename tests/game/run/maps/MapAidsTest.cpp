// What a map may use.
#include <gtest/gtest.h>

#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/drawing/renderers/Part.h"
#include "engine/physics/Collider.h"
#include "game/run/camera/CameraAids.h"
#include "game/run/maps/Lightmaps.h"
#include "game/run/maps/MapTile.h"

using namespace game;

namespace {

TEST(MapAids, TheSwitchGivesEachPartItsLightOfTheOtherSet) {
    Picture::AddSource([](const std::string& key) {
        if (!key.ends_with("-0_comp_light") && !key.ends_with("-1_comp_light")) return Picture::Sketch();
        return Picture::Sketch{{1, 1}, [] { return Pixels(1, 1); }};
    });
    const Ref<Object> map = Object::Create("map");
    const Ref<Part> part = Object::Create("part", map)->AddComponent<Part>();
    part->OwnMaterial()->picture = Picture::Named("Day_Lightmap-1_comp_light");
    const Ref<LightmapSwitch> lights = map->AddComponent<LightmapSwitch>();
    const Ref<LightmapAutoReferences> finder = map->AddComponent<LightmapAutoReferences>();
    finder->paths = {"Day", "Night"};
    finder->rendererContainer = map;
    World::Frame();
    lights->SetLightMap(0);
    EXPECT_EQ(part->SharedMaterial()->picture->key, "Night_Lightmap-1_comp_light");
    EXPECT_FALSE(part->SharedMaterial()->Texture("_ShadowMask"));
}

TEST(MapAids, ATilesWaysInBecomeWaysOut) {
    const Ref<MapTile> tile = Object::Create("tile")->AddComponent<MapTile>();
    tile->object->AddComponent<BoxCollider>();
    tile->PlaceInPoint()->SetPosition({0, 0, -4});
    tile->MakeInCanOut();
    ASSERT_EQ(tile->outPoint.size(), 1u);
    EXPECT_EQ(tile->object->Child("OutPoints/OutPoint_0")->Position(), glm::vec3(0, 0, -4));
    EXPECT_NEAR(tile->outPoint[0]->Forward().z, -1, 1e-5);
}

TEST(MapAids, APortalsCameraStandsAsThePlayersDoesToTheOtherPortal) {
    const Ref<PortalCamera> camera = Object::Create("camera")->AddComponent<PortalCamera>();
    camera->playerCamera = Object::Create("eye");
    camera->portal = Object::Create("here");
    camera->otherPortal = Object::Create("there");
    camera->playerCamera->SetPosition({1, 2, 3});
    camera->portal->SetPosition({10, 0, 0});
    camera->portal->SetEulerAngles({0, 90, 0});
    World::Frame();
    EXPECT_EQ(camera->object->Position(), glm::vec3(11, 2, 3));
    EXPECT_NEAR(camera->object->Forward().x, 1, 1e-5);
}

}  // namespace
