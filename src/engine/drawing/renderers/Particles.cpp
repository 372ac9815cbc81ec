#include "engine/drawing/renderers/Particles.h"

#include "engine/Engine.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/models/Material.h"

namespace engine {

REGISTER(Particles);

template <class F> void Particles::WithChildren(F&& call) {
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

namespace {
// A number from 0 to 1 that a particle keeps for life.
float Fate(std::uint32_t seed, std::uint32_t which) {
    std::uint32_t hash = seed * 747796405u + which * 2891336453u + 277803737u;
    hash = ((hash >> ((hash >> 28) + 4)) ^ hash) * 277803737u;
    return static_cast<float>((hash >> 22 ^ hash) & 0xFFFFFF) / 16777215.f;
}
float FigureOf(Particles::Kind kind) {
    return static_cast<float>(static_cast<int>(kind) + static_cast<int>(DrawList::Figure::FirstParticle));
}
float Between(const glm::vec2& ends, float share) { return ends.x + (ends.y - ends.x) * share; }

template <class T> T Along(const std::vector<T>& values, float share) {
    if (values.empty()) return T(1);
    const float at = share * static_cast<float>(values.size() - 1);
    const auto first = static_cast<std::size_t>(at);
    if (first + 1 >= values.size()) return values.back();
    return values[first] + (values[first + 1] - values[first]) * (at - static_cast<float>(first));
}
}  // namespace

glm::vec3 Particles::PlaceAt(double when) const {
    for (std::size_t i = track.size(); i-- > 1;)
        if (track[i - 1].time <= when) {
            const auto share = static_cast<float>((when - track[i - 1].time) / std::max(track[i].time - track[i - 1].time, 1e-6));
            return glm::mix(track[i - 1].position, track[i].position, std::min(share, 1.f));
        }
    return track.empty() ? object->Position() : track.front().position;
}

void Particles::AddOne(DrawList& list, std::uint32_t seed, double birth) {
    const float life = Between(lifetime, Fate(seed, 0)), age = static_cast<float>(list.time - birth);
    if (age < 0 || age >= life) return;
    const float share = age / life;

    glm::vec3 offset(0), way(0, 1, 0);
    const float around = Fate(seed, 1) * 6.2831853f, height = Fate(seed, 2) * 2 - 1, level = std::sqrt(std::max(1 - height * height, 0.f));
    const glm::vec3 ball(level * std::sin(around), height, level * std::cos(around));
    if (source == Source::Sphere) {
        way = ball;
        offset = ball * extent * std::cbrt(Fate(seed, 3));
    } else if (source == Source::Circle) {
        way = {std::sin(around), 0, std::cos(around)};
        offset = way * extent;
    } else if (source == Source::Cone) {
        const float tilt = glm::radians(angle) * std::sqrt(Fate(seed, 2));
        way = {std::sin(around) * std::sin(tilt), std::cos(tilt), std::cos(around) * std::sin(tilt)};
        offset = glm::vec3(std::sin(around), 0, std::cos(around)) * extent * Fate(seed, 3);
    } else if (source == Source::Box) {
        offset = extent * (glm::vec3(Fate(seed, 3), Fate(seed, 4), Fate(seed, 5)) * 2.f - 1.f);
    }

    const glm::mat4& world = Place();
    const float scale = glm::length(glm::vec3(world[1]));
    const glm::vec3 origin = stays ? PlaceAt(birth) : glm::vec3(world[3]);
    const float pace = Between(speed, Fate(seed, 6)) * scale;
    const float travelled = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age;
    const glm::vec3 direction = glm::mat3(world) * way / std::max(scale, 1e-5f);
    const glm::vec3 place = origin + glm::mat3(world) * offset + direction * pace * travelled - glm::vec3(0, gravity * age * age / 2, 0);
    const glm::vec3 velocity = direction * pace * (drag > 0 ? std::exp(-drag * age) : 1.f) - glm::vec3(0, gravity * age, 0);

    const float half = Between(size, Fate(seed, 7)) * Along(sizes, share) * scale / 2;
    glm::vec3 right, up;
    if (stretch > 0) {
        const glm::vec3 seen = velocity - list.eye.forward * glm::dot(velocity, list.eye.forward);
        const float fast = glm::length(seen);
        up = fast > 1e-4f ? seen / fast : list.eye.up;
        right = glm::cross(up, list.eye.forward) * half;
        up *= half + fast * stretch / 2;
    } else {
        const float turned = glm::radians(Between(turn, Fate(seed, 8)) + Between(spin, Fate(seed, 9)) * age);
        if (flat) {
            right = glm::vec3(world[0]) / scale;
            up = glm::vec3(world[2]) / scale;
        } else {
            right = list.eye.right;
            up = list.eye.up;
        }
        const glm::vec3 first = right;
        right = (right * std::cos(turned) + up * std::sin(turned)) * half;
        up = (up * std::cos(turned) - first * std::sin(turned)) * half;
    }
    list.AddEffect(
        {place, right, up, {Fate(seed, 10), share, 0, 0}, Along(colours, share) * SharedMaterial()->colour, {FigureOf(kind), glow}});
}

void Particles::CollectRun(DrawList& list, const Run& run) {
    const double since = std::max(list.time - lifetime.y, run.start) - run.start;
    const double until = std::min(list.time, run.end) - run.start;
    if (until < 0 || list.time < run.start) return;
    if (rate > 0)
        for (auto i = static_cast<std::uint32_t>(std::ceil(since * rate)); i <= until * rate; ++i)
            AddOne(list, run.seed + i * 7919u, run.start + i / static_cast<double>(rate));
    if (burst <= 0) return;
    const double round = std::max(duration, 0.02f);
    for (auto n = static_cast<std::uint32_t>(std::ceil(since / round - 1e-6)); n * round <= until + 1e-6; ++n) {
        if (!loop && n > 0) break;
        for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(burst); ++i)
            AddOne(list, run.seed + n * 104729u + i * 7919u + 13u, run.start + n * round);
    }
}

void Particles::Collect(DrawList& list) {
    if (!places.empty()) {
        const glm::mat4& world = Place();
        for (const glm::vec3& at : places)
            list.AddEffect({object->TransformPoint(at),
                            glm::vec3(world[0]) * placeSize.x * 0.5f,
                            glm::vec3(world[2]) * placeSize.z * 0.5f,
                            {0, 0, 0, 0},
                            Along(colours, 0) * SharedMaterial()->colour,
                            {FigureOf(kind), glow}});
        return;
    }
    if (runs.empty() || !list.Sees(object->Position(), 3 + speed.y * lifetime.y + extent.x + extent.z)) return;
    for (const Run& run : runs) CollectRun(list, run);
}

void Particles::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(duration, loop, playOnStart, delay, rate, burst, lifetime, speed, size, turn, spin, kind, source, extent, angle, gravity, drag,
           colours, sizes, glow, stretch, stays, flat);
    CALLS(Play, Stop, Clear, StopAndClear);
}

}  // namespace engine
