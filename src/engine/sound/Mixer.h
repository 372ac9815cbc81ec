#pragma once

#include <string>
#include <string_view>

namespace engine {

// Two outputs, each with its own volume: music and effects.
class Mixer {
public:
    enum class Group { Effects, Music };

    // By the names of their volumes, "volSFX" and "volMusic", in decibels: -80 and less is silence.
    static void Set(std::string_view name, float decibels);
    static float Get(std::string_view name);
    static float Gain(Group group);  // 0 silence, 1 as recorded
};

}  // namespace engine
