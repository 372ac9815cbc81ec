// A battlefield as large as it gets: 100 units and 200 effects in view.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/renderers/Particles.h"

using namespace engine;

static void Prepare() {
    Scene::Define("Benchmark", [](Scene&) {});
    Scene::Load("Benchmark");
    World::Frame();
    const Ref<Object> eye = Object::Create("Camera");
    eye->SetPosition({0, 22, -14});
    eye->SetEulerAngles({55, 0, 0});
    eye->AddComponent<Camera>()->fieldOfView = 50;
    static constexpr std::array UNITS{"Alder",       "Gideon",   "Thornling", "Webber", "Mudhopper",
                                      "Bristleback", "Gloomcap", "Goblin",    "Sable",  "Wolf"};
    static constexpr std::array EFFECTS{"SwordHitFX_ver1", "HealFX", "FireFX", "GatherFX"};
    for (int i = 0; i < 100; ++i)
        Instantiate(Model::Template(UNITS[static_cast<std::size_t>(i) % UNITS.size()]), glm::vec3(i % 10 - 4.5f, 0, i / 10 - 3.f),
                    glm::quat(1, 0, 0, 0));
    for (int i = 0; i < 200; ++i) {
        const Ref<Object> effect = Instantiate(Content::GetTemplate(EFFECTS[static_cast<std::size_t>(i) % EFFECTS.size()]));
        effect->SetPosition({i % 20 * 0.5f - 4.75f, 0.5f, i / 20 - 3.f});
        for (const Ref<Particles>& particles : effect->GetComponentsInChildren<Particles>()) particles->loop = true;
    }
    World::Run(0.5);
}

// The time without the driver; the budget is 2 ms.
static void Battlefield(benchmark::State& state) {
    Prepare();
    for (auto _ : state) {
        Screen::Capture(270, 480);
        state.SetIterationTime(Painter::figures.seconds);
    }
    state.counters["calls"] = Painter::figures.calls;
    state.counters["solids"] = Painter::figures.solids;
    state.counters["quads"] = Painter::figures.quads;
    World::Shutdown();
}
BENCHMARK(Battlefield)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(30);
