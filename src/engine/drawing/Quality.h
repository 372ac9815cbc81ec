#pragma once

namespace engine {

// How much the device is asked to draw.
class Quality {
public:
    static constexpr int HIGH = 6;  // shadows and full resolution
    static constexpr int LOW = 7;   // neither

    static inline int level = HIGH;
    // 0 to 3: how far a window simplifies its pictures, because the device can't keep up with them.
    static inline int relief = 0;

    static bool IsHigh() { return level != LOW; }
    static bool HasShadows() { return IsHigh() && relief < 2; }
    static constexpr int SAMPLES = 4;                                                             // of each pixel, for smooth edges
    static float Sharpness() { return relief == 3 ? 0.5f : IsHigh() && relief < 1 ? 1 : 0.75f; }  // share of the pixels across
};

}  // namespace engine
