#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/core/Object.h"
#include "engine/motion/Clip.h"
#include "engine/motion/MotionValue.h"

namespace engine {

// The parts of one object that clips move, and how they were before any did. Used by animators and clip players.
class Posing {
public:
    explicit Posing(const Ref<Object>& root) : root(root) {}

    // Values of all parts, by the order in which they were bound: as clips mean them, a rotation as a quaternion.
    using Pose = std::vector<glm::vec4>;

    void Bind(const std::shared_ptr<const Clip>& clip);
    void Rest(Pose& pose) const;
    // Sets what the clip moves, mixed by the share with what the pose holds.
    void Mix(Pose& pose, const Clip& clip, double seconds, float share = 1) const;
    void Mix(Pose& pose, const Pose& over, float share) const;
    void Show(const Pose& pose) const;
    void Show(const Clip& clip, double seconds) const;  // touches only what the clip moves

private:
    enum class Kind { Position, Rotation, Scale, Active, Place, Value };
    struct Part {
        Ref<Object> object;
        Kind kind;
        std::optional<MotionValue::Access> value;
        glm::vec4 rest;  // what its object had
    };
    struct Binding {
        std::shared_ptr<const Clip> clip;
        std::vector<int> parts;  // for each track; -1: the object has no such part
    };
    int Find(const Clip::Part& wanted);
    const Binding* Of(const Clip& clip) const;
    glm::vec4 Blend(const Part& part, const glm::vec4& from, const glm::vec4& to, float share) const;
    void Set(const Part& part, const glm::vec4& value) const;
    static glm::vec4 Neutral(const Part& part);

    Ref<Object> root;
    std::vector<Part> parts;
    std::vector<Binding> bindings;
};

}  // namespace engine
