#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Clip.h"
#include "engine/motion/StateBehaviour.h"
#include "engine/records/Fields.h"

namespace engine {

// The states of a kind of model and when it passes from one to another: a file in content/animators.
// docs/motion.md tells how it is written.
struct AnimatorController : Asset {
    enum class Kind { Bool, Number, Trigger };
    struct Parameter {
        std::string name;
        Kind kind = Kind::Number;
        float initial = 0;
    };
    struct Condition {
        enum class Test { Above, Below, Equal, Unequal, Set, Unset };
        int parameter = 0;
        Test test = Test::Set;
        float value = 0;
    };
    struct Transition {
        int target = 0;  // state
        std::vector<Condition> conditions;
        float after = -1;    // plays of the clip that must be over; below 0: any time
        bool atEnd = false;  // the state must be over
        float blend = 0.1f;  // seconds in which the poses mix
    };
    // Another clip that a state shows while conditions hold, such as walking for standing.
    struct Variant {
        std::string clip;
        Transition when;
    };
    struct State {
        std::string name;
        std::string clip;  // empty: the one of its own name, if there is any
        float speed = 1;
        float lasts = 0;      // seconds until it is over, at speed 1; 0: one play of its clip
        std::string speedBy;  // a parameter that multiplies the speed
        int speedParameter = -1;
        std::vector<Transition> transitions;
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
        std::vector<Variant> variants;
        Value writtenTransitions, writtenVariants;  // until all states and parameters are known
        void Describe(Fields& f);
        static bool Expand(const Value& written, Value& whole);
    };
    struct Layer {
        std::string name;
        float weight = 1;           // of its poses over those of the layers before it
        std::vector<State> states;  // it starts in the first one
        std::vector<Transition> fromAny;
        int StateNamed(std::string_view name) const;  // -1 for an unknown name
        void Describe(Fields& f);
        Value writtenFromAny;
    };
    std::vector<Parameter> parameters;
    std::vector<std::shared_ptr<ClipSet>> clips;
    std::vector<Layer> layers;
    Value source;  // with its patterns put in, for animators that use this one

    int ParameterNamed(std::string_view name) const;  // -1 for an unknown name
    std::shared_ptr<const Clip> ClipNamed(std::string_view name) const;
    void Describe(Fields& f);
    static bool Expand(const Value& written, Value& whole);

private:
    void Link(Layer& layer);
    std::vector<Transition> TransitionsFrom(const Value& written, const Layer& layer) const;
    Transition TransitionFrom(const Value& written) const;
    void AddConditions(std::string_view text, Transition& transition) const;
};

}  // namespace engine
