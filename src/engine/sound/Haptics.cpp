#include "engine/sound/Haptics.h"

#include <algorithm>
#include <array>

namespace engine {

void Haptics::Rumble(float amplitude, float frequency, float seconds) {
    if (!enabled || !device) return;
    const float strength = std::clamp(amplitude, 0.f, 1.f), sharpness = std::clamp(frequency, 0.f, 1.f);
    device(strength * (1 - sharpness * 0.7f), strength * (0.3f + sharpness * 0.7f), seconds);
}

void Haptics::Emphasis(float amplitude, float frequency) { Rumble(amplitude, frequency, 0.06f); }

void Haptics::Play(Preset preset) {
    struct Pulse {
        float amplitude, frequency, seconds;
    };
    static constexpr std::array<Pulse, 9> PULSES{{{0.3f, 0.9f, 0.03f},
                                                  {0.6f, 0.7f, 0.18f},
                                                  {0.7f, 0.5f, 0.22f},
                                                  {0.9f, 0.3f, 0.3f},
                                                  {0.35f, 0.6f, 0.05f},
                                                  {0.6f, 0.5f, 0.07f},
                                                  {0.95f, 0.3f, 0.1f},
                                                  {0.8f, 1.f, 0.04f},
                                                  {0.5f, 0.1f, 0.09f}}};
    const Pulse& pulse = PULSES.at(static_cast<std::size_t>(preset));
    Rumble(pulse.amplitude, pulse.frequency, pulse.seconds);
}

}  // namespace engine
