#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Smoothing.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/models/ModelFile.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Part.h"
#include "engine/drawing/renderers/Particles.h"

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

TEST(Camera, FindsPointsOnTheScreenAndBack) {
    const Ref<Camera> camera = MakeCamera();
    const glm::vec3 middle = camera->WorldToScreen({0, 0, 5});
    EXPECT_NEAR(middle.x, 540, 0.01);
    EXPECT_NEAR(middle.y, Screen::Height() / 2, 0.01);
    EXPECT_NEAR(middle.z, 15, 0.001);

    const glm::vec3 point(1.5f, -2, 3), seen = camera->WorldToScreen(point);
    EXPECT_GT(seen.x, 540);
    EXPECT_LT(seen.y, Screen::Height() / 2);
    EXPECT_LT(glm::distance(camera->ScreenToWorld(seen), point), 0.001f);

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

TEST(Material, IsSharedUntilARendererAsksForItsOwn) {
    MakeCamera();
    const Ref<Part> first = MakeBox({}, {1, 0, 0, 1}), second = MakeBox({}, {1, 0, 0, 1});
    const std::shared_ptr<Material> before = first->SharedMaterial();
    EXPECT_EQ(before, second->SharedMaterial());
    first->OwnMaterial()->SetColour("_Color", {0, 0, 0, 1});
    EXPECT_EQ(second->SharedMaterial()->Colour().r, 1);
    EXPECT_EQ(first->SharedMaterial()->Colour().r, 0);
    first->SetMaterial(before);
    EXPECT_EQ(first->SharedMaterial()->Colour().r, 1);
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
    EXPECT_EQ(made->Child("Body")->GetComponent<Part>()->SharedMaterial()->Colour(), glm::vec4(0, 1, 0, 1));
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
