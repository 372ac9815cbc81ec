#pragma once

#include <cstdint>

namespace engine {

// The clocks of the running game, in seconds. Written by the engine, but for the scale and pictureDelta.
struct Time {
    static constexpr double STEP = 0.02;  // real seconds a frame, game seconds a physics step

    static inline float scale = 1;  // game seconds for each real one
    static inline double now = 0;   // game time since the start
    static inline double real = 0;  // real time since the start, in frames of STEP
    static inline float delta = 0;  // game seconds of this frame; 0 while paused
    static inline std::int64_t frame = 0;
    static inline float pictureDelta = 1 / 60.f;  // measured time between two pictures; no rule may use it
};

}  // namespace engine
