// How an animator is put together from another one, and a state from a pattern.
#include "engine/content/Content.h"
#include "engine/motion/AnimatorController.h"

namespace engine {

namespace {

// Objects merge member by member, null takes a member away, all else replaces. What uses a pattern begins anew with it.
Value MergedWith(Value base, const Value& change) {
    if (!change.IsObject() || change.Find("use")) return change;
    if (!base.IsObject()) base = Value::EmptyObject();
    for (const auto& [name, value] : change.Fields()) {
        if (value.IsNull()) base.Remove(name);
        else base.Set(name, MergedWith(base[name], value));
    }
    return base;
}

Value WithUsedAnimator(Value written) {
    if (!written.Find("use")) return written;
    const std::string key = written["use"].Text();
    const std::shared_ptr<AnimatorController> used = Content::Get<AnimatorController>(key);
    if (!used) throw std::runtime_error("there is no animator " + key);
    written.Remove("use");
    return MergedWith(used->source, written);
}

Value WithUsedPattern(Value state, const Value& animator, int depth = 0) {
    constexpr int DEEPEST = 16;
    if (!state.Find("use")) return state;
    const std::string name = state["use"].Text();
    const Value* used = animator["patterns"].Find(name);
    if (!used) throw std::runtime_error("there is no pattern " + name);
    if (depth > DEEPEST) throw std::runtime_error("the pattern " + name + " uses itself");
    state.Remove("use");
    return MergedWith(WithUsedPattern(*used, animator, depth + 1), state);
}

// The way into `target` goes before the state's others.
void AddWayByTrigger(Value& states, const std::string& from, const std::string& target) {
    constexpr double BLEND = 0.05;  // seconds
    if (!states.Find(from)) throw std::runtime_error("there is no state " + from + " to come from");
    Value ways = Value::Members{{target, Value::Members{{"if", target}, {"blend", BLEND}}}};
    Value state = states[from];
    state.Set("to", state.Find("to") ? MergedWith(std::move(ways), state["to"]) : std::move(ways));
    states.Set(from, std::move(state));
}

}  // namespace

bool AnimatorController::Expand(const Value& written, Value& whole) {
    if (!written.IsObject() || written.Find("source")) return false;
    Value source = WithUsedAnimator(written);
    Value states = source.Find("states") ? source["states"] : Value::EmptyObject();
    for (auto& [name, state] : states.Fields()) state = WithUsedPattern(state, source);
    source.Set("states", states);
    Value parameters = source.Find("parameters") ? source["parameters"] : Value::EmptyObject();
    std::vector<std::pair<std::string, std::string>> ways;  // from, to
    for (auto& [name, state] : states.Fields()) {
        if (!state.Find("from")) continue;
        for (const Value& from : state["from"].Items()) ways.emplace_back(from.Text(), name);
        if (!parameters.Find(name)) parameters.Set(name, "trigger");
        state.Remove("from");
    }
    for (const auto& [from, to] : ways) AddWayByTrigger(states, from, to);

    whole = source;
    whole.Remove("patterns");
    whole.Set("states", std::move(states));
    whole.Set("parameters", std::move(parameters));
    whole.Set("source", source);
    return true;
}

}  // namespace engine
