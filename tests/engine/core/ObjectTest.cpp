#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"

using namespace engine;

namespace {

std::vector<std::string> heard;

class Probe : public Component {
public:
    int number = 0;
    Ref<Probe> friendOfMine;

    void OnCreate() override { Say("create"); }
    void OnEnable() override { Say("enable"); }
    void OnStart() override { Say("start"); }
    void OnUpdate() override { Say("update"); }
    void OnDisable() override { Say("disable"); }
    void OnDestroy() override { Say("destroy"); }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(number, friendOfMine);
        CALLS(Add);
    }
    void Add(int amount) { number += amount; }

private:
    void Say(const char* what) { heard.push_back(object->name + " " + what); }
};

std::vector<std::string> Heard() { return std::exchange(heard, {}); }
using Words = std::vector<std::string>;

TEST(Object, TellsItsComponentsOfTheirLife) {
    Ref<Object> parent = Object::Create("parent");
    Ref<Object> child = Object::Create("child", parent);
    Ref<Probe> probe = child->AddComponent<Probe>();
    EXPECT_EQ(Heard(), (Words{"child create", "child enable"}));

    World::Frame();
    EXPECT_EQ(Heard(), (Words{"child start", "child update"}));

    parent->SetActive(false);  // switched with the parent, its own flag stays
    World::Frame();
    EXPECT_TRUE(child->ActiveSelf());
    EXPECT_EQ(Heard(), Words{"child disable"});

    parent->SetActive(true);  // no second start
    World::Frame();
    EXPECT_EQ(Heard(), (Words{"child enable", "child update"}));

    Destroy(parent);
    EXPECT_FALSE(probe);
    EXPECT_FALSE(child);
    EXPECT_EQ(probe->object->name, "child");  // still reached
    World::Frame();
    EXPECT_EQ(Heard(), (Words{"child disable", "child destroy"}));
}

class Duplicate : public Probe {
public:
    void OnCreate() override {
        Probe::OnCreate();
        Destroy(object);
    }
};

TEST(Object, ThatDestroysItselfOnCreationNeverStarts) {
    Ref<Duplicate> duplicate = Object::Create("twin")->AddComponent<Duplicate>();
    EXPECT_FALSE(duplicate);
    World::Frame();
    EXPECT_EQ(Heard(), (Words{"twin create", "twin destroy"}));
}

TEST(Object, CopiesCarryTheirStateAndTheirOwnLinks) {
    Ref<Object> original = Object::Create("unit");
    Ref<Object> part = Object::Create("part", original);
    Ref<Probe> outer = Object::Create("outside")->AddComponent<Probe>();
    Ref<Probe> a = original->AddComponent<Probe>();
    Ref<Probe> b = part->AddComponent<Probe>();
    a->number = 7;
    a->friendOfMine = b;
    b->friendOfMine = outer;
    part->SetActive(false);

    Ref<Object> copy = Instantiate(original);
    EXPECT_EQ(copy->name, "unit(Clone)");
    EXPECT_EQ(copy->GetComponent<Probe>()->number, 7);
    EXPECT_EQ(copy->GetComponent<Probe>()->friendOfMine, copy->Child("part")->GetComponent<Probe>());
    EXPECT_EQ(copy->Child("part")->GetComponent<Probe>()->friendOfMine, outer);
    EXPECT_FALSE(copy->Child("part")->Active());
}

TEST(Object, ComesUnderAnotherInThreeWays) {
    Ref<Object> parent = Object::Create("parent");
    parent->SetPosition({10, 0, 0});
    parent->SetEulerAngles({0, 90, 0});
    parent->SetLocalScale(2);
    Ref<Object> child = Object::Create("child");
    child->SetPosition({1, 2, 3});

    child->SetParent(parent, Attach::KeepWorld);
    EXPECT_NEAR(glm::distance(child->Position(), glm::vec3(1, 2, 3)), 0, 1e-4);
    EXPECT_NEAR(child->WorldScale().x, 1, 1e-5);
    child->SetParent(nullptr, Attach::KeepWorld);
    EXPECT_NEAR(glm::distance(child->Position(), glm::vec3(1, 2, 3)), 0, 1e-4);

    child->SetParent(parent, Attach::KeepLocal);  // yaw 90 turns z towards x
    EXPECT_NEAR(glm::distance(child->Position(), glm::vec3(16, 4, -2)), 0, 1e-4);
    child->SetParent(parent, Attach::Zero);
    EXPECT_NEAR(glm::distance(child->Position(), parent->Position()), 0, 1e-5);
}

TEST(Object, AnglesSurviveARoundTrip) {
    Ref<Object> object = Object::Create("o");
    for (const glm::vec3& angles : {glm::vec3(10, 200, 30), glm::vec3(300, 45, 350), glm::vec3(0, 359, 0)}) {
        object->SetEulerAngles(angles);
        EXPECT_NEAR(glm::distance(object->EulerAngles(), angles), 0, 1e-2);
    }
    object->SetEulerAngles({0, 90, 0});
    EXPECT_NEAR(object->Forward().x, 1, 1e-5);
    object->SetEulerAngles({90, 0, 0});  // looks down
    EXPECT_NEAR(object->Forward().y, -1, 1e-5);
    object->LookAt({-5, 0, 0});
    EXPECT_NEAR(object->EulerAngles().y, 270, 1e-2);
}

TEST(Object, OperationsAreCalledByName) {
    Ref<Probe> probe = Object::Create("o")->AddComponent<Probe>();
    EXPECT_TRUE(CallByName(probe, "Add", 5));
    EXPECT_FALSE(CallByName(probe, "Subtract", 5));
    EXPECT_EQ(probe->number, 5);
}

TEST(Object, DelayedCallsComeWhileItIsSwitchedOff) {
    Ref<Probe> probe = Object::Create("o")->AddComponent<Probe>();
    probe->CallLater(0.1f, [probe] { probe->Add(5); });
    probe->object->SetActive(false);
    World::Run(0.06);
    EXPECT_EQ(probe->number, 0);
    World::Run(0.1);
    EXPECT_EQ(probe->number, 5);
}

TEST(Scene, ReferencesOutliveWhatTheyReferTo) {
    Scene::Define("level", [](Scene&) { Object::Create("unit")->AddComponent<Probe>(); });
    auto load = Scene::Load("level");
    EXPECT_FALSE(load->done);
    World::Frame();
    EXPECT_TRUE(load->done);
    Ref<Probe> probe = Object::FindAnywhere("unit")->GetComponent<Probe>();
    Ref<Object> kept = Object::Create("kept");
    KeepAcrossScenes(kept);

    Scene::Unload("level");
    EXPECT_THROW(Scene::Unload("level"), std::runtime_error);
    World::Frame();
    EXPECT_TRUE(kept);
    EXPECT_FALSE(probe);
    EXPECT_TRUE(probe.IsSet());
    EXPECT_THROW(probe->number++, std::runtime_error);
    EXPECT_EQ(Scene::LoadedNames(), Words{});
}

TEST(Scene, RingsOfReferencesAreFreedWithItOrInTime) {
    static int alive = 0;
    struct Counted : Probe {
        Counted() { ++alive; }
        ~Counted() override { --alive; }
    };
    Scene::Define("level", [](Scene&) {
        Ref<Counted> a = Object::Create("a")->AddComponent<Counted>();
        Ref<Counted> b = Object::Create("b")->AddComponent<Counted>();
        a->friendOfMine = b;
        b->friendOfMine = a;
        Object::Create("c")->AddComponent<Counted>();
    });
    for (const bool sceneStays : {false, true}) {
        Scene::Load("level");
        World::Frame();
        for (const Ref<Counted>& each : FindAll<Counted>()) Destroy(each->object);
        World::Frame();
        EXPECT_EQ(alive, 2);  // the ring still holds itself
        if (sceneStays) Time::now += 3600;
        else Scene::Unload("level");
        World::Frame();
        EXPECT_EQ(alive, 0);
    }
}

TEST(Scene, TakesAlongWhatItsEndCreates) {
    struct Leaver : Component {
        void OnDestroy() override { Object::Create("left behind")->AddComponent<Probe>(); }
    };
    Scene::Define("level", [](Scene&) { Object::Create("unit")->AddComponent<Leaver>(); });
    Scene::Load("level");
    World::Frame();
    Scene::Unload("level");
    World::Frame();
    EXPECT_TRUE(FindAll<Probe>().empty());
    EXPECT_EQ(Heard().back(), "left behind destroy");
}

TEST(World, OneBrokenCallEndsOnlyItself) {
    ExpectLog("broken: an empty reference to Probe was used");
    ExpectLog("after: a listener failed");
    struct Broken : Component {
        Ref<Probe> missing;
        void OnUpdate() override { missing->number = 1; }
    };
    static std::string message;
    Log::AddListener([](const std::string& line, const std::string&, Log::Kind) { message = line; });
    Object::Create("broken")->AddComponent<Broken>();
    Ref<Probe> after = Object::Create("after")->AddComponent<Probe>();
    Heard();
    World::Frame();
    EXPECT_EQ(Heard(), (Words{"after start", "after update"}));
    EXPECT_NE(message.find("broken"), std::string::npos);

    Event<> happened;
    happened.Add(after, [] { throw std::runtime_error("a listener failed"); });
    happened.Add([&after] { after->number = 2; });
    happened.Invoke();
    EXPECT_EQ(message, "after: a listener failed");
    EXPECT_EQ(after->number, 2);
}

}  // namespace
