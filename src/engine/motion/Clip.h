#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/motion/Ease.h"
#include "engine/records/Fields.h"

namespace engine {

// How one value of a part moves: by keys, or for ever by a wave or a spin. docs/motion.md tells how it is written.
struct Track {
    struct Key {
        float at = 0;  // seconds
        glm::vec4 to{0};
        Ease ease = Ease::InOutSine;  // on the way to it
    };
    std::vector<Key> keys;
    glm::vec4 wave{0};  // swings out to both sides by this
    glm::vec4 spin{0};  // degrees each second
    float period = 1;   // seconds of a whole swing
    float phase = 0;    // 0 to 1 of the period

    glm::vec4 At(double seconds) const;
};

// A short motion of an object and the parts below it.
struct Clip {
    struct Part {
        std::string path;   // of the child; "self": the object
        std::string value;  // "position", "rotation", "scale", "active", or the name of a MotionValue
        Track track;
    };
    struct Event {
        float at = 0;      // seconds
        std::string call;  // an operation of any component of the object
        Value argument;
    };
    std::string name;
    float length = 0;  // seconds; when it isn't written, up to the last key or event
    bool loop = false;
    std::vector<Part> parts;
    std::vector<Event> events;  // in their order

    void Describe(Fields& f);
    // What is due when the clip goes on from one moment to another, both in seconds since its start and growing past
    // its length when it loops. Backwards too. BEFORE lets those at the very start be due.
    static constexpr double BEFORE = -0.01;
    std::vector<const Event*> EventsBetween(double from, double to) const;
    // What a part shows then. In a loop the keys begin anew, while waves and spins go on.
    glm::vec4 ValueOf(const Part& part, double seconds) const;
};

// The motions of a kind of model or view, each under its name: a file in content/clips.
struct ClipSet : Asset {
    OrderedMap<std::string, std::shared_ptr<Clip>> clips;

    std::shared_ptr<const Clip> Named(std::string_view name) const;  // none when it is missing
    void Describe(Fields& f);
    static bool Expand(const Value& written, Value& whole);
};

}  // namespace engine
