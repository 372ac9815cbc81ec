#pragma once

namespace engine {

// How much the device is asked to draw.
class Quality {
public:
    static constexpr int HIGH = 6;      // shadows, smooth edges, full resolution
    static constexpr int LOW = 7;       // none of them

    static inline int level = HIGH;
    static bool IsHigh() { return level != LOW; }
};

} // namespace engine
