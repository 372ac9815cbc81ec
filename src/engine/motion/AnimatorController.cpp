#include "engine/motion/AnimatorController.h"

#include <algorithm>

#include "engine/content/Content.h"

namespace engine {

namespace {
const ContentType<AnimatorController> controllers("animators");

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

template <class T> int IndexNamed(const std::vector<T>& all, std::string_view name) {
    const auto found = std::find_if(all.begin(), all.end(), [name](const T& entry) { return entry.name == name; });
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}
}  // namespace

void AnimatorController::State::Describe(Fields& f) {
    FIELDS(clip, speed, lasts, speedBy);
    f("to", writtenTransitions);
    f("shows", writtenVariants);
    FIELDS(behaviours);
}

// {"CastBehaviour": {…}, "SetBoolBehaviour": [{…}, {…}]} becomes a list whose entries name their kind.
bool AnimatorController::State::Expand(const Value& written, Value& whole) {
    const Value* behaviours = written.Find("behaviours");
    if (!behaviours || !behaviours->IsObject()) return false;
    Value list = Value::EmptyArray();
    for (const auto& [kind, fields] : behaviours->Fields())
        for (const Value& one : fields.IsArray() ? fields.Items() : Value::Array{fields}) {
            Value entry = one.IsObject() ? one : Value::EmptyObject();
            entry.Set("behaviour", kind);
            list.Items().push_back(std::move(entry));
        }
    whole = written;
    whole.Set("behaviours", std::move(list));
    return true;
}

int AnimatorController::Layer::StateNamed(std::string_view wanted) const { return IndexNamed(states, wanted); }
int AnimatorController::ParameterNamed(std::string_view wanted) const { return IndexNamed(parameters, wanted); }

std::shared_ptr<const Clip> AnimatorController::ClipNamed(std::string_view wanted) const {
    for (const std::shared_ptr<ClipSet>& set : clips)
        if (set)
            if (std::shared_ptr<const Clip> found = set->Named(wanted)) return found;
    return nullptr;
}

void AnimatorController::Layer::Describe(Fields& f) {
    OrderedMap<std::string, State> written;
    FIELDS(name, weight);
    f("states", written);
    f("any", writtenFromAny);
    if (!f.Reading()) return;
    states.clear();
    for (auto& [key, state] : written) {
        states.push_back(std::move(state));
        states.back().name = key;
    }
}

void AnimatorController::Describe(Fields& f) {
    Value writtenParameters;
    std::vector<Layer> more;
    Layer base;
    FIELDS(clips, source);
    f("parameters", writtenParameters);
    base.Describe(f);  // the first layer stands in the file itself
    f("layers", more);
    if (!f.Reading()) return;
    parameters.clear();
    if (writtenParameters.IsObject())
        for (const auto& [name, initial] : writtenParameters.Fields()) {
            if (initial.IsText()) parameters.push_back({name, Kind::Trigger});
            else if (initial.IsBool()) parameters.push_back({name, Kind::Bool, initial.Bool() ? 1.f : 0.f});
            else parameters.push_back({name, Kind::Number, static_cast<float>(initial.Fraction())});
        }
    if (base.states.empty()) throw std::runtime_error("an animator needs a state");
    base.name = "Base";
    base.weight = 1;
    layers.clear();
    layers.push_back(std::move(base));
    for (Layer& layer : more) layers.push_back(std::move(layer));
    for (Layer& layer : layers) Link(layer);
}

void AnimatorController::Link(Layer& layer) {
    if (layer.states.empty()) throw std::runtime_error("the layer " + layer.name + " needs a state");
    for (State& state : layer.states) {
        state.transitions = TransitionsFrom(state.writtenTransitions, layer);
        if (state.writtenVariants.IsObject())
            for (const auto& [clip, when] : state.writtenVariants.Fields()) state.variants.push_back({clip, TransitionFrom(when)});
        if (state.speedBy.empty()) continue;
        state.speedParameter = ParameterNamed(state.speedBy);
        if (state.speedParameter < 0)
            throw std::runtime_error("the state " + state.name + " is sped by " + state.speedBy + ", which is no parameter");
    }
    layer.fromAny = TransitionsFrom(layer.writtenFromAny, layer);
}

// {"Run": "WalkSpeed > 0.1", "Hit": ["Hurt", {"if": "Stun", "blend": 0}]}: any of a list will do.
std::vector<AnimatorController::Transition> AnimatorController::TransitionsFrom(const Value& written, const Layer& layer) const {
    std::vector<Transition> transitions;
    if (written.IsNull()) return transitions;
    for (const auto& [target, ways] : written.Fields()) {
        const int index = layer.StateNamed(target);
        if (index < 0) throw std::runtime_error("there is no state " + target + " to go to");
        for (const Value& way : ways.IsArray() ? ways.Items() : Value::Array{ways}) {
            transitions.push_back(TransitionFrom(way));
            transitions.back().target = index;
        }
    }
    return transitions;
}

AnimatorController::Transition AnimatorController::TransitionFrom(const Value& written) const {
    Transition transition;
    if (written.IsText()) {
        AddConditions(written.Text(), transition);
        return transition;
    }
    if (const Value* conditions = written.Find("if")) AddConditions(conditions->Text(), transition);
    if (const Value* after = written.Find("after")) transition.after = static_cast<float>(after->Fraction());
    if (const Value* blend = written.Find("blend")) transition.blend = static_cast<float>(blend->Fraction());
    return transition;
}

// "Attack and Count > 2 and end"
void AnimatorController::AddConditions(std::string_view text, Transition& transition) const {
    using Test = Condition::Test;
    constexpr std::pair<std::string_view, Test> TESTS[] = {
        {"!=", Test::Unequal}, {"==", Test::Equal}, {"=", Test::Equal}, {">", Test::Above}, {"<", Test::Below}};
    while (!text.empty()) {
        const std::size_t next = text.find(" and ");
        std::string_view part = Trimmed(text.substr(0, next));
        text = next == std::string_view::npos ? std::string_view() : text.substr(next + 5);
        if (part == "end") {
            transition.atEnd = true;
            continue;
        }
        Condition condition;
        for (const auto& [sign, test] : TESTS) {
            const std::size_t at = part.find(sign);
            if (at == std::string_view::npos) continue;
            condition.test = test;
            condition.value = static_cast<float>(Value::Parse(Trimmed(part.substr(at + sign.size()))).Fraction());
            part = Trimmed(part.substr(0, at));
            break;
        }
        if (part.starts_with('!')) {
            condition.test = Test::Unset;
            part = Trimmed(part.substr(1));
        }
        condition.parameter = ParameterNamed(part);
        if (condition.parameter < 0) throw std::runtime_error("there is no parameter " + std::string(part));
        transition.conditions.push_back(condition);
    }
}

}  // namespace engine
