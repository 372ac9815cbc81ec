#pragma once

namespace engine {

// How much the device is asked to draw.
class Quality {
public:
    static constexpr int HIGH = 6;  // shadows and full resolution
    static constexpr int LOW = 7;   // neither

    static inline int level = HIGH;
    // How far a window simplifies its pictures, because the device can't keep up with them.
    static constexpr int PLAIN_RELIEF = 2, MOST_RELIEF = 3;
    static constexpr float GAINS[MOST_RELIEF] = {2.4f, 4, 1.4f};  // times that each step makes a picture of a fight cheaper
    static inline int relief = 0;
    static inline int leastRelief = 0;  // where no graphics card draws, more than plain pictures never pay

    static bool IsHigh() { return level != LOW; }
    static constexpr int SAMPLES = 4;  // of each pixel, for smooth edges
    static int Samples() { return IsHigh() && relief < 1 ? SAMPLES : 1; }
    static bool HasShadows() { return IsHigh() && !IsPlain(); }
    static bool IsPlain() { return relief >= PLAIN_RELIEF; }  // coarse shapes, and the simplest light
    static float Sharpness() { return relief == MOST_RELIEF ? 0.5f : IsHigh() && !IsPlain() ? 1 : 0.75f; }  // share of the pixels across
};

}  // namespace engine
