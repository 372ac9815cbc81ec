/*
 * Measures what a canvas full of nested rows and columns costs per frame, in two situations. Both
 * benchmarks build the same page and time World::Frame; in one nothing changes, in the other an
 * object outside the page is switched on or off before each frame. The gap between the two shows
 * what a change elsewhere costs a page that is itself untouched.
 */
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/views/Views.h"

using namespace engine;

namespace {

// A page of 60 rows with a picture, two texts, a bar and a button each: 420 objects.
Ref<Object> BusyPage() {
    const Ref<Object> page = Object::Create("Canvas");
    page->AddComponent<Canvas>();
    const Ref<Object> column = Object::Create("rows", page);
    column->AddComponent<Column>();
    for (int i = 0; i < 60; ++i) {
        const Ref<Object> row = Object::Create("row", column);
        row->AddComponent<Row>()->gap = 10;
        Object::Create("icon", row)->AddComponent<Image>()->object->GetComponent<Rect>()->SetSize({80, 80});
        for (const char* text : {"Willow the Bold", "Lv. 48"}) Object::Create("text", row)->AddComponent<Text>()->text = text;
        Object::Create("bar", row)->AddComponent<Image>()->object->GetComponent<Rect>()->weight = 1;
        Object::Create("button", row)->AddComponent<Button>()->SetText("Upgrade");
    }
    return page;
}

void AFrameOfAStillPage(benchmark::State& state) {
    const Ref<Object> page = BusyPage();
    // The first frame after building runs untimed, so what a new page needs only once stays out of
    // the figure.
    World::Frame();
    for (auto _ : state) World::Frame();
    DestroyAtOnce(page);
}
BENCHMARK(AFrameOfAStillPage)->Unit(benchmark::kMicrosecond);

// As in a fight, where something comes or goes in every frame.
void AFrameOfAPageWhileTheWorldChanges(benchmark::State& state) {
    const Ref<Object> page = BusyPage(), elsewhere = Object::Create("elsewhere");
    for (auto _ : state) {
        // Flips on every iteration, so each timed frame follows exactly one change.
        elsewhere->SetActive(!elsewhere->ActiveSelf());
        World::Frame();
    }
    DestroyAtOnce(page);
    DestroyAtOnce(elsewhere);
}
BENCHMARK(AFrameOfAPageWhileTheWorldChanges)->Unit(benchmark::kMicrosecond);

}  // namespace
