#include "engine/drawing/Particles.h"

#include "engine/Engine.h"
#include "engine/drawing/Choice.h"

namespace engine {

static const ComponentType& type = ComponentType::Register<Particles>("Particles");

template <class F>
void Particles::WithChildren(F&& call) {
    for (const Ref<Particles>& each : object->GetComponentsInChildren<Particles>()) call(*each);
}

void Particles::Play() {
    WithChildren([](Particles& each) { each.Begin(); });
}
void Particles::Stop() {
    WithChildren([](Particles& each) { each.End(); });
}
void Particles::StopAndClear() {
    Stop();
    Clear();
}
void Particles::Clear() {
    WithChildren([](Particles& each) {
        const bool goesOn = each.IsEmitting();
        each.runs.clear();
        each.places.clear();
        if (goesOn) each.Begin();
    });
}

void Particles::Begin() {
    if (loop && IsEmitting()) return;
    std::erase_if(runs, [&](const Run& run) { return LastDeath(run) < Time::now; });
    if (!runs.empty()) runs.back().end = std::min(runs.back().end, Time::now);
    const double start = Time::now + delay;
    runs.push_back({start, loop ? 1e30 : start + duration, static_cast<std::uint32_t>(Random::drawing.Next())});
}

void Particles::End() {
    if (!runs.empty()) runs.back().end = std::min(runs.back().end, Time::now);
}

double Particles::LastDeath(const Run& run) const { return std::max(run.start, run.end) + lifetime.y; }

bool Particles::IsPlaying() const { return !runs.empty() && LastDeath(runs.back()) > Time::now; }
bool Particles::IsEmitting() const { return !runs.empty() && runs.back().end > Time::now; }

void Particles::SetPlaces(std::vector<glm::vec3> at, const glm::vec3& sizeOfEach) {
    places = std::move(at);
    placeSize = sizeOfEach;
}

void Particles::OnEnable() {
    Renderer::OnEnable();
    runs.clear();
    track.clear();
    if (playOnStart) Begin();
}

void Particles::OnDisable() {
    Renderer::OnDisable();
    runs.clear();
}

void Particles::OnLateUpdate() {
    if (!stays || !IsPlaying()) return;
    std::size_t old = 0;
    while (old + 1 < track.size() && track[old + 1].time < Time::now - lifetime.y) ++old;
    track.erase(track.begin(), track.begin() + static_cast<std::ptrdiff_t>(old));
    track.push_back({Time::now, object->Position()});
}

void Particles::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("duration", duration);
    fields("loop", loop);
    fields("playOnStart", playOnStart);
    fields("delay", delay);
    fields("rate", rate);
    fields("burst", burst);
    fields("lifetime", lifetime);
    fields("speed", speed);
    fields("size", size);
    fields("turn", turn);
    fields("spin", spin);
    DescribeChoice(fields, "kind", kind, {"Dot", "Spark", "Puff", "Ring", "Star", "Leaf", "Drop", "Flame", "Slash", "Shard", "Heart", "Plus", "Note"});
    DescribeChoice(fields, "source", source, {"Point", "Sphere", "Circle", "Cone", "Box"});
    fields("extent", extent);
    fields("angle", angle);
    fields("gravity", gravity);
    fields("drag", drag);
    fields("colours", colours);
    fields("sizes", sizes);
    fields("glow", glow);
    fields("stretch", stretch);
    fields("stays", stays);
    fields.Call("Play", &Particles::Play);
    fields.Call("Stop", &Particles::Stop);
    fields.Call("Clear", &Particles::Clear);
    fields.Call("StopAndClear", &Particles::StopAndClear);
}

} // namespace engine
