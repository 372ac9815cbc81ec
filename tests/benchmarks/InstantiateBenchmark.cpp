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
    std::vector<Ref<Object>> made;
    for (auto _ : state) {
        made.push_back(Instantiate(unit));
        if (made.size() < 100) continue;
        state.PauseTiming();
        for (const Ref<Object>& object : made) DestroyAtOnce(object);
        made.clear();
        state.ResumeTiming();
    }
    World::Shutdown();
}
BENCHMARK(InstantiateUnit)->Unit(benchmark::kMicrosecond)->MinTime(1);

// The same for one that the game spawns, with all that its components do when they are created.
void InstantiateEnemy(benchmark::State& state) {
    Log::quietest = Log::Kind::Error;
    const Ref<Object> unit = Content::GetTemplate("RefEnemy_Thornling");
    if (!unit) return state.SkipWithError("there is no such enemy");
    std::vector<Ref<Object>> made;
    for (auto _ : state) {
        made.push_back(Instantiate(unit));
        if (made.size() < 100) continue;
        state.PauseTiming();
        for (const Ref<Object>& object : made) DestroyAtOnce(object);
        made.clear();
        state.ResumeTiming();
    }
    World::Shutdown();
}
BENCHMARK(InstantiateEnemy)->Unit(benchmark::kMicrosecond)->MinTime(1);

}  // namespace
