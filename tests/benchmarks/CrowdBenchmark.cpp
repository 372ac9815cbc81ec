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

constexpr int UNITS = 300;
constexpr double BUDGET = 4;  // milliseconds a frame, on one core

// Walks from place to place and looks for others on the way.
class Wanderer : public Component, public TaskSource {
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
        t("Crowded", &Wanderer::Crowded);
        t("Walk", &Wanderer::Walk);
    }
    bool Crowded() const { return Physics::OverlapSphere(object->Position(), 1).size() > 8; }
    void Walk() {
        TreeTask& task = BehaviourTree::Task();
        if (task.starting) agent->SetDestination({Random::Range(-28.f, 28.f), 0, Random::Range(-28.f, 28.f)});
        if (agent->Arrived()) task.Succeed();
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
    Ref<Wanderer> wanderer = unit->AddComponent<Wanderer>();
    unit->AddComponent<SphereCollider>()->SetTrigger(true);
    wanderer->agent = unit->AddComponent<Agent>();
    wanderer->animator = unit->AddComponent<Animator>();
    wanderer->animator->SetController(controller);
    wanderer->tree = unit->AddComponent<BehaviourTree>();
    wanderer->tree->SetScript(script);
    wanderer->agent->Warp({Random::Range(-28.f, 28.f), 0, Random::Range(-28.f, 28.f)});
}

// 300 units with agents, animators, trees and colliders on one mesh.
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
    for (int i = 0; i < UNITS; ++i) MakeUnit(controller, script);
    World::Run(2);
    for (auto _ : state) World::Frame();
    state.counters["budget_ms"] = BUDGET;
    World::Shutdown();
}
BENCHMARK(Crowd)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
