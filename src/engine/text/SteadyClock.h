#pragma once

#include <optional>

#include "engine/text/DateTime.h"

namespace engine {

// The device's clock as it was set when the game began: it goes on while the device sleeps, whatever the player sets it to meanwhile.
class SteadyClock {
public:
    static DateTime Now();

    // From now on it starts here and runs with the frames, and the device's clock with it; none: they are the system's.
    static void Simulate(std::optional<DateTime> start);
    static bool IsSimulated();
    static inline TimeSpan deviceError;  // so far ahead the player has set the simulated device's clock since then
};

}  // namespace engine
