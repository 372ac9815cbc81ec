#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Clip.h"
#include "engine/records/Fields.h"

namespace engine {

class StateBehaviour;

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
        int target = 0;                 // -1: back to the first state
        std::vector<Condition> conditions;
        float exitTime = -1;            // plays of the clip that must be over; below 0: any time
        float blend = 0.1f;             // seconds in which the poses mix
        bool toItself = false;          // an "any" transition may start its own state again
    };
    struct BehaviourEntry {
        std::string type;
        std::shared_ptr<const StateBehaviour> authored;
        void Describe(Fields& fields);
    };
    struct State {
        std::string name;
        std::string clip;               // empty: stays at rest, a second long
        float speed = 1;
        int speedParameter = -1;        // multiplies the speed
        std::vector<Transition> transitions;
        std::vector<BehaviourEntry> behaviours;
    };
    struct Layer {
        std::string name;
        float weight = 1;               // of its poses over those of the layers before it
        int first = 0;                  // state
        std::vector<State> states;
        std::vector<Transition> fromAny;
        int StateNamed(std::string_view name) const;    // -1 for an unknown name
    };
    std::vector<Parameter> parameters;
    std::vector<std::shared_ptr<ClipSet>> clipSets;
    std::vector<Layer> layers;

    int ParameterNamed(std::string_view name) const;    // -1 for an unknown name
    void Describe(Fields& fields);
};

} // namespace engine
