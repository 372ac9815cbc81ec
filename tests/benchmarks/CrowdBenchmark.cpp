#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/motion/Animator.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

using namespace engine;

namespace {

Ref<Object> prey;  // that all are after

// Runs after the prey, and looks for others on the way.
class Chaser : public Component, public TaskSource {
public:
    Ref<Agent> agent;
    Ref<Animator> animator;
    Ref<BehaviourTree> tree;
    int met = 0;

    void OnUpdate() override {
        tree->Tick();
        animator->SetFloat("WalkSpeed", glm::length(agent->velocity));
    }
    void OnTriggerEnter(Collider&) override { ++met; }
    void DescribeTasks(TreeTasks& t) override {
        t("Crowded", &Chaser::Crowded);
        t("Walk", &Chaser::Walk);
    }
    bool Crowded() const { return Physics::OverlapSphere(object->Position(), 1).size() > 8; }
    void Walk() {
        agent->SetDestination(prey->Position());
        BehaviourTree::Task().Succeed();
    }
};

void Box(const Ref<Object>& map, const glm::vec3& at, const glm::vec3& size, int layer) {
    Ref<Object> box = Object::Create("box", map);
    box->SetPosition(at);
    box->layer = layer;
    box->AddComponent<BoxCollider>()->SetSize(size);
}

void MakeMap() {
    Layers::Name(14, "Prop");
    Ref<Object> map = Object::Create("map");
    Box(map, {0, -0.5f, 0}, {60, 1, 60}, 17);
    for (int i = 0; i < 40; ++i) Box(map, {Random::Range(-25.f, 25.f), 1, Random::Range(-25.f, 25.f)}, {Random::Range(1.f, 6.f), 2, 1}, 14);
    map->AddComponent<NavigationSurface>()->walls = {"Prop"};
}

void MakeUnit(const std::shared_ptr<AnimatorController>& controller, const std::shared_ptr<TreeScript>& script) {
    Ref<Object> unit = Object::Create("unit");
    Ref<Object> body = Object::Create("body", unit);
    for (const char* part : {"head", "armLeft", "armRight", "legLeft", "legRight"}) Object::Create(part, body);
    Ref<Chaser> chaser = unit->AddComponent<Chaser>();
    unit->AddComponent<SphereCollider>()->SetTrigger(true);
    chaser->agent = unit->AddComponent<Agent>();
    chaser->animator = unit->AddComponent<Animator>();
    chaser->animator->SetController(controller);
    chaser->tree = unit->AddComponent<BehaviourTree>();
    chaser->tree->SetScript(script);
    chaser->agent->Warp({Random::Range(-28.f, 28.f), 0, Random::Range(-28.f, 28.f)});
}

// The prey runs in a circle, a little slower than the others, so that they stay packed around it.
void ChaseFrame() {
    constexpr float RADIUS = 12, SPEED = 2.5f;  // metres, and metres a second
    const float angle = static_cast<float>(Time::now) * SPEED / RADIUS;
    prey->SetPosition(RADIUS * glm::vec3(std::cos(angle), 0, std::sin(angle)));
    World::Frame();
}

// Units with agents, animators, trees and colliders on one mesh. Budget: a whole fight of 60 enemies has 1 ms a frame.
void Crowd(benchmark::State& state) {
    auto controller = std::make_shared<AnimatorController>();
    auto clips = std::make_shared<ClipSet>();
    auto script = std::make_shared<TreeScript>();
    FromValue(Value::Parse(R"({
        "Idle": {"loop": true, "parts": {"body": {"position": {"wave": [0, 0.05, 0]}}}},
        "Run": {"loop": true, "length": 0.5, "parts": {
            "body": {"position": {"wave": [0, 0.1, 0], "period": 0.25}},
            "armLeft": {"rotation": {"wave": [40, 0, 0], "period": 0.5}}, "armRight": {"rotation": {"wave": [-40, 0, 0], "period": 0.5}},
            "legLeft": {"rotation": [[0, [-40, 0, 0]], [0.25, [40, 0, 0]], [0.5, [-40, 0, 0]]]},
            "legRight": {"rotation": [[0, [40, 0, 0]], [0.25, [-40, 0, 0]], [0.5, [40, 0, 0]]]}}}
    })"),
              *clips);
    FromValue(Value::Parse(R"({"parameters": {"WalkSpeed": 0},
        "states": {"Idle": {"to": {"Run": "WalkSpeed > 0.1"}}, "Run": {"to": {"Idle": "WalkSpeed < 0.1"}}}})"),
              *controller);
    controller->clips.push_back(clips);
    FromValue(Value::Parse(R"json({"selector": [["Crowded", "Wait(0.1)"], "Walk"]})json"), *script);
    Random::Seed(7);
    MakeMap();
    prey = Object::Create("prey");
    for (int i = 0; i < state.range(0); ++i) MakeUnit(controller, script);
    while (Time::now < 15) ChaseFrame();  // until they have gathered
    for (auto _ : state) ChaseFrame();
    World::Shutdown();
}
BENCHMARK(Crowd)->Arg(60)->Arg(100)->Arg(300)->Arg(1000)->Unit(benchmark::kMillisecond)->Iterations(500);

}  // namespace
