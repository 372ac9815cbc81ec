#include "engine/motion/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/Motions.h"
#include "engine/motion/Posing.h"

namespace engine {

namespace {
REGISTER(Animator);
}

struct Animator::Layer {
    const AnimatorController::Layer* authored = nullptr;
    struct State {
        std::shared_ptr<const Clip> clip;
        std::vector<std::shared_ptr<const Clip>> variants;
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
        double Length() const { return clip ? clip->length : 1; }  // seconds of a play
    };
    struct Playing {
        std::shared_ptr<const Clip> clip;
        double seconds = 0;
    };
    std::vector<State> states;
    float weight = 1;

    int current = -1;  // before its first frame: none
    double time = 0;   // plays of the clip
    int wanted = -1;   // by Play
    double wantedTime = 0;
    Playing shown, fading;
    float blend = 0, blended = 0;  // seconds of the fade, and how many of them are over
    bool IsBlending() const { return blended < blend; }
};

// --- Controller ---

std::shared_ptr<const Clip> Animator::ClipNamed(const std::string& name) const {
    if (clips)
        if (std::shared_ptr<const Clip> own = clips->Named(name)) return own;
    return controller->ClipNamed(name);
}

void Animator::Prepare() {
    if (posing && prepared == controller && preparedClips == clips) return;
    const bool sameStates = prepared == controller;
    prepared = controller;
    preparedClips = clips;
    if (!posing) posing = std::make_shared<Posing>(object);
    if (!sameStates) {
        layers = std::make_shared<std::vector<Layer>>();
        values.clear();
        if (!controller) return;
        for (const AnimatorController::Parameter& parameter : controller->parameters) values.push_back(parameter.initial);
        for (const AnimatorController::Layer& authored : controller->layers) {
            Layer& layer = layers->emplace_back();
            layer.authored = &authored;
            layer.weight = authored.weight;
            for (const AnimatorController::State& state : authored.states) {
                layer.states.emplace_back();
                for (const std::shared_ptr<StateBehaviour>& behaviour : state.behaviours)
                    layer.states.back().behaviours.push_back(behaviour->Copy());
            }
        }
    }
    if (!layers) return;
    for (Layer& layer : *layers)
        for (std::size_t i = 0; i < layer.states.size(); ++i) {
            const AnimatorController::State& authored = layer.authored->states[i];
            Layer::State& state = layer.states[i];
            state.clip = ClipNamed(authored.clip.empty() ? authored.name : authored.clip);
            if (!state.clip && !authored.clip.empty())
                Log::Fault("content: " + object->Path() + ": the animator's state " + authored.name + " has no clip " + authored.clip);
            posing->Bind(state.clip);
            state.variants.clear();
            for (const auto& variant : authored.variants) posing->Bind(state.variants.emplace_back(ClipNamed(variant.clip)));
        }
}

void Animator::SetController(std::shared_ptr<AnimatorController> next) {
    if (next == controller) return;
    controller = std::move(next);
    Prepare();
}

void Animator::Reset() {
    for (std::size_t i = 0; i < values.size(); ++i) values[i] = prepared->parameters[i].initial;
    if (!layers) return;
    for (Layer& layer : *layers) {
        layer.current = layer.wanted = -1;
        layer.blend = 0;
        layer.weight = layer.authored->weight;
    }
}

void Animator::Restart() {
    Prepare();
    Reset();
}

void Animator::Rebind() {
    posing.reset();
    Prepare();
}

// --- Parameters ---

bool Animator::Has(std::string_view name) const { return controller && controller->ParameterNamed(name) >= 0; }

float Animator::Get(std::string_view name) const {
    const int index = controller ? controller->ParameterNamed(name) : -1;
    if (index < 0) return 0;
    return prepared == controller ? values[static_cast<std::size_t>(index)]
                                  : controller->parameters[static_cast<std::size_t>(index)].initial;
}

void Animator::Set(std::string_view name, float value) {
    const int index = controller ? controller->ParameterNamed(name) : -1;
    if (index < 0) return;
    Prepare();
    values[static_cast<std::size_t>(index)] = value;
}

// --- States ---

void Animator::Play(std::string_view state, float time, int layer) {
    if (!controller) return;
    Prepare();
    Layer* at = At(layer);
    const int index = at ? at->authored->StateNamed(state) : -1;
    if (index < 0) return;
    at->wanted = index;
    at->wantedTime = time;
}

Animator::Layer* Animator::At(int layer) const {
    return layer >= 0 && layer < LayerCount() ? &(*layers)[static_cast<std::size_t>(layer)] : nullptr;
}

// Plays of the present state's clip in a second.
double Animator::PaceOf(const Layer& layer) const {
    const auto index = static_cast<std::size_t>(layer.current);
    const AnimatorController::State& state = layer.authored->states[index];
    double pace = static_cast<double>(speed) * state.speed;
    if (state.speedParameter >= 0) pace *= values[static_cast<std::size_t>(state.speedParameter)];
    return pace / layer.states[index].Length();
}

StateInfo Animator::InfoOf(const Layer& layer) const {
    if (layer.current < 0) return {};
    const double pace = std::abs(PaceOf(layer));
    return {layer.authored->states[static_cast<std::size_t>(layer.current)].name, static_cast<float>(layer.time),
            pace > 0 ? static_cast<float>(1 / pace) : 1e9f, static_cast<int>(&layer - layers->data())};
}

StateInfo Animator::State(int layer) const {
    const Layer* at = At(layer);
    return at ? InfoOf(*at) : StateInfo();
}

bool Animator::IsBlending(int layer) const {
    const Layer* at = At(layer);
    return at && at->IsBlending();
}

int Animator::LayerCount() const { return layers ? static_cast<int>(layers->size()) : 0; }

void Animator::SetLayerWeight(int layer, float weight) {
    Prepare();
    if (Layer* at = At(layer)) at->weight = std::clamp(weight, 0.f, 1.f);
}

// --- A frame ---

namespace {
using Transition = AnimatorController::Transition;

bool Holds(const AnimatorController::Condition& condition, float value) {
    using Test = AnimatorController::Condition::Test;
    switch (condition.test) {
        case Test::Above: return value > condition.value;
        case Test::Below: return value < condition.value;
        case Test::Equal: return value == condition.value;
        case Test::Unequal: return value != condition.value;
        case Test::Set: return value != 0;
        default: return value == 0;
    }
}

template <class F> void EachBehaviour(const std::vector<std::shared_ptr<StateBehaviour>>& behaviours, const Ref<Object>& object, F call) {
    for (const std::shared_ptr<StateBehaviour>& behaviour : behaviours)
        if (!behaviour->Removed() && object) World::Try(object, [&] { call(*behaviour); });
}
}  // namespace

bool Animator::IsOpen(const Layer& layer, const Transition& transition) const {
    constexpr double ROUNDING = 1e-4;  // plays
    const auto index = static_cast<std::size_t>(layer.current);
    const float lasts = layer.authored->states[index].lasts;
    const double end = lasts > 0 ? lasts / layer.states[index].Length() : 1;
    if (transition.after >= 0 && layer.time < transition.after - ROUNDING) return false;
    if (transition.atEnd && layer.time < end - ROUNDING) return false;
    return std::ranges::all_of(transition.conditions, [&](const auto& condition) {
        return Holds(condition, values[static_cast<std::size_t>(condition.parameter)]);
    });
}

void Animator::Show(Layer& layer, float blend, bool anew) {
    const auto index = static_cast<std::size_t>(layer.current);
    const std::vector<AnimatorController::Variant>& variants = layer.authored->states[index].variants;
    const auto open = std::ranges::find_if(variants, [&](const auto& variant) { return IsOpen(layer, variant.when); });
    const Layer::State& state = layer.states[index];
    const std::shared_ptr<const Clip>& clip = open == variants.end() ? state.clip : state.variants[open - variants.begin()];
    if (!anew && clip == layer.shown.clip) return;
    layer.fading = std::exchange(layer.shown, {clip, anew ? layer.time * state.Length() : 0});
    layer.blend = blend;
    layer.blended = 0;
}

bool Animator::Take(Layer& layer, const std::vector<Transition>& transitions, bool toItself) {
    for (const Transition& transition : transitions) {
        if ((!toItself && transition.target == layer.current) || !IsOpen(layer, transition)) continue;
        for (const auto& condition : transition.conditions)
            if (controller->parameters[static_cast<std::size_t>(condition.parameter)].kind == AnimatorController::Kind::Trigger)
                values[static_cast<std::size_t>(condition.parameter)] = 0;
        Enter(layer, transition.target, 0, transition.blend);
        return true;
    }
    return false;
}

void Animator::Enter(Layer& layer, int next, double time, float blend) {
    const void* running = layers.get();
    if (layer.current >= 0) {
        const StateInfo old = InfoOf(layer);
        EachBehaviour(layer.states[static_cast<std::size_t>(layer.current)].behaviours, object,
                      [&](StateBehaviour& behaviour) { behaviour.OnExit(*this, old); });
        if (layers.get() != running || !IsActive()) return;
    }
    layer.current = next;
    layer.time = time;
    Show(layer, blend, /*anew=*/true);
    const StateInfo now = InfoOf(layer);
    EachBehaviour(layer.states[static_cast<std::size_t>(next)].behaviours, object,
                  [&](StateBehaviour& behaviour) { behaviour.OnEnter(*this, now); });
}

void Animator::AdvanceLayer(Layer& layer, double delta) {
    if (layer.wanted >= 0) {
        Enter(layer, std::exchange(layer.wanted, -1), layer.wantedTime, 0);
        return;
    }
    if (layer.current < 0) {
        Enter(layer, 0, 0, 0);
        return;
    }
    const double step = delta * PaceOf(layer);
    const Layer::State& state = layer.states[static_cast<std::size_t>(layer.current)];
    const double from = layer.time;
    layer.time += step;
    layer.shown.seconds += step * state.Length();
    layer.fading.seconds += step * state.Length();
    layer.blended += static_cast<float>(delta);
    if (state.clip && !state.clip->events.empty()) {
        const void* running = layers.get();
        const std::shared_ptr<const Clip> clip = state.clip;
        const double start = from <= 0 && step > 0 ? Clip::BEFORE : from * clip->length;
        for (const Clip::Event* event : clip->EventsBetween(start, layer.time * clip->length)) Motions::Tell(object, *event);
        if (layers.get() != running || !IsActive()) return;
        if (layer.current < 0) return AdvanceLayer(layer, 0);  // an event has restarted it
    }
    if (Take(layer, layer.authored->fromAny, false) ||
        Take(layer, layer.authored->states[static_cast<std::size_t>(layer.current)].transitions, true))
        return;
    constexpr float VARIANT_BLEND = 0.1f;  // seconds
    Show(layer, VARIANT_BLEND, /*anew=*/false);
    const StateInfo now = InfoOf(layer);
    EachBehaviour(state.behaviours, object, [&](StateBehaviour& behaviour) { behaviour.OnUpdate(*this, now); });
}

void Animator::Advance(double delta) {
    if (!controller) return;
    Prepare();
    // A behaviour may switch the controller: what runs now stays in memory until it returns.
    const std::shared_ptr<AnimatorController> running = controller;
    const std::shared_ptr<std::vector<Layer>> runningLayers = layers;
    for (Layer& layer : *runningLayers) {
        AdvanceLayer(layer, delta);
        if (layers != runningLayers || !IsActive()) return;
    }
    Pose();
}

void Animator::Pose() {
    static Posing::Pose pose, next;
    const auto mix = [&](Posing::Pose& into, const Layer& layer, const Layer::Playing& playing) {
        if (playing.clip) posing->Mix(into, *playing.clip, playing.seconds, layer.weight);
    };
    posing->Rest(pose);
    for (const Layer& layer : *layers) {
        if (layer.current < 0 || layer.weight <= 0) continue;
        if (!layer.IsBlending()) {
            mix(pose, layer, layer.shown);
            continue;
        }
        next = pose;
        mix(pose, layer, layer.fading);
        mix(next, layer, layer.shown);
        posing->Mix(pose, next, layer.blended / layer.blend);
    }
    posing->Show(pose);
}

// --- Life ---

// Parts rest as they were built, before anybody moves them.
void Animator::OnCreate() { Prepare(); }

void Animator::OnEnable() { Motions::Add(*this); }

void Animator::OnDisable() {
    Motions::Remove(*this);
    if (!keepsState) Reset();
}

void Animator::Describe(Fields& f) {
    FIELDS(controller);
    Component::Describe(f);
    FIELDS(clips, avatar, speed, realTime, keepsState);
}

}  // namespace engine
