#include "engine/motion/Ease.h"

#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>
#include <utility>

namespace engine {

namespace {
constexpr float PI = std::numbers::pi_v<float>;

float Bounce(float t) {  // Out
    constexpr float STEEP = 7.5625f, WIDTH = 2.75f;
    if (t < 1 / WIDTH) return STEEP * t * t;
    if (t < 2 / WIDTH) return t -= 1.5f / WIDTH, STEEP * t * t + 0.75f;
    if (t < 2.5f / WIDTH) return t -= 2.25f / WIDTH, STEEP * t * t + 0.9375f;
    return t -= 2.625f / WIDTH, STEEP * t * t + 0.984375f;
}

// The In half of each family; Out and InOut are made from it.
float In(int family, float t) {
    switch (family) {
        case 0: return 1 - std::cos(t * PI / 2);
        case 1: return t * t;
        case 2: return t * t * t;
        case 3: return t * t * t * t;
        case 4: return t * t * t * t * t;
        case 5: return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
        case 6: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case 7: return t * t * (2.70158f * t - 1.70158f);
        case 8: return t <= 0 ? 0 : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f);
        default: return 1 - Bounce(1 - t);
    }
}

constexpr std::array<const char*, 10> FAMILIES{"Sine", "Quad", "Cubic", "Quart", "Quint", "Expo", "Circ", "Back", "Elastic", "Bounce"};
}  // namespace

float Eased(Ease ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    if (ease == Ease::Step) return 0;
    const int index = static_cast<int>(ease) - 1, family = index / 3;
    switch (index % 3) {
        case 0: return In(family, t);
        case 1: return 1 - In(family, 1 - t);
        default: return t < 0.5f ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
    }
}

Ease EaseNamed(std::string_view name) {
    if (name == "Linear") return Ease::Linear;
    if (name == "Step") return Ease::Step;
    for (std::size_t family = 0; family < FAMILIES.size(); ++family) {
        constexpr std::array<const char*, 3> KINDS{"In", "Out", "InOut"};
        for (std::size_t kind = 0; kind < KINDS.size(); ++kind)
            if (name == std::string(KINDS[kind]) + FAMILIES[family]) return static_cast<Ease>(1 + 3 * family + kind);
    }
    throw std::runtime_error("there is no ease " + std::string(name));
}

}  // namespace engine
