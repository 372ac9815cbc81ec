#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Smoothing.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/models/ModelFile.h"
#include "engine/drawing/pictures/GroundPicture.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Part.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/views/widgets/Image.h"

using namespace engine;

namespace {
Ref<Camera> MakeCamera() {
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    const Ref<Object> object = Object::Create("Camera");
    object->SetPosition({0, 0, -10});
    return object->AddComponent<Camera>();
}

Ref<Part> MakeBox(const glm::vec3& position, const glm::vec4& colour) {
    const Ref<Object> object = Object::Create("Box");
    object->SetPosition(position);
    const Ref<Part> part = object->AddComponent<Part>();
    part->SetMaterial(Material::Plain(colour));
    return part;
}
}  // namespace

TEST(Camera, FindsPointsOnTheScreen) {
    const Ref<Camera> camera = MakeCamera();
    const glm::vec3 middle = camera->WorldToScreen({0, 0, 5});
    EXPECT_NEAR(middle.x, 540, 0.01);
    EXPECT_NEAR(middle.y, Screen::Height() / 2, 0.01);
    EXPECT_NEAR(middle.z, 15, 0.001);

    const glm::vec3 point(1.5f, -2, 3), seen = camera->WorldToScreen(point);
    const float units = Screen::Height() / 2 / (13 * std::tan(glm::radians(camera->fieldOfView / 2)));  // of a metre there
    EXPECT_NEAR(seen.x, 540 + 1.5f * units, 0.01);
    EXPECT_NEAR(seen.y, Screen::Height() / 2 - 2 * units, 0.01);

    EXPECT_LT(camera->WorldToScreen({1, 0, -20}).z, 0);
    EXPECT_LT(camera->WorldToScreen({1, 0, -20}).x, 540) << "mirrored behind the camera";
}

TEST(Camera, DrawsWhatIsNearestOnItsLayersAndNothingThatIsOff) {
    const Ref<Camera> camera = MakeCamera();
    camera->target = Picture::Blank(32, 32);
    camera->clear = Camera::Clear::Colour;
    const Ref<Part> red = MakeBox({0, 0, 0}, {1, 0, 0, 1}), blue = MakeBox({0, 0, 3}, {0, 0, 1, 1});
    World::Frame();
    const auto middle = [&] {
        camera->Draw();
        const Pixels pixels = camera->target->Read();
        return pixels.Empty() ? glm::ivec4(-1)
                              : glm::ivec4(pixels.At(16, 16)[0], pixels.At(16, 16)[1], pixels.At(16, 16)[2], pixels.At(16, 16)[3]);
    };
    glm::ivec4 seen = middle();
    EXPECT_GT(seen.r, seen.b + 60);
    red->object->layer = 3;
    camera->cullingMask = ~(1 << 3);
    seen = middle();
    EXPECT_GT(seen.b, seen.r + 60);
    blue->object->SetActive(false);
    EXPECT_EQ(middle(), glm::ivec4(0));
}

TEST(Camera, ShowsWhoMustBeFoundThroughWhatStandsBeforeIt) {
    const Ref<Camera> camera = MakeCamera();
    camera->target = Picture::Blank(32, 32);
    camera->clear = Camera::Clear::Colour;
    const Ref<Part> wall = MakeBox({0, 0, 0}, {1, 0, 0, 1});
    wall->size = glm::vec3(20, 20, 0.2f);
    const Ref<Object> body = Object::Create("Body");
    body->SetPosition({0, 0, 3});
    const Ref<Model> model = body->AddComponent<Model>();
    const Ref<Part> part = body->AddComponent<Part>();
    part->size = glm::vec3(5, 5, 0.2f);
    World::Frame();
    const auto notRed = [&] {
        camera->Draw();
        Pixels pixels = camera->target->Read();
        int count = 0;
        for (int y = 12; y < 20; ++y)
            for (int x = 12; x < 20; ++x) count += pixels.At(x, y)[2] > 100;
        return count;
    };
    EXPECT_EQ(notRed(), 0);
    model->showsThrough = true;
    EXPECT_EQ(notRed(), 32) << "every other pixel";
    body->SetPosition({0, 0, 0.5f});
    World::Frame();
    EXPECT_EQ(notRed(), 0) << "it leans against the wall";
}

namespace {
struct Floor : Renderer {
    std::vector<Ref<Part>> parts;
    std::shared_ptr<GroundPicture> painted;

    void Lay(DrawList& list) {
        for (const Ref<Part>& part : parts) list.AddPart(*part, *part->SharedMaterial(), part->object->World(), glm::vec4(0));
    }
    void Collect(DrawList& list) override { painted ? list.AddPaintedGround(painted) : Lay(list); }
};
}  // namespace

TEST(GroundPicture, LooksLikeWhatItWasPaintedFromInAnyLight) {
    const Ref<Camera> camera = MakeCamera();
    camera->object->SetPosition({0, 9, -6});
    camera->object->SetEulerAngles({56, 0, 0});
    camera->target = Picture::Blank(64, 64);
    camera->clear = Camera::Clear::Colour;
    const Ref<Floor> floor = Object::Create("Floor")->AddComponent<Floor>();
    const auto add = [&](Part::Shape shape, const glm::vec3& place, const glm::vec3& size, const glm::vec4& colour) {
        const Ref<Part> part = MakeBox(place, colour);
        part->shape = shape;
        part->size = size;
        part->SetEnabled(false);
        floor->parts.push_back(part);
    };
    add(Part::Shape::Plane, {0, 0, 0}, {8, 1, 8}, {0.3f, 0.6f, 0.2f, 1});
    add(Part::Shape::Disc, {-2, 0.01f, 2}, {2, 0.001f, 2}, {0.9f, 0.8f, 0.6f, 1});
    add(Part::Shape::Box, {1, 0.1f, -1}, {1, 0.2f, 1}, {1, 0.9f, 0.9f, 1});
    const Ref<Light> sun = Object::Create("Sun")->AddComponent<Light>();
    sun->object->SetEulerAngles({50, 20, 0});
    World::Frame();

    Quality::relief = Quality::PLAIN_RELIEF;
    const auto taken = [&] {
        camera->Draw();
        return camera->target->Read();
    };
    taken();  // opens what pictures are drawn with
    const auto painted =
        std::make_shared<GroundPicture>(glm::vec2(-4), glm::vec2(8), glm::vec2(0, 0.67f), [&](DrawList& list) { floor->Lay(list); });
    for (const float strength : {1.f, 0.3f}) {
        sun->strength = strength;
        floor->painted = nullptr;
        const Pixels solids = taken();
        floor->painted = painted;
        const Pixels picture = taken();
        int others = 0;
        for (std::size_t i = 0; i < solids.rgba.size(); ++i) others += std::abs(solids.rgba[i] - picture.rgba[i]) > 12;
        EXPECT_LT(others, 64 * 4) << "beside edges, with a sun of " << strength;
    }
    Quality::relief = 0;
}

TEST(Material, IsSharedUntilARendererAsksForItsOwn) {
    MakeCamera();
    const Ref<Part> first = MakeBox({}, {1, 0, 0, 1}), second = MakeBox({}, {1, 0, 0, 1});
    const std::shared_ptr<Material> before = first->SharedMaterial();
    EXPECT_EQ(before, second->SharedMaterial());
    first->OwnMaterial()->colour = {0, 0, 0, 1};
    EXPECT_EQ(second->SharedMaterial()->colour.r, 1);
    EXPECT_EQ(first->SharedMaterial()->colour.r, 0);
    first->SetMaterial(before);
    EXPECT_EQ(first->SharedMaterial()->colour.r, 1);
}

TEST(Model, TakesABodyOverAndChangesIt) {
    auto body = std::make_shared<ModelFile>();
    body->Read(Value::Parse(R"({"colours": {"skin": "#FF0000"}, "parts": {
        "Body": {"shape": "Box", "colour": "skin", "size": 2},
        "Arm": {"mirror": true, "on": "Body", "at": [1, 0, 0], "shape": "Capsule", "colour": "skin"},
        "Hand": {"mirror": true, "on": "Arm", "at": [0, -1, 0]},
        "Tail": {"on": "Body", "shape": "Cone"}}})"));
    ModelFile goblin = *body;
    goblin.Read(Value::Parse(
        R"({"colours": {"skin": "#00FF00"}, "parts": {"Tail": null, "Body": {"size": [1, 2, 3]}, "Ring": {"on": "HandL", "shape": "Ring"}}})"));

    const Ref<Object> made = goblin.Build("Goblin");
    EXPECT_EQ(made->Child("Body")->GetComponent<Part>()->size, glm::vec3(1, 2, 3));
    EXPECT_EQ(made->Child("Body")->GetComponent<Part>()->SharedMaterial()->colour, glm::vec4(0, 1, 0, 1));
    EXPECT_EQ(made->Child("Body/ArmL/HandL/Ring")->Position().x, -1);
    EXPECT_EQ(made->Child("Body/ArmR/HandR")->Position(), glm::vec3(1, -1, 0));
    EXPECT_FALSE(made->FindDeep("Tail"));
    DestroyAtOnce(made);
}

TEST(Particles, PlayWithTheirChildrenAndKnowWhenTheyEnd) {
    MakeCamera();
    const Ref<Object> outer = Object::Create("Outer"), inner = Object::Create("Inner", outer);
    for (const Ref<Object>& object : {outer, inner}) {
        const Ref<Particles> particles = object->AddComponent<Particles>();
        particles->StopAndClear();  // it plays from the moment it is there
        particles->burst = 5;
        particles->duration = 0.4f;
        particles->lifetime = {0.2f, 0.2f};
    }
    const Ref<Particles> first = outer->GetComponent<Particles>(), second = inner->GetComponent<Particles>();
    World::Frame();
    EXPECT_FALSE(first->IsPlaying());
    first->Play();
    World::Run(0.1);
    EXPECT_TRUE(second->IsEmitting());
    World::Run(0.4);
    EXPECT_TRUE(second->IsPlaying());
    EXPECT_FALSE(second->IsEmitting());
    World::Run(0.2);
    EXPECT_FALSE(second->IsPlaying());

    second->loop = true;
    second->Play();
    World::Run(3);
    EXPECT_TRUE(second->IsEmitting());
    EXPECT_FALSE(first->IsPlaying());
    first->Stop();
    EXPECT_TRUE(second->IsPlaying());
    first->Clear();
    EXPECT_FALSE(second->IsPlaying());
}

TEST(Smoothing, ShowsThingsOnTheirWayUnlessTheyAreNewOrHaveJumped) {
    MakeCamera();
    const Ref<Object> object = Object::Create("Walker");
    Smoothing smoothing;
    Smoothing::on = true;
    Smoothing::share = 0.5f;
    EXPECT_EQ(smoothing.At(*object)[3].x, 0);
    World::Frame();
    object->SetPosition({0.1f, 0, 0});
    EXPECT_NEAR(smoothing.At(*object)[3].x, 0.05f, 1e-5f);
    World::Frame();
    EXPECT_NEAR(smoothing.At(*object)[3].x, 0.1f, 1e-5f) << "it stands still";
    World::Frame();
    object->SetPosition({5, 0, 0});
    EXPECT_EQ(smoothing.At(*object)[3].x, 5) << "it has jumped";
    World::Run(1);
    object->SetPosition({5.1f, 0, 0});
    EXPECT_NEAR(smoothing.At(*object)[3].x, 5.1f, 1e-5f) << "nobody has seen it for a while";
    Smoothing::on = false;
}

TEST(Smoothing, KeepsWhatFollowsTheWorldOnTheCanvasBesideIt) {
    const Ref<Rect> bar = Object::Create("Bar")->AddComponent<Rect>();
    Smoothing::on = true;
    Smoothing::share = 0.25f;
    bar->Follow({8, 0});
    EXPECT_EQ(bar->Lag().x, 0) << "it is new";
    World::Frame();
    bar->Follow({28, 0});
    EXPECT_FLOAT_EQ(bar->Lag().x, -15);
    World::Frame();
    EXPECT_EQ(bar->Lag().x, 0) << "it stands still";
    bar->Follow({28, 0});
    World::Frame();
    bar->Follow({228, 0});
    EXPECT_EQ(bar->Lag().x, 0) << "it has jumped";
    Smoothing::on = false;
}

TEST(Picture, IsAFileOrAPortraitOrAVisiblePlaceholder) {
    ExpectLog("no picture NoSuchThing");
    EXPECT_EQ(Picture::Named("White")->Read().At(0, 0)[0], 255);
    EXPECT_TRUE(Picture::Named("NoSuchThing")->IsMissing());
    const std::shared_ptr<Picture> alder = Picture::Named("Icon_Alder");
    EXPECT_EQ(alder, Picture::Named("Icon_Alder"));
    EXPECT_FALSE(alder->IsMissing());
    const Pixels pixels = alder->Read();
    ASSERT_FALSE(pixels.Empty());
    EXPECT_EQ(pixels.At(0, 0)[3], 0) << "nothing is behind a portrait";
    EXPECT_EQ(pixels.At(pixels.width / 2, pixels.height / 2)[3], 255);
}

TEST(Model, EveryOneOfTheGameCanBeBuilt) {
    for (const std::string& key : Content::Keys("models")) EXPECT_TRUE(Model::Template(key)) << key;
}

TEST(Camera, AndTheImageThatShowsItLetGoOfTheirPictureAsTheyGo) {
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    const Ref<Image> image = Object::Create("image")->AddComponent<Image>();
    image->picture = camera->target = Picture::Blank(8, 8);
    const std::weak_ptr<Picture> picture = camera->target;
    Destroy(camera->object);
    Destroy(image->object);
    World::Frame();
    EXPECT_TRUE(picture.expired());
}
