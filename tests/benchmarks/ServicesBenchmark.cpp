// What the online database costs the frame that asks it: a read may take 0.2 ms, an update of twenty paths 2 ms.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "services/Services.h"

using namespace engine;

namespace {

const std::string NODE = "/Analyticz/benchmark/";

// The whole of it: the call, and the frame in which it takes effect and answers.
template <class F> void Measure(benchmark::State& state, F ask) {
    services::SetServerFolder(Files::DataFolder() + "/server");
    for (int i = 0; i < 2000; ++i) services::Get().database->Write(NODE + std::to_string(i), i);
    World::Frame();
    World::Frame();
    double worst = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        bool isAnswered = false;
        ask(isAnswered);
        while (!isAnswered) World::Frame();
        worst = std::max(worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["worst ms"] = worst;
    World::Shutdown();
}

void ReadValue(benchmark::State& state) {
    Measure(state, [](bool& isAnswered) {
        services::Get().database->Read(NODE + "77", [&](const services::Answer&, const services::Snapshot&) { isAnswered = true; });
    });
}

void UpdateTwentyPaths(benchmark::State& state) {
    int round = 0;
    Measure(state, [&](bool& isAnswered) {
        Value::Members values;
        for (int i = 0; i < 20; ++i) values.emplace_back(NODE + std::to_string(i * 90), ++round);
        services::Get().database->Update("", std::move(values), [&](const services::Answer&) { isAnswered = true; });
    });
}

// What is to be taken off: a frame in which nothing is asked.
void FrameWithoutRequest(benchmark::State& state) {
    Measure(state, [](bool& isAnswered) {
        World::Frame();
        isAnswered = true;
    });
}

BENCHMARK(FrameWithoutRequest)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadValue)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateTwentyPaths)->Unit(benchmark::kMillisecond);

}  // namespace
