#pragma once

#include <functional>

namespace engine {

// Short pulses in the player's hand: a gamepad's rumble, or nothing.
class Haptics {
public:
    enum class Preset { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact, SoftImpact };

    static inline bool enabled = true;

    static void Play(Preset preset);
    // One pulse. Both 0 (weak, dull) to 1 (strong, sharp); what is beyond counts as the end.
    static void Emphasis(float amplitude, float frequency);
    static void Rumble(float amplitude, float frequency, float seconds);

    // Set by the host that has a device: strength of the low and the high motor, 0 to 1.
    static inline std::function<void(float low, float high, float seconds)> device;
};

}  // namespace engine
