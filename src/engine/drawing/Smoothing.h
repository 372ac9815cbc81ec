#pragma once

#include <cstdint>

#include <glm/mat4x4.hpp>

#include "engine/core/Ref.h"

namespace engine {

class Object;

// Pictures between two frames: things are shown on their way from where they were to where they are.
struct Smoothing {
    static inline bool on = false;  // in a window, whose pictures don't keep to the frames
    static inline float share = 1;  // of the way, 0 to 1

    // Where a thing is shown. Call it at least once a picture.
    const glm::mat4& At(const Object& object);

private:
    glm::mat4 before{1}, now{1}, shown{1};
    std::int64_t frame = -100, gap = 1;  // of `now`, and from `before` to it
    std::uint32_t version = 0;
    bool moves = false;
};

}  // namespace engine
