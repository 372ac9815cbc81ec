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
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
    };
    std::vector<State> states;
    float weight = 1;

    int current = -1;  // before its first frame: none
    double time = 0;   // plays of the clip
    int wanted = -1;   // by Play
    double wantedTime = 0;
    int previous = -1;  // whose pose fades
    double previousTime = 0;
    float blend = 0, blended = 0;  // seconds
};

// --- Controller ---

std::shared_ptr<const Clip> Animator::ClipOf(const AnimatorController::State& state) const {
    const std::string& name = state.clip.empty() ? state.name : state.clip;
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
            layer.states[i].clip = ClipOf(layer.authored->states[i]);
            posing->Bind(layer.states[i].clip);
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
        layer.current = layer.previous = layer.wanted = -1;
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
    return layer.states[index].clip ? pace / layer.states[index].clip->length : pace;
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
    return at && at->previous >= 0;
}

int Animator::LayerCount() const { return layers ? static_cast<int>(layers->size()) : 0; }

float Animator::LayerWeight(int layer) const {
    const Layer* at = At(layer);
    return at ? at->weight : 0;
}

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

bool Animator::Take(Layer& layer, const std::vector<Transition>& transitions, bool toItself) {
    for (const Transition& transition : transitions) {
        if (!toItself && transition.target == layer.current) continue;
        if (transition.after >= 0 && layer.time < transition.after - 1e-4) continue;
        const bool holds = std::all_of(transition.conditions.begin(), transition.conditions.end(), [&](const auto& condition) {
            return Holds(condition, values[static_cast<std::size_t>(condition.parameter)]);
        });
        if (!holds) continue;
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
    layer.previous = blend > 0 ? layer.current : -1;
    layer.previousTime = layer.time;
    layer.blend = blend;
    layer.blended = 0;
    layer.current = next;
    layer.time = time;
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
    if (layer.previous >= 0) {
        layer.previousTime += step;
        layer.blended += static_cast<float>(delta);
        if (layer.blended >= layer.blend) layer.previous = -1;
    }
    if (state.clip && !state.clip->events.empty()) {
        const void* running = layers.get();
        const std::shared_ptr<const Clip> clip = state.clip;
        const double start = from <= 0 && step > 0 ? Clip::BEFORE : from * clip->length;
        for (const Clip::Event* event : clip->EventsBetween(start, layer.time * clip->length)) Motions::Tell(object, *event);
        if (layers.get() != running || !IsActive()) return;
    }
    if (Take(layer, layer.authored->fromAny, false) ||
        Take(layer, layer.authored->states[static_cast<std::size_t>(layer.current)].transitions, true))
        return;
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
    const auto mix = [&](Posing::Pose& into, const Layer& layer, int state, double time) {
        const std::shared_ptr<const Clip>& clip = layer.states[static_cast<std::size_t>(state)].clip;
        if (clip) posing->Mix(into, *clip, clip->Wrapped(time * clip->length), layer.weight);
    };
    posing->Rest(pose);
    for (const Layer& layer : *layers) {
        if (layer.current < 0 || layer.weight <= 0) continue;
        if (layer.previous < 0) {
            mix(pose, layer, layer.current, layer.time);
            continue;
        }
        next = pose;
        mix(pose, layer, layer.previous, layer.previousTime);
        mix(next, layer, layer.current, layer.time);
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
