#pragma once

#include <string_view>

namespace engine {

// How a motion speeds up and slows down: In starts softly, Out ends softly.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,  // go a little beyond the ends
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
    Step,              // holds the start, then jumps
    InFlash = Linear,  // a single flash goes straight there
};

float Eased(Ease ease, float share);    // of the way, for this share of the time; both 0 to 1, but for the overshoots
Ease EaseNamed(std::string_view name);  // throws for an unknown name

}  // namespace engine
