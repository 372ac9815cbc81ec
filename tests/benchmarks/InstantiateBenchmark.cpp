#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"

using namespace engine;

namespace {

// As large as the components of a unit usually are.
class Part : public Component {
public:
    float numbers[20] = {};
    std::string name = "Ability_Fire", animation = "AttackFromTheLeft_02";
    glm::vec3 offset{0}, size{1};
    std::vector<float> curve{0, 0.5f, 1};
    std::vector<Ref<Object>> points;
    Ref<Object> body, hand;
    Ref<Part> owner;
    Event<> began, ended;

    void Describe(Fields& f) override {
        Component::Describe(f);
        for (float& number : numbers) FIELDS(number);
        FIELDS(name, animation, offset, size, curve, points, body, hand, owner, began, ended);
        CALLS(Reset);
    }
    void Reset() {}
};
const bool registered = RegisterClass<Part>("BenchmarkPart");

// The whole life of a copy: it is made, begins in a frame, and is destroyed and freed. Twenty at a time share their frames.
void MakeAndDestroy(benchmark::State& state, const Ref<Object>& original) {
    constexpr int TOGETHER = 20;
    while (state.KeepRunningBatch(TOGETHER)) {
        std::vector<Ref<Object>> made;
        for (int i = 0; i < TOGETHER; ++i) made.push_back(Instantiate(original));
        World::Frame();
        for (const Ref<Object>& object : std::exchange(made, {})) Destroy(object);
        World::Frame();
    }
    World::Shutdown();
}

// A unit of 12 objects with 15 components. To be below 100 microseconds.
void InstantiateUnit(benchmark::State& state) {
    const Ref<Object> unit = Object::CreateTemplate("Unit");
    for (int i = 0; i < 4; ++i) unit->AddComponent<Part>();
    Ref<Object> at = unit;
    for (int i = 0; i < 11; ++i) {
        const Ref<Object> child = Object::CreateTemplate("part", i % 4 == 3 ? unit : at);
        const Ref<Part> part = child->AddComponent<Part>();
        part->body = at;
        part->owner = unit->GetComponent<Part>();
        part->points = {unit, at};
        at = child;
    }
    MakeAndDestroy(state, unit);
}
BENCHMARK(InstantiateUnit)->Unit(benchmark::kMicrosecond)->MinTime(1);

// The same for one that the game spawns, with all that its components do when they are created.
void InstantiateEnemy(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    const Ref<Object> unit = Content::GetTemplate("RefEnemy_Thornling");
    if (!unit) return state.SkipWithError("there is no such enemy");
    MakeAndDestroy(state, unit);
}
BENCHMARK(InstantiateEnemy)->Unit(benchmark::kMicrosecond)->MinTime(1);

}  // namespace
